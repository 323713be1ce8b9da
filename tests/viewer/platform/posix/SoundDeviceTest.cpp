/*
 * Plays sounds through SdlSoundDevice into SDL's disk driver and measures the samples in the file
 * it writes, so no sound card is needed. writeSound and encodeTone make the input, hear plays it
 * and returns the left channel, and the tests check pitch, length, loudness and channel states.
 * The driver is chosen by environment variables, so recordings has to be called before a device is
 * initialised. The last test reads a SoundDecoder directly.
 */
#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/media/TestFiles.h"
#include "viewer/platform/sound/SdlSoundDevice.h"
#include "viewer/platform/sound/SoundDecoder.h"

#include <gtest/gtest.h>

#include <cstring>
#include <numbers>

// libsndfile keeps this block when it refuses an Ogg file that is cut off.
extern "C" const char* __lsan_default_suppressions() {
    // LeakSanitizer calls this function by its name and ignores leaks whose call stack matches the
    // pattern.
    return "leak:vorbis_info_init";
}

namespace tessarine::viewer {
namespace {

using Status = SoundDevice::ChannelStatus;

constexpr int kCardRate = 44100;

float toneAt(int frame, int rate) {
    // The product is a double before it is divided, so frame / rate isn't cut to whole seconds.
    // Frame 0 gives exactly 0.
    return static_cast<float>(std::sin(2 * std::numbers::pi * 500 * frame / rate));
}

/// Has SDL write down what would be heard, many times quicker than a card plays it.
const test::TemporaryFolder& recordings() {
    // The folder is static, so it outlasts each device and the path in the environment stays
    // valid.
    static const test::TemporaryFolder folder;
    setenv("SDL_AUDIODRIVER", "disk", 1);
    setenv("SDL_DISKAUDIOFILE", (folder / "heard").c_str(), 1);
    setenv("SDL_DISKAUDIODELAY", "1", 1);
    return folder;
}

/// A third of a second in one of the library's formats.
std::string writeSound(const std::filesystem::path& path, int format) {
    SF_INFO info{.samplerate = 44100, .channels = 2, .format = format};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    const std::vector<float> samples(30000, 0.25F);
    // The length counts single samples, not frames: 30000 of them on two channels are 15000
    // frames, or 0.34 seconds.
    sf_write_float(file, samples.data(), std::ssize(samples));
    // Closing completes the file, so it has to come before the path is handed on for reading.
    sf_close(file);
    return path;
}

struct Playing {
    std::string sound;
    int volume = SoundDevice::kFullVolume;
};

/// What the left speaker gets when these sounds begin together, without the silence around it.
std::vector<float> hear(const std::vector<Playing>& all) {
    const test::TemporaryFolder& folder = recordings();
    {
        // The inner block destroys the device before the recording is read below.
        SdlSoundDevice device;
        EXPECT_TRUE(device.init());
        std::vector<int> channels;
        for (const auto& [sound, volume] : all) {
            channels.push_back(device.samplePlay(device.sampleLoadFromMemory(sound)));
            device.channelSetVolume(channels.back(), volume);
        }
        // Starting is a loop of its own, after the loading is done, so that the sounds begin as
        // close together as possible.
        for (const int channel : channels)
            device.channelStart(channel);
        while (std::ranges::any_of(channels,
                                   [&](int channel) { return device.channelStatus(channel) == Status::Playing; }))
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    const std::string bytes = folder.read("heard");
    std::vector<float> left;
    // A frame is two floats with the left one first. Each step skips eight bytes and copies four,
    // through memcpy because the bytes are in a string.
    for (std::size_t at = 0; at < bytes.size(); at += 2 * sizeof(float))
        std::memcpy(&left.emplace_back(), bytes.data() + at, sizeof(float));
    const auto isSound = [](float sample) { return sample != 0; };
    // The end is cut first: base() of the reverse iterator points just behind the last sample that
    // isn't 0. If all is silent, this empties the vector and the next line has nothing to remove.
    left.erase(std::find_if(left.rbegin(), left.rend(), isSound).base(), left.end());
    left.erase(left.begin(), std::ranges::find_if(left, isSound));
    return left;
}

/// The highest sample of a constant sound at this volume.
float heardAt(int volume) {
    writeSound(recordings() / "a.wav", SF_FORMAT_WAV | SF_FORMAT_FLOAT);
    const std::vector<float> samples = hear({{recordings().read("a.wav"), volume}});
    // A silent recording comes back empty, and the maximum of an empty range is undefined.
    return samples.empty() ? 0 : std::ranges::max(samples);
}

/// A tone of 500 Hz that lasts half a second.
std::string encodeTone(int rate, int channels) {
    const test::TemporaryFolder folder;
    SF_INFO info{.samplerate = rate, .channels = channels, .format = SF_FORMAT_WAV | SF_FORMAT_FLOAT};
    SNDFILE* file = sf_open((folder / "tone.wav").c_str(), SFM_WRITE, &info);
    for (int frame = 0; frame < rate / 2; ++frame) {
        const std::vector<float> samples(channels, 0.8F * toneAt(frame, rate));
        // Unlike sf_write_float, this call counts frames, so 1 writes one sample for each channel.
        sf_writef_float(file, samples.data(), 1);
    }
    sf_close(file);
    return folder.read("tone.wav");
}

TEST(SdlSoundDevice, BringsEachSampleRateToTheCardWithItsToneAndLength) {
    for (const int rate : {8000, 22050, 44100, 48000}) {
        for (const int channels : {1, 2}) {
            const std::vector<float> samples = hear({{encodeTone(rate, channels)}});
            // Half a second is 22050 frames at the card's rate, whatever rate the sound was made
            // with. The assertion also keeps the loop below inside the vector.
            ASSERT_NEAR(std::ssize(samples), kCardRate / 2, 8) << rate;
            float mostWrong = 0;
            // The first sample is silence, so it was cut off.
            for (int frame = 100; frame < kCardRate / 2 - 100; ++frame)
                mostWrong = std::max(mostWrong, std::abs(samples[frame - 1] - 0.8F * toneAt(frame, kCardRate)));
            // A sound that already has the card's rate must come through almost exactly, while a
            // converted one may be off by 0.01.
            EXPECT_LT(mostWrong, rate == kCardRate ? 0.0001 : 0.01) << rate;
        }
    }
}

TEST(SdlSoundDevice, TurnsLoudSoundsDownThatWouldCrackTogether) {
    const std::string tone = encodeTone(44100, 2);
    // Three tones with a peak of 0.8 add up to 2.4, far above the limit of 1. A sine with peak 1
    // is above 0.99 for about 4.5 % of the time, while one of 2.4 cut off at 1 would be there for
    // about 36 %. The fifteenth allowed below, 6.7 %, lies between the two.
    const std::vector<float> samples = hear({{tone}, {tone}, {tone}});
    EXPECT_LE(std::ranges::max(samples), 1);
    // The tone still has its shape: a cut-off one would stay at the top.
    EXPECT_LT(std::ranges::count_if(samples, [](float sample) { return sample > 0.99; }), std::ssize(samples) / 15);
    EXPECT_GT(std::ranges::max(samples), 0.9);
}

TEST(SdlSoundDevice, HalfOfTheWayFromSilenceToFullVolumeSoundsHalfAsLoud) {
    const float full = heardAt(100);
    // Ten steps of volume are 10 dB here: 10 to the power of -10/20 is 0.316, and of -20/20 is
    // 0.1. Volume 60 leaves that line, as it must be under 0.01 where 30 dB less would give 0.032.
    EXPECT_NEAR(heardAt(80) / full, 0.316, 0.03) << "10 dB less";
    EXPECT_NEAR(heardAt(70) / full, 0.1, 0.03) << "20 dB less";
    EXPECT_GT(heardAt(60), 0);
    EXPECT_LT(heardAt(60) / full, 0.01);
    EXPECT_EQ(heardAt(0), 0);
}

TEST(SdlSoundDevice, PlaysEachFormatToItsEndUnlessLoopedOrPaused) {
    const test::TemporaryFolder& folder = recordings();
    SdlSoundDevice device;
    ASSERT_TRUE(device.init());
    const auto start = [&](int sample, bool loop) {
        const int channel = device.samplePlay(sample);
        // The loop is set before the start, so a very short sound can't end first.
        device.channelSetLoop(channel, loop);
        device.channelStart(channel);
        return channel;
    };
    const int blip = device.sampleLoadFromMemory(test::encodeWav(20));
    const int looped = start(blip, true);
    const int paused = start(device.sampleLoadFromMemory(test::encodeWav(60000)), false);
    device.channelPause(paused, true);
    // Taken right after the pause and compared again once the other sounds have played.
    const int position = device.channelGetPlayPositionMs(paused);

    // The blip is also running on the looped channel, so this plays one sample on two channels at
    // once.
    for (const int sample :
         {blip, device.sampleLoadFile(writeSound(folder / "a.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS)),
          device.sampleLoadFile(writeSound(folder / "a.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III))}) {
        const int channel = start(sample, false);
        ASSERT_GE(channel, 0);
        // With the deadline, a sound that doesn't end fails the check for Stopped instead of
        // hanging the test.
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (device.channelStatus(channel) == Status::Playing && std::chrono::steady_clock::now() < deadline)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        EXPECT_EQ(device.channelStatus(channel), Status::Stopped);
    }
    EXPECT_EQ(device.channelStatus(looped), Status::Playing);
    EXPECT_EQ(device.channelStatus(paused), Status::Paused);
    EXPECT_EQ(device.channelGetPlayPositionMs(paused), position);
    // Unloading a sample has to stop a channel that still plays it.
    device.sampleUnload(blip);
    EXPECT_EQ(device.channelStatus(looped), Status::Stopped);

    for (const std::string& bytes : {std::string(), std::string("no sound"), folder.read("a.ogg").substr(0, 90)})
        EXPECT_LT(device.sampleLoadFromMemory(bytes), 0);
}

TEST(SoundDecoder, GivesTheSamplesAgainAfterARewind) {
    SoundDecoder decoder(std::make_shared<const std::string>(test::encodeWav(1)));
    std::vector<std::int16_t> samples(100);
    for (int pass = 0; pass < 2; ++pass) {
        // The buffer has room for 100 samples, but the sound ends after eight.
        EXPECT_EQ(decoder.read(samples), 8U);
        EXPECT_NEAR(samples[0], 0x6000, 2);
        EXPECT_NEAR(samples[7], -0x6000, 2);
        decoder.rewind();
    }
}

} // namespace
} // namespace tessarine::viewer
