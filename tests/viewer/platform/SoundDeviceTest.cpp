/*
 * Plays real sounds through OpenAL into a wave file and checks levels, ends, pauses and unloading,
 * then the decoder by itself. recordings() points OpenAL at a settings file of its own and has to
 * run before the first device is opened. heardAt() plays one sound to its end, closes the device
 * and reads the highest sample back from the recording.
 */
#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/media/TestFiles.h"
#include "viewer/platform/sound/OpenAlSoundDevice.h"
#include "viewer/platform/sound/SoundDecoder.h"

#include <gtest/gtest.h>

// libsndfile keeps this block when it refuses an Ogg file that is cut off.
extern "C" const char* __lsan_default_suppressions() {
    // LeakSanitizer finds this function by its name and ignores leaks whose stack matches the
    // pattern.
    return "leak:vorbis_info_init";
}

namespace tessarine::viewer {
namespace {

using Status = SoundDevice::ChannelStatus;

/// Has OpenAL write what would be heard, which it reads from its settings once.
const test::TemporaryFolder& recordings() {
    static const test::TemporaryFolder folder;
    static const bool isSet = [] {
        const std::string sound = (folder / "heard.wav").string();
        folder.write("settings", "[general]\ndrivers=wave\nhrtf=false\n[wave]\nfile=" + sound + "\n");
        setenv("ALSOFT_CONF", (folder / "settings").c_str(), 1);
        // This variable would override the drivers named in the settings.
        return unsetenv("ALSOFT_DRIVERS") == 0;
    }();
    EXPECT_TRUE(isSet);
    return folder;
}

/// A third of a second in one of the library's formats.
std::string writeSound(const std::filesystem::path& path, int format) {
    SF_INFO info{.samplerate = 44100, .channels = 2, .format = format};
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    // The samples are interleaved stereo: 30000 values are 15000 frames, about 0.34 s at 44100 Hz.
    const std::vector<float> samples(30000, 0.25F);
    sf_write_float(file, samples.data(), std::ssize(samples));
    sf_close(file);
    return path;
}

/// The highest sample of a constant sound at this volume.
float heardAt(int volume) {
    const std::filesystem::path recording = recordings() / "heard.wav";
    {
        // The device lives in a block of its own, so that it is closed before its recording is
        // read.
        OpenAlSoundDevice device;
        EXPECT_TRUE(device.init());
        const int channel = device.samplePlay(
            device.sampleLoadFile(writeSound(recordings() / "a.wav", SF_FORMAT_WAV | SF_FORMAT_FLOAT)));
        // Set before the start, or the peak could come from samples at another volume.
        device.channelSetVolume(channel, volume);
        device.channelStart(channel);
        while (device.channelStatus(channel) == Status::Playing)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    SF_INFO info{};
    SNDFILE* file = sf_open(recording.c_str(), SFM_READ, &info);
    std::vector<float> samples(info.frames * info.channels);
    sf_read_float(file, samples.data(), std::ssize(samples));
    sf_close(file);
    // An empty recording gives -1, so that it does not pass for silence, which is 0.
    return samples.empty() ? -1 : std::ranges::max(samples);
}

TEST(OpenAlSoundDevice, HalfOfTheWayFromSilenceToFullVolumeSoundsHalfAsLoud) {
    const float full = heardAt(100);
    // Dividing by the full level leaves the gain alone. Each halving of the distance to 60 costs
    // 10 dB: 80 gives 10^(-10/20) = 0.316 and 70 gives 10^(-20/20) = 0.1.
    EXPECT_NEAR(heardAt(80) / full, 0.316, 0.03) << "10 dB less";
    EXPECT_NEAR(heardAt(70) / full, 0.1, 0.03) << "20 dB less";
    EXPECT_GT(heardAt(60), 0);
    EXPECT_LT(heardAt(60) / full, 0.01);
    EXPECT_EQ(heardAt(0), 0);
}

TEST(OpenAlSoundDevice, PlaysEachFormatToItsEndUnlessLoopedOrPaused) {
    const test::TemporaryFolder& folder = recordings();
    OpenAlSoundDevice device;
    ASSERT_TRUE(device.init());
    const auto start = [&](int sample, bool loop) {
        const int channel = device.samplePlay(sample);
        device.channelSetLoop(channel, loop);
        device.channelStart(channel);
        return channel;
    };
    const int blip = device.sampleLoadFromMemory(test::encodeWav(20));
    // Looping belongs to the channel: the same sample plays once to its end on another channel
    // below.
    const int looped = start(blip, true);
    const int paused = start(device.sampleLoadFromMemory(test::encodeWav(60000)), false);
    device.channelPause(paused, true);
    const int position = device.channelGetPlayPositionMs(paused);

    for (const int sample :
         {blip, device.sampleLoadFile(writeSound(folder / "a.ogg", SF_FORMAT_OGG | SF_FORMAT_VORBIS)),
          device.sampleLoadFile(writeSound(folder / "a.mp3", SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III))}) {
        const int channel = start(sample, false);
        ASSERT_GE(channel, 0);
        // A channel that does not stop fails the test after 30 seconds instead of hanging it.
        const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (device.channelStatus(channel) == Status::Playing && std::chrono::steady_clock::now() < deadline)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        EXPECT_EQ(device.channelStatus(channel), Status::Stopped);
    }
    EXPECT_EQ(device.channelStatus(looped), Status::Playing);
    EXPECT_EQ(device.channelStatus(paused), Status::Paused);
    EXPECT_EQ(device.channelGetPlayPositionMs(paused), position);
    // Unloading a sample also stops the channel that still loops it.
    device.sampleUnload(blip);
    EXPECT_EQ(device.channelStatus(looped), Status::Stopped);

    // Nothing at all, plain text and an Ogg file cut off after 90 bytes are refused with a
    // negative handle.
    for (const std::string& bytes : {std::string(), std::string("no sound"), folder.read("a.ogg").substr(0, 90)})
        EXPECT_LT(device.sampleLoadFromMemory(bytes), 0);
}

TEST(SoundDecoder, GivesTheSamplesAgainAfterARewind) {
    SoundDecoder decoder(std::make_shared<const std::string>(test::encodeWav(1)));
    std::vector<std::int16_t> samples(100);
    for (int pass = 0; pass < 2; ++pass) {
        // The buffer has room for 100, so a count of 8 marks the end of the sound; the second pass
        // gets the same 8 because of the rewind.
        EXPECT_EQ(decoder.read(samples), 8U);
        EXPECT_NEAR(samples[0], 0x6000, 2);
        EXPECT_NEAR(samples[7], -0x6000, 2);
        decoder.rewind();
    }
}

} // namespace
} // namespace tessarine::viewer
