/*
 * Stands in for the sound manager: it plays nothing, but keeps an entry for each sound started,
 * which tests can read or change. Nothing here removes an entry, so a channel id stays valid after
 * its sound has stopped. No time passes either: a sound goes on until a call stops it, its
 * position stays where it is set, and the fade arguments are ignored. Music is kept apart from the
 * channels, as a single id.
 */
#pragma once

#include "viewer/media/sound/ISoundManager.h"

#include <algorithm>
#include <map>
#include <vector>

namespace tessarine::test {

/// Plays any sound id until it is stopped, and remembers all of them. A channel id is an index of `played`.
class RecordingSounds final : public viewer::ISoundManager {
public:
    struct Played {
        int soundId;
        viewer::SoundPlayParams params;
        bool playing = true;
        /// By its owner.
        bool held = false;
        /// Also while it cannot be seen.
        bool paused = false;
        float volume = 1;
        int position = 0;
        /// Of a sound that is no resource.
        std::string bytes;
    };

    std::vector<Played> played;
    /// The sound id of the music, or -1.
    int music = -1;
    int musicBegun = 0;
    bool muted = false;

    [[nodiscard]] std::vector<int> playedIds() const {
        std::vector<int> ids;
        for (const Played& sound : played)
            ids.push_back(sound.soundId);
        return ids;
    }

    /// The ids of what plays now.
    [[nodiscard]] std::vector<int> heard() const {
        std::vector<int> ids;
        for (const Played& sound : played) {
            // Leaves out sounds that are paused for being unseen, which isPlaying still counts.
            if (sound.playing && !sound.paused)
                ids.push_back(sound.soundId);
        }
        return ids;
    }

    void registerSounds(const std::string&, const viewer::GData&) override {}
    void update(int) override {
        // Worked out anew on each update, so a change in what isSeen answers shows only after the
        // next one. A sound without that function counts as seen.
        for (Played& sound : played)
            sound.paused = sound.held || (sound.params.isSeen && !sound.params.isSeen());
    }
    int playSound(int soundId, const viewer::SoundPlayParams& params = {}) override {
        played.push_back({soundId, params});
        return static_cast<int>(played.size()) - 1;
    }
    int playSoundData(std::string bytes, const viewer::SoundPlayParams& params) override {
        // The id -1 marks a sound known only by its bytes.
        played.push_back({.soundId = -1, .params = params, .bytes = std::move(bytes)});
        return static_cast<int>(played.size()) - 1;
    }
    void stopSound(int channel, int = 0) override { at(channel).playing = false; }
    void stopSoundById(int soundId, int = 0) override {
        // The &= can only clear the flag, so a sound that has stopped is not started again.
        for (Played& sound : played)
            sound.playing &= sound.soundId != soundId;
    }
    void stopAllSounds(StopMode mode) override {
        for (Played& sound : played) {
            const bool isVoice = sound.params.category == viewer::SoundCategory::Voice;
            const bool isShort = !sound.params.loop && !sound.params.waits && !isVoice;
            // A screen change spares sounds marked as crossing screens, held voices, and short
            // sounds, which neither loop nor wait and are no voices. So a looping effect without
            // the cross-screen mark stops, and so does a voice that is not held. In another mode,
            // the comparison is false and everything stops.
            sound.playing &=
                mode == StopMode::ScreenChange && (sound.params.crossScreen || (isVoice && sound.held) || isShort);
        }
    }
    // Sets both flags, so that heard() leaves the sound out at once and the next update does not
    // resume it.
    void pauseChannel(int channel) override { at(channel).held = at(channel).paused = true; }
    void resumeChannel(int channel) override { at(channel).held = at(channel).paused = false; }
    [[nodiscard]] bool isPlaying(int channel) const override {
        return exists(channel) && played[channel].playing && !played[channel].held;
    }
    [[nodiscard]] bool isSoundFilePlaying(int soundId) const override {
        return std::ranges::any_of(played,
                                   [&](const Played& sound) { return sound.playing && sound.soundId == soundId; });
    }
    [[nodiscard]] int getPlayPosition(int channel) const override {
        return exists(channel) ? played[channel].position : 0;
    }
    void setChannelVolume(int channel, float volume) override { at(channel).volume = volume; }
    [[nodiscard]] float getChannelVolume(int channel) const override {
        // A negative volume tells the caller that there is no such channel.
        return exists(channel) ? played[channel].volume : -1;
    }
    void playMusic(int soundId, bool, int = 0) override {
        music = soundId;
        // Lets a test notice that the same music was begun again, which the id alone would not
        // show.
        ++musicBegun;
    }
    void stopMusic(int = 0) override { music = -1; }
    [[nodiscard]] bool isMusicPlaying() const override { return music >= 0; }
    void setVolume(viewer::SoundCategory category, float volume) override { m_volumes[category] = volume; }
    [[nodiscard]] float getVolume(viewer::SoundCategory category) const override {
        // A category has full volume until one is set.
        return m_volumes.contains(category) ? m_volumes.at(category) : 1;
    }
    void setMuted(bool on) override { muted = on; }

private:
    [[nodiscard]] bool exists(int channel) const { return channel >= 0 && channel < std::ssize(played); }
    // Changes to an unknown channel land on a spare entry, so stopping channel -1 leaves the
    // record as it was.
    Played& at(int channel) { return exists(channel) ? played[channel] : m_unknown; }

    std::map<viewer::SoundCategory, float> m_volumes;
    Played m_unknown{};
};

} // namespace tessarine::test
