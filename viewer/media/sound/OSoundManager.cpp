/*
 * Plays sounds by id on a SoundDevice and keeps track of what is running. Registration fills
 * m_sounds; playSound looks an id up there, has its sample loaded on first use and starts a
 * channel in m_channels, while MP3 music runs apart in m_stream. Volume and pause are worked out
 * from the channel's own state, the category volumes and m_muted, and the results are sent to the
 * device. A stop with a fade merely records a Fade, so update has to be called regularly: it
 * advances the fades, drops ended channels and starts the music that waits for a fade-out.
 */
#include "viewer/media/sound/OSoundManager.h"

#include "common/files/Paths.h"
#include "viewer/base/GData.h"
#include "viewer/base/Log.h"
#include "viewer/media/resources/GRes.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

namespace tessarine::viewer {
namespace {

/// Whatever is audible at all gets at least this much of the device's volume.
constexpr float kLowestAudibleLevel = 0.6F;

// Maps 0 to silence and anything above it to 60 to 100. A volume of 0.5 gives 0.4 * 0.5 + 0.6 =
// 0.8, so 80.
int deviceVolume(float volume) {
    // Written as a negation so that NaN is silent too.
    if (!(volume > 0))
        return 0;
    const float level = (1 - kLowestAudibleLevel) * std::min(volume, 1.0F) + kLowestAudibleLevel;
    constexpr float kRoundingSlack = 0.001F;
    // The cast cuts off decimals, so without the slack a product just below 80 would become 79.
    return static_cast<int>(level * SoundDevice::kFullVolume + kRoundingSlack);
}

// A cast can put any number into the enum, so this check has to precede an index into m_volumes.
bool isCategory(SoundCategory category) {
    return category >= SoundCategory::Sound && category <= SoundCategory::Voice;
}

/// Whether it is soon over, and would come too late if it waited.
bool isShort(const SoundPlayParams& params) {
    return !params.loop && !params.waits && params.category != SoundCategory::Voice;
}

} // namespace

float OSoundManager::Fade::value() const {
    // Needs a duration above 0, which the places that create a Fade check first. The cap at 1
    // matters because the last step usually overshoots: from 1 to 0 over 200 ms, 50 ms give 0.75
    // and 230 ms give 0, not a negative volume.
    return std::lerp(from, to, static_cast<float>(std::min(elapsed / duration, 1.0)));
}

OSoundManager::OSoundManager(GRes& res, SoundDevice& device)
    : m_res(res), m_device(device), m_disabled(!device.init()) {
    if (m_disabled)
        alertError("No sound card was found. Sounds and music will be turned off.");
}

OSoundManager::~OSoundManager() {
    m_device.sampleUnloadAll();
    m_device.free();
}

void OSoundManager::registerSounds(const std::string& baseDir, const GData& sounds) {
    for (const GDataPtr& sound : sounds.findGroup("snd"))
        registerSound(*sound, baseDir, sound->getStr("nm"));
}

void OSoundManager::loadSoundList(const std::string& file) {
    GData list;
    if (!list.load(pathFromUtf8(file)) || list.tag() != "resources" || !list.has("max_int_id"))
        return;
    if (const GData* sounds = list.findChild("sounds")) {
        for (const GDataPtr& sound : sounds->findGroup("snd"))
            registerSound(*sound, {}, sound->getStr("src"));
    }
}

void OSoundManager::registerSound(const GData& sound, const std::string& baseDir, const std::string& name) {
    // The first registration of an id wins; try_emplace leaves an existing entry and its loaded
    // sample alone. Whether ".mp3" occurs in the name, in lower case, decides later which of the
    // two music paths playMusic takes.
    const std::string file = sound.getStr("dir") + name;
    m_sounds.try_emplace(sound.getInt("id"), OSoundInfo{file, GRes::containedFile(baseDir, file), sound.getInt("fid"),
                                                        sound.getInt("p"), name.find(".mp3") != std::string::npos});
}

void OSoundManager::preloadSound(int soundId) {
    if (const auto sound = m_sounds.find(soundId); sound != m_sounds.end())
        static_cast<void>(acquireSample(sound->second));
}

void OSoundManager::unloadSound(int soundId) {
    const auto sound = m_sounds.find(soundId);
    if (sound == m_sounds.end() || !sound->second.sample)
        return;
    m_device.sampleUnload(*sound->second.sample);
    // Forgetting the handle also forgets a failed load, so the next play tries again. Entries in
    // m_channels that used the sample stay until update finds them stopped.
    sound->second.sample.reset();
}

int OSoundManager::acquireSample(OSoundInfo& sound) {
    // A negative result is stored like a good one, so a broken sound is tried and logged once and
    // not at each play.
    if (!sound.sample) {
        // The resource pack comes first; the file on disk is read only if the pack yields nothing.
        std::optional<std::string> packed = m_res.getResData(sound.pack, sound.fid);
        sound.sample = packed ? m_device.sampleLoadFromMemory(std::move(*packed)) : m_device.sampleLoadFile(sound.path);
        if (*sound.sample < 0)
            logError("OSoundManager: cannot load the sound %s", sound.name.c_str());
    }
    return *sound.sample;
}

OSoundManager::OSoundChannel OSoundManager::startChannel(int sample, int soundId, const SoundPlayParams& params) {
    OSoundChannel channel{m_device.samplePlay(sample), soundId, params};
    // The volume comes first, or a sound that fades in would begin with a click.
    applyVolume(channel, params.fade > 0 ? 0 : 1);
    m_device.channelSetLoop(channel.handle, params.loop);
    m_device.channelStart(channel.handle);
    // Comes right after the start, so that a voice begun while muted, or a sound whose source is
    // out of sight, is held from its beginning.
    refreshPause(channel);
    return channel;
}

void OSoundManager::refreshPause(const OSoundChannel& channel) {
    const SoundPlayParams& params = channel.params;
    // The reasons to pause are combined afresh on each call and never written into channel.paused.
    // A voice that its owner paused during a mute therefore stays paused when the mute ends.
    const bool waits = m_muted && (params.waits || params.category == SoundCategory::Voice);
    m_device.channelPause(channel.handle, channel.paused || waits || (params.isSeen && !params.isSeen()));
}

bool OSoundManager::isTurnedOff(SoundCategory category) const {
    return isCategory(category) && !(m_volumes[static_cast<std::size_t>(category)] > 0);
}

int OSoundManager::playSound(int soundId, const SoundPlayParams& params) {
    if (m_disabled || (m_muted && isShort(params))) {
        logMessage("OSoundManager::playSound - sound disabled \n");
        return kNoChannel;
    }
    const auto sound = m_sounds.find(soundId);
    if (sound == m_sounds.end())
        return kNoChannel;

    logMessage("OSoundManager::playSound START \n");
    int id = kNoChannel;
    // What lasts begins silently, to be heard when the player turns it up.
    if (params.category == SoundCategory::Music || params.loop || params.waits || !isTurnedOff(params.category)) {
        // The id is given out even if the sample failed to load; callers learn of that through
        // isPlaying, not through kNoChannel.
        id = m_nextChannel++;
        OSoundChannel& channel = m_channels[id] = startChannel(acquireSample(sound->second), soundId, params);
        if (params.fade > 0)
            channel.fade = Fade{0, 1, params.fade};
    }
    logMessage("OSoundManager::playSound END \n");
    return id;
}

int OSoundManager::playSoundData(std::string bytes, const SoundPlayParams& params) {
    if (m_disabled)
        return kNoChannel;
    const int sample = m_device.sampleLoadFromMemory(std::move(bytes));
    m_channels[m_nextChannel] = startChannel(sample, -1, params);
    // Marks the sample for destroyChannel to unload, since no entry in m_sounds owns it. It also
    // keeps isSoundFilePlaying from looking up the sound id -1.
    m_channels[m_nextChannel].ownSample = sample;
    return m_nextChannel++;
}

void OSoundManager::stopSound(int channel, int fade) {
    logMessage("OSoundManager::stopSound START \n");
    if (const auto found = m_channels.find(channel); found != m_channels.end()) {
        // The fade starts at the present volume, so stopping in the middle of a fade-in makes no
        // jump. The channel stays in m_channels until updateChannel sees the fade reach its end.
        if (fade > 0)
            found->second.fade = Fade{found->second.volume, 0, fade};
        else
            destroyChannel(channel);
    }
    logMessage("OSoundManager::stopSound END \n");
}

void OSoundManager::stopSoundById(int soundId, int fade) {
    // Walks a copy, because stopSound without a fade erases from m_channels.
    for (const auto& [id, channel] : std::map(m_channels)) {
        if (channel.soundId == soundId)
            stopSound(id, fade);
    }
}

void OSoundManager::stopAllSounds(StopMode mode) {
    // Stops channels on the device but leaves their entries, which the next update removes through
    // destroyChannel, freeing samples of their own as well.
    for (const auto& [id, channel] : m_channels) {
        const bool isHeld = channel.paused && channel.params.category == SoundCategory::Voice;
        if (mode == StopMode::All || (!channel.params.crossScreen && !isHeld && !isShort(channel.params)))
            m_device.channelStop(channel.handle);
    }
}

void OSoundManager::destroyChannel(int channel) {
    logMessage("OSoundManager::destroyChannel START \n");
    // The id must be in m_channels, as an empty node has no mapped value. The entry is copied out
    // because the extracted node is gone at the end of this statement.
    const OSoundChannel ended = m_channels.extract(channel).mapped();
    m_device.channelStop(ended.handle);
    if (ended.ownSample)
        m_device.sampleUnload(*ended.ownSample);
    logMessage("OSoundManager::destroyChannel END \n");
}

void OSoundManager::setPaused(int channel, bool paused) {
    if (const auto found = m_channels.find(channel); found != m_channels.end()) {
        found->second.paused = paused;
        refreshPause(found->second);
    }
}

bool OSoundManager::isPlaying(const OSoundChannel& channel) const {
    // A channel held by a mute or by isSeen is Paused on the device and still counts as playing;
    // only its owner's pause makes this false.
    return !channel.paused && m_device.channelStatus(channel.handle) != SoundDevice::ChannelStatus::Stopped;
}

bool OSoundManager::isPlaying(int channel) const {
    const auto found = m_channels.find(channel);
    return found != m_channels.end() && isPlaying(found->second);
}

bool OSoundManager::isSoundFilePlaying(int soundId) const {
    const auto sound = m_sounds.find(soundId);
    // Compares paths, so another id for the same file counts too. The ownSample test must come
    // before the lookup, since at would throw for the id -1. MP3 music in m_stream is not
    // considered.
    return sound != m_sounds.end() && std::ranges::any_of(m_channels, [&](const auto& entry) {
               return isPlaying(entry.second) && !entry.second.ownSample &&
                      m_sounds.at(entry.second.soundId).path == sound->second.path;
           });
}

int OSoundManager::getPlayPosition(int channel) const {
    const auto found = m_channels.find(channel);
    return found == m_channels.end() ? 0 : m_device.channelGetPlayPositionMs(found->second.handle);
}

void OSoundManager::setChannelVolume(int channel, float volume) {
    // While a fade runs, the next update replaces this value with the fade's.
    if (const auto found = m_channels.find(channel); found != m_channels.end())
        applyVolume(found->second, volume);
}

float OSoundManager::getChannelVolume(int channel) const {
    const auto found = m_channels.find(channel);
    return found == m_channels.end() ? -1 : found->second.volume;
}

void OSoundManager::applyVolume(OSoundChannel& channel, float volume) {
    // Keeps the channel's own volume apart from the product sent to the device, so that a mute or
    // a category change can be undone. With a category at 0.5 and a channel at 0.5, the device
    // gets deviceVolume(0.25), which is 70.
    channel.volume = volume;
    m_device.channelSetVolume(channel.handle, deviceVolume(getVolume(channel.params.category) * volume));
}

void OSoundManager::applyVolumes() {
    for (auto& [id, channel] : m_channels)
        applyVolume(channel, channel.volume);
    if (m_stream)
        applyVolume(*m_stream, m_stream->volume);
}

void OSoundManager::setVolume(SoundCategory category, float volume) {
    if (isCategory(category))
        m_volumes[static_cast<std::size_t>(category)] = volume;
    applyVolumes();
}

float OSoundManager::getVolume(SoundCategory category) const {
    return isCategory(category) && !m_muted ? m_volumes[static_cast<std::size_t>(category)] : 0;
}

void OSoundManager::setMuted(bool muted) {
    if (std::exchange(m_muted, muted) == muted)
        return;
    // Relies on m_muted being changed already, as getVolume and refreshPause read it.
    applyVolumes();
    for (const auto& [id, channel] : m_channels)
        refreshPause(channel);
    if (muted)
        return;
    // The request is taken out before the call, because playMusic may reach stopMusic, which
    // clears m_deferredMusic.
    if (const std::optional<MusicRequest> request = std::exchange(m_deferredMusic, std::nullopt))
        playMusic(request->soundId, request->loop, request->fade);
}

void OSoundManager::update(int dt) {
    for (auto entry = m_channels.begin(); entry != m_channels.end();) {
        // Steps on before the entry can be destroyed; erasing from a map invalidates only
        // iterators to the erased entry.
        auto& [id, channel] = *entry++;
        if (!updateChannel(channel, dt))
            destroyChannel(id);
    }
    updateMusicFade(dt);
}

bool OSoundManager::updateChannel(OSoundChannel& channel, int dt) {
    // Asked anew at each update, since the answer of isSeen can change at any time.
    refreshPause(channel);
    if (channel.fade) {
        const bool running = channel.fade->advance(dt);
        applyVolume(channel, channel.fade->value());
        // Only a finished fade to 0 ends the channel; a finished fade-in is just cleared. A 100 ms
        // fade in steps of 40 ms is over at the third step, when 120 exceeds 100.
        if (!running && std::exchange(channel.fade, std::nullopt)->to == 0)
            return false;
    }
    return m_device.channelStatus(channel.handle) != SoundDevice::ChannelStatus::Stopped;
}

void OSoundManager::playMusic(int soundId, bool loop, int fade) {
    if (m_disabled || m_muted) {
        m_deferredMusic = MusicRequest{soundId, loop, fade};
        logMessage("OSoundManager::playMusic - sound disabled \n");
        return;
    }
    logMessage("OSoundManager::playMusic START \n");
    if (const auto sound = m_sounds.find(soundId); sound != m_sounds.end()) {
        if (sound->second.isMp3) {
            playMusicStream({soundId, loop, fade});
        } else {
            // Without this check, a fade with no music running would set m_musicFade, and
            // isMusicPlaying would report music. The old music fades out while the new channel
            // already starts.
            if (m_stream || m_nextMusic || m_channels.contains(m_oggMusic))
                stopMusic(fade);
            m_oggMusic = playSound(soundId, {SoundCategory::Music, loop, fade, true});
        }
    }
    logMessage("OSoundManager::playMusic END \n");
}

void OSoundManager::playMusicStream(const MusicRequest& request) {
    if (request.fade > 0 && isMusicPlaying()) {
        // Must come before m_nextMusic is set, because stopMusic clears it.
        stopMusic(request.fade);
        m_nextMusic = request;
    } else {
        startMusicStream(request);
    }
}

void OSoundManager::startMusicStream(const MusicRequest& request) {
    // Clears m_nextMusic, m_deferredMusic and m_musicFade, so the request must not refer to either
    // member, and the new fade can be set only afterwards. The sound id has to be registered,
    // which playMusic has checked.
    stopMusic();
    m_stream = startChannel(acquireSample(m_sounds.at(request.soundId)), request.soundId,
                            {SoundCategory::Music, request.loop, request.fade, true});
    if (request.fade > 0)
        m_musicFade = Fade{0, 1, request.fade};
}

void OSoundManager::stopMusic(int fade) {
    m_nextMusic.reset();
    m_deferredMusic.reset();
    // The id is not reset afterwards. That does no harm, as ids are not reused and stopSound
    // ignores one that is gone.
    if (m_oggMusic != kNoChannel)
        stopSound(m_oggMusic, fade);
    // Without a stream the fade runs from 0 to 0 and acts as a timer: it gives a fading Ogg
    // channel its full time before m_nextMusic starts.
    if (fade > 0)
        m_musicFade = Fade{m_stream ? m_stream->volume : 0, 0, fade};
    else
        stopMusicStream();
}

void OSoundManager::stopMusicStream() {
    m_musicFade.reset();
    if (m_stream)
        m_device.channelStop(std::exchange(m_stream, std::nullopt)->handle);
    logMessage("\nOSoundManagerMar::stopMusic");
}

void OSoundManager::updateMusicFade(int dt) {
    if (!m_musicFade)
        return;
    const bool running = m_musicFade->advance(dt);
    if (m_stream)
        applyVolume(*m_stream, m_musicFade->value());
    // Goes on only when a fade-out has just ended; a finished fade-in leaves the stream playing.
    if (running || std::exchange(m_musicFade, std::nullopt)->to > 0)
        return;
    stopMusicStream();
    const std::optional<MusicRequest> next = std::exchange(m_nextMusic, std::nullopt);
    // If a mute began during the fade-out, the next music is put off until it ends. A request
    // already in m_deferredMusic was made during the mute, so it is the newer one and stays.
    if (next && !m_muted)
        startMusicStream(*next);
    else if (next && !m_deferredMusic)
        m_deferredMusic = next;
}

bool OSoundManager::isMusicPlaying() const {
    // A running m_musicFade counts as music, which covers the time when one piece fades out and
    // the next has not begun.
    return isPlaying(m_oggMusic) || (m_stream && isPlaying(*m_stream)) || m_musicFade;
}

} // namespace tessarine::viewer
