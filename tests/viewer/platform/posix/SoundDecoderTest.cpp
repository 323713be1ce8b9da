/*
 * Encodes five seconds of noise with ffmpeg in several formats and checks what a SoundDecoder
 * makes of the bytes in memory. makeSound yields the bytes and hear reads the decoder to its end,
 * adding up length and loudness for the test to compare. ffmpeg has to be in the search path.
 */
#include "viewer/platform/sound/SoundDecoder.h"

#include "tests/support/files/TemporaryFolder.h"

#include <gtest/gtest.h>

#include <cstdlib>

namespace tessarine::viewer {
namespace {

/// A second that is nearly silent and four with noise, made with these options of ffmpeg.
std::shared_ptr<const std::string> makeSound(const std::string& options) {
    const test::TemporaryFolder folder;
    const std::string command = "ffmpeg -v error -nostdin -f lavfi -i \"anoisesrc=d=5:a=0.5:r=44100,"
                                "volume='if(lt(t,1),0.001,1)':eval=frame\" " +
                                options + " \"" + (folder / "sound").string() + "\"";
    EXPECT_EQ(std::system(command.c_str()), 0);
    return std::make_shared<const std::string>(folder.read("sound"));
}

struct Heard {
    double seconds = 0;
    int loudest = 0;
};

Heard hear(SoundDecoder& decoder) {
    Heard heard;
    std::vector<std::int16_t> samples(4096);
    for (std::size_t count = 0; (count = decoder.read(samples)) > 0;) {
        // The count covers the samples of both speakers, so 88200 of them in stereo at 44100 Hz
        // make one second.
        heard.seconds += static_cast<double>(count) / (decoder.channels() * decoder.sampleRate());
        for (std::size_t i = 0; i < count; ++i)
            heard.loudest = std::max(heard.loudest, std::abs(samples[i]));
    }
    return heard;
}

TEST(SoundDecoder, PlaysEverySoundWholeAndOnTwoSpeakers) {
    for (const char* options :
         {"-ac 2 -c:a libmp3lame -q:a 5 -f mp3", "-ac 1 -c:a libmp3lame -q:a 5 -write_xing 0 -f mp3",
          "-ac 2 -c:a libmp3lame -q:a 5 -write_xing 0 -f mp3", "-ac 6 -c:a libvorbis -f ogg", "-ac 6 -f wav"}) {
        SoundDecoder decoder(makeSound(options));
        ASSERT_TRUE(decoder.isPlayable()) << options;
        EXPECT_LE(decoder.channels(), 2) << options;
        EXPECT_NEAR(static_cast<double>(decoder.frames()) / decoder.sampleRate(), 5, 0.1) << options;
        // The second pass checks that rewind leads back to the start of a decoder that has been
        // read to its end.
        for (int pass = 0; pass < 2; ++pass) {
            const Heard heard = hear(decoder);
            EXPECT_NEAR(heard.seconds, 5, 0.1) << options;
            // The quiet first second stays near 16 of 32767, so this needs the noise after it.
            EXPECT_GT(heard.loudest, 2000) << options;
            decoder.rewind();
        }
    }
}

} // namespace
} // namespace tessarine::viewer
