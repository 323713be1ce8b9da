/*
 * Checks how OSoundManager turns requests, fades, muting and screen changes into calls on a sound
 * device. The fixture registers five sounds and hands the manager a fake device that keeps its
 * channels in a map. A test calls the manager and then compares heard(), which lists file names
 * and volumes in the order of the channel handles. No channel ends by itself and no real time
 * passes: fades move only when heardAfter() calls update() with a step.
 */
#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/media/RecordingEngineLog.h"
#include "viewer/base/GData.h"
#include "viewer/media/resources/GRes.h"
#include "viewer/media/sound/OSoundManager.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

/// Loads every file but "bad.wav" and plays it for ever.
struct EndlessDevice : SoundDevice {
    struct Channel {
        std::string file;
        int volume = kFullVolume;
        bool paused = true;
    };

    bool present = true;
    // The index is the sample's handle. Unloading blanks the name but keeps the slot, so other
    // handles stay valid and the size counts failed loads too.
    std::vector<std::string> samples;
    std::map<int, Channel> channels;
    int nextChannel = 0;

    /// "file:volume" of all that plays.
    std::string heard() const {
        std::string text;
        for (const auto& [handle, channel] : channels)
            text += channel.paused ? "" : formatText("%s:%d ", channel.file.c_str(), channel.volume);
        return std::string(trimmed(text));
    }

    bool init() override { return present; }
    void free() override {}
    int sampleLoadFile(const std::string& path) override {
        // Only the file name is kept, so "imgs/a.ogg" becomes "a.ogg". Data from memory comes
        // through here as well, and the bytes "track" serve as the name.
        samples.push_back(std::filesystem::path(path).filename().string());
        return samples.back() == "bad.wav" ? -1 : static_cast<int>(samples.size()) - 1;
    }
    int sampleLoadFromMemory(std::string bytes) override { return sampleLoadFile(bytes); }
    void sampleUnload(int sample) override { samples.at(sample).clear(); }
    void sampleUnloadAll() override {}
    int samplePlay(int sample) override {
        // Handles count up and are not reused after channelStop, so a stale one cannot reach a
        // newer channel.
        return sample < 0 ? -1 : channels.emplace(nextChannel++, Channel{samples[sample]}).first->first;
    }
    void channelSetLoop(int, bool) override {}
    void channelStart(int channel) override { channelPause(channel, false); }
    void channelSetVolume(int channel, int volume) override {
        if (channels.contains(channel))
            channels[channel].volume = volume;
    }
    void channelStop(int channel) override { channels.erase(channel); }
    void channelPause(int channel, bool paused) override {
        if (channels.contains(channel))
            channels[channel].paused = paused;
    }
    ChannelStatus channelStatus(int channel) override {
        if (!channels.contains(channel))
            return ChannelStatus::Stopped;
        return channels[channel].paused ? ChannelStatus::Paused : ChannelStatus::Playing;
    }
    int channelGetPlayPositionMs(int) override { return 0; }
};

class Sound : public testing::Test {
protected:
    // Has to keep the order of the names in the constructor, because a sound's id there is its
    // position: OggA is 0 and Bad is 4.
    enum Id { OggA, OggB, Mp3A, Mp3B, Bad };

    Sound() {
        GData list;
        for (const char* name : {"a.ogg", "b.ogg", "a.mp3", "b.mp3", "bad.wav"}) {
            GData& sound = list.addChild("snd");
            sound.setValueInt("id", static_cast<int>(list.children().size()) - 1);
            sound.setAttr("nm", name);
        }
        sounds.registerSounds("imgs/", list);
    }

    std::string heardAfter(int dt) {
        sounds.update(dt);
        return device.heard();
    }

    test::RecordingEngineLog log;
    GRes res;
    EndlessDevice device;
    // Declared last, so that the resources and the device exist before the manager and outlive it.
    OSoundManager sounds{res, device};
};

TEST_F(Sound, AudibleVolumesLieBetween60And100) {
    const int channel = sounds.playSound(OggA);
    // An audible volume v becomes 60 + 40 * v: 0.75 gives 90 and 0.1 gives 64. More than 1 is held
    // at 100, 0.001 still gives 60, and 0 is silence.
    for (const auto& [volume, level] :
         {std::pair{2.0F, 100}, {0.75F, 90}, {0.5F, 80}, {0.1F, 64}, {0.001F, 60}, {0.0F, 0}}) {
        sounds.setChannelVolume(channel, volume);
        EXPECT_EQ(device.channels.at(0).volume, level) << volume;
    }
}

TEST_F(Sound, AFadeEndsOnTheStepThatPassesItsTime) {
    const int channel = sounds.playSound(OggA, {.fade = 100});
    EXPECT_EQ(device.heard(), "a.ogg:0");
    EXPECT_EQ(heardAfter(50), "a.ogg:80");
    EXPECT_EQ(heardAfter(51), "a.ogg:100");
    sounds.stopSound(channel, 100);
    // A step that lands exactly on 100 leaves the channel in place at volume 0; one more unit
    // passes the time and removes it.
    EXPECT_EQ(heardAfter(100), "a.ogg:0");
    EXPECT_EQ(heardAfter(1), "");
    EXPECT_EQ(sounds.getChannelVolume(channel), -1);
}

TEST_F(Sound, ASoundThatIsNoResourceIsUnloadedWithItsChannel) {
    const int channel = sounds.playSoundData("track", {.waits = true});
    EXPECT_EQ(device.heard(), "track:100");
    EXPECT_FALSE(sounds.isSoundFilePlaying(OggA));
    sounds.stopSound(channel);
    EXPECT_EQ(device.samples.at(0), "");
}

TEST_F(Sound, ASoundIsLoadedOnceUntilItIsUnloaded) {
    sounds.preloadSound(OggA);
    sounds.playSound(OggA);
    EXPECT_THAT(device.samples, testing::ElementsAre("a.ogg"));
    sounds.unloadSound(OggA);
    sounds.playSound(OggA);
    EXPECT_THAT(device.samples, testing::ElementsAre("", "a.ogg"));
}

TEST_F(Sound, AListOfItsOwnAddsSounds) {
    const test::TemporaryFolder folder;
    for (const char* list : {"<resources><sounds><snd id='20' src='c.wav'/></sounds></resources>",
                             "<resources max_int_id='21'><sounds><snd id='21' src='d.wav'/></sounds></resources>"})
        sounds.loadSoundList(folder.write("list.xml", list).string());
    // The first list lacks max_int_id on its root and adds nothing.
    EXPECT_EQ(sounds.playSound(20), ISoundManager::kNoChannel) << "no list of resources";
    sounds.playSound(21);
    EXPECT_EQ(device.heard(), "d.wav:100");
}

TEST_F(Sound, NewMusicReplacesTheOld) {
    sounds.playMusic(OggA, true);
    sounds.playMusic(OggB, true, 100);
    // Two Ogg tracks cross: at 50 of 100 the old one has sunk to 80 while the new one has risen to
    // 80.
    EXPECT_EQ(heardAfter(50), "a.ogg:80 b.ogg:80");
    EXPECT_EQ(heardAfter(51), "b.ogg:100");
    sounds.playMusic(Mp3A, true);
    sounds.playMusic(Mp3B, true, 100);
    // Two MP3 tracks take turns instead. The old one fades alone, the new one starts at 0 on the
    // step that ends it, and its own fade takes the next 100.
    EXPECT_EQ(heardAfter(50), "a.mp3:80");
    EXPECT_EQ(heardAfter(51), "b.mp3:0");
    EXPECT_EQ(heardAfter(101), "b.mp3:100");
    sounds.stopMusic(100);
    sounds.playMusic(OggA, true);
    EXPECT_EQ(heardAfter(101), "a.ogg:100");
    sounds.stopMusic(100);
    sounds.playMusic(Mp3B, true, 100);
    // No update comes between these two requests, so this one takes the place of the other and
    // b.mp3 is not heard.
    sounds.playMusic(OggB, true);
    EXPECT_EQ(heardAfter(101), "b.ogg:100") << "it was asked for last";
}

TEST_F(Sound, WhatLastsIsHeardWhenThePlayerTurnsItUp) {
    sounds.setVolume(SoundCategory::Music, 0);
    sounds.setVolume(SoundCategory::Sound, 0);
    sounds.playMusic(OggA, true);
    // A plain one-shot at volume 0 is refused, while music, a loop and a sound that waits get a
    // channel at 0 and can be turned up later.
    EXPECT_EQ(sounds.playSound(OggB), ISoundManager::kNoChannel);
    sounds.playSound(OggB, {.loop = true});
    sounds.playSound(Mp3B, {.waits = true});
    sounds.playSoundData("track", {.waits = true});
    EXPECT_EQ(device.heard(), "a.ogg:0 b.ogg:0 b.mp3:0 track:0");
    sounds.setVolume(SoundCategory::Music, 1);
    sounds.setVolume(SoundCategory::Sound, 1);
    EXPECT_EQ(device.heard(), "a.ogg:100 b.ogg:100 b.mp3:100 track:100");
}

TEST_F(Sound, AScreenChangeStopsWhatLasts) {
    sounds.playMusic(Mp3A, true);
    sounds.playSound(OggA);
    sounds.playSound(OggB, {.loop = true, .crossScreen = true});
    sounds.playSound(Mp3B, {.loop = true});
    sounds.playSound(Mp3B, {.category = SoundCategory::Voice});
    sounds.playSound(Mp3B, {.waits = true});
    const int held = sounds.playSound(Mp3A, {.category = SoundCategory::Voice});
    sounds.pauseChannel(held);
    // The plain loop, the running voice and the waiting sound stop. Music, the one-shot and the
    // crossScreen loop go on, and the paused voice keeps its channel, so it can be resumed below.
    sounds.stopAllSounds(ISoundManager::StopMode::ScreenChange);
    EXPECT_EQ(device.heard(), "a.mp3:100 a.ogg:100 b.ogg:100");
    sounds.resumeChannel(held);
    EXPECT_EQ(device.heard(), "a.mp3:100 a.ogg:100 b.ogg:100 a.mp3:100");
    sounds.stopAllSounds(ISoundManager::StopMode::All);
    EXPECT_EQ(device.heard(), "a.mp3:100");
}

TEST_F(Sound, AnyFormatServesAsAnEffect) {
    sounds.playSound(OggA);
    sounds.playSound(Mp3A);
    EXPECT_EQ(device.heard(), "a.ogg:100 a.mp3:100");
}

TEST_F(Sound, WhatIsAskedWhileMutedWaitsInSilence) {
    sounds.playSound(OggA);
    sounds.setMuted(true);
    sounds.setVolume(SoundCategory::Sound, 0.5F);
    sounds.playMusic(Mp3A, true);
    EXPECT_EQ(sounds.playSound(OggB), ISoundManager::kNoChannel);
    sounds.playSound(OggB, {.loop = true});
    sounds.playSound(Mp3B, {.waits = true});
    sounds.playSoundData("track", {.waits = true});
    sounds.playSound(OggA, {.category = SoundCategory::Voice});
    // The running one-shot and the new loop are at 0. Music, the waiting sounds and the voice do
    // not run yet, so heard() lacks them.
    EXPECT_EQ(device.heard(), "a.ogg:0 b.ogg:0");
    sounds.setMuted(false);
    // The 0.5 set while muted now gives 80, for the Sound category only. Music was asked for
    // before the others but is listed last, so its channel was made on unmuting.
    EXPECT_EQ(device.heard(), "a.ogg:80 b.ogg:80 b.mp3:80 track:80 a.ogg:100 a.mp3:100");
}

TEST_F(Sound, AVoiceStandsStillWhileItCannotBeFollowed) {
    bool isSeen = true;
    const int voice = sounds.playSound(OggA, {.category = SoundCategory::Voice, .isSeen = [&] { return isSeen; }});
    const auto expectHeard = [&](bool isHeard) {
        // isSeen changes without a call to the manager, so the update in heardAfter() is the step
        // that can notice it.
        EXPECT_EQ(heardAfter(10), isHeard ? "a.ogg:100" : "");
        EXPECT_TRUE(sounds.isPlaying(voice));
    };
    expectHeard(true);
    sounds.setMuted(true);
    expectHeard(false);
    sounds.setMuted(false);
    expectHeard(true);
    isSeen = false;
    expectHeard(false);
    isSeen = true;
    expectHeard(true);

    // A pause that was asked for is another matter: unmuting does not lift it, and isPlaying()
    // turns false.
    sounds.pauseChannel(voice);
    sounds.setMuted(true);
    sounds.setMuted(false);
    EXPECT_EQ(heardAfter(10), "");
    EXPECT_FALSE(sounds.isPlaying(voice));
}

TEST_F(Sound, WhatCannotPlayIsRefusedOrReported) {
    EXPECT_EQ(sounds.playSound(99), ISoundManager::kNoChannel);
    EXPECT_FALSE(sounds.isPlaying(sounds.playSound(Bad)));
    sounds.playSound(Bad);
    // Two plays made one load, so the failure is remembered and not tried again.
    EXPECT_EQ(device.samples.size(), 1U);
    EXPECT_THAT(log.errors, testing::HasSubstr("bad.wav"));

    device.present = false;
    // The fixture's manager has already used the device, so a second one is needed to meet an
    // init() that returns false.
    EXPECT_EQ(OSoundManager(res, device).playSound(OggA), ISoundManager::kNoChannel);
    EXPECT_THAT(log.alerts, testing::ElementsAre(testing::HasSubstr("No sound card was found.")));
}

} // namespace
} // namespace tessarine::viewer
