/*
 * Plays a Theora clip held in memory, with an optional second clip whose blue becomes the opacity
 * of the first. `play` opens the decoders and starts the sound; each `timer` then asks
 * `syncedWithSound` how far to go, `update` advances both clips by that much, and `showFrame`
 * writes a new frame into the one image that `draw` shows. The decoders look into the player's own
 * byte strings, so these may change only after `stop`. Ticks and sound positions are in
 * milliseconds, clip times in seconds.
 */
#include "viewer/media/video/theora/GVideoPlayerTheora.h"

#include "common/files/Files.h"
#include "common/files/Paths.h"
#include "viewer/base/Log.h"

#include <algorithm>
#include <utility>

namespace tessarine::viewer {
namespace {

/// Cut from the right and the bottom of the texture, where filtering would mix in what lies beside it.
constexpr int kInset = 2;

// A file that cannot be read gives empty bytes, so that `play` later finds no stream in them and
// returns false.
std::string readClip(const std::string& path) {
    Result<std::string> bytes = readFile(pathFromUtf8(path));
    if (bytes)
        return std::move(*bytes);
    logError("HCTheoraVideo::Play LOAD_FROM_FILE %s error!", path.c_str());
    return {};
}

} // namespace

void GVideoPlayerTheora::openFile(const std::string& path, std::string alphaBytes) {
    openMemory(readClip(path), std::move(alphaBytes));
}

void GVideoPlayerTheora::openMemory(std::string bytes, std::string alphaBytes) {
    // The open streams still look into the old bytes, so they have to go before the strings are
    // replaced.
    stop();
    m_colourBytes = std::move(bytes);
    m_alphaBytes = std::move(alphaBytes);
}

bool GVideoPlayerTheora::play() {
    if (m_state == State::Paused) {
        resume();
        return true;
    }
    // After a clip has run to its end the decoder is still here, and its image is used again. It
    // still fits, because new bytes come in only through `stop`, which drops both.
    if (!m_decoder)
        m_decoder = std::make_unique<VideoDecoder>();
    bool opened = m_decoder->colour.play(m_colourBytes, loop);
    if (!m_alphaBytes.empty())
        opened &= m_decoder->alpha.emplace().play(m_alphaBytes, loop);
    if (!opened) {
        logError("GVideoPlayerTheora::play: the clip holds no Theora stream, or too many videos are open");
        stop();
        return false;
    }
    m_state = State::Playing;
    startSound(0);
    return true;
}

void GVideoPlayerTheora::startSound(float clipTime) {
    if (!m_soundId)
        return;
    m_sound.playResource(*m_soundId);
    m_sync = Sync::WaitingForSound;
    m_soundStart = clipTime;
    m_soundRound = m_decoder->colour.rounds();
}

bool GVideoPlayerTheora::first() {
    stop();
    if (!play())
        return false;
    // A stream that was just opened has its first frame due at once.
    timer(0);
    pause();
    return true;
}

void GVideoPlayerTheora::pause() {
    if (m_state != State::Playing)
        return;
    m_state = State::Paused;
    m_sound.setPaused(true);
}

void GVideoPlayerTheora::resume() {
    if (m_state != State::Paused)
        return;
    m_state = State::Playing;
    m_sound.setPaused(false);
}

void GVideoPlayerTheora::onSuspend() {
    // Remembers that the clip was running, also when a second suspension finds it paused already.
    // A clip that was paused before stays paused in `onResume`.
    m_suspended = m_suspended || m_state == State::Playing;
    pause();
}

void GVideoPlayerTheora::onResume() {
    if (std::exchange(m_suspended, false))
        resume();
}

void GVideoPlayerTheora::stop() {
    m_decoder.reset();
    m_sound.stop();
    m_state = State::Stopped;
    m_suspended = false;
    m_sync = Sync::OwnClock;
}

void GVideoPlayerTheora::timer(float dt) {
    if (m_state != State::Playing || update(syncedWithSound(dt)))
        return;
    // The state is settled before the listener hears of the end, so it may call `play` again from
    // there. The sound is not stopped here and can outlast the clip.
    m_state = State::Stopped;
    m_sync = Sync::OwnClock;
    m_context.listener.onPlayEnd();
}

float GVideoPlayerTheora::syncedWithSound(float dt) {
    const int position = m_sound.position();
    if (m_sync == Sync::WaitingForSound && position > 0)
        m_sync = Sync::FollowingSound;
    else if (m_sync == Sync::FollowingSound && position == 0)
        m_sync = Sync::OwnClock;
    // In a loop it begins again with the next round, or as soon as it is over when it has outlasted its own.
    if (const HCTheoraVideo& clip = m_decoder->colour; m_sync == Sync::OwnClock && clip.rounds() > m_soundRound)
        startSound(clip.time());
    // The clip is moved to where the sound is: with the sound at 500 ms and the clip 0.46 s past
    // `m_soundStart`, the step is 40 ms. A clip that is ahead gets a negative step, which becomes
    // 0 below, so it waits for the sound.
    if (m_sync == Sync::FollowingSound)
        dt = static_cast<float>(position) -
             std::trunc((m_decoder->colour.time() - m_soundStart) * kMillisecondsPerSecond);
    return std::max(dt, 0.0F);
}

bool GVideoPlayerTheora::update(float dt) {
    using enum HCTheoraVideo::Advance;
    const auto colour = m_decoder->colour.advance(dt / kMillisecondsPerSecond);
    // Without an opacity clip the colour clip's result counts for both. With one, a picture is
    // shown only in a tick that brings a new frame of each, and the first of them to end ends the
    // playback.
    const auto alpha = m_decoder->alpha ? m_decoder->alpha->advance(dt / kMillisecondsPerSecond) : colour;
    if (colour == NewFrame && alpha == NewFrame)
        showFrame();
    return colour != Ended && alpha != Ended;
}

void GVideoPlayerTheora::showFrame() {
    const std::optional<YuvFrame> colour = m_decoder->colour.frame();
    const std::optional<YuvFrame> alpha = m_decoder->alpha ? m_decoder->alpha->frame() : std::nullopt;
    if (m_decoder->alpha && (!colour || !alpha))
        logMessage("\nHCTheoraVideo::CopyToTexture ERROR theora_decode_YUVout");
    if (!colour)
        return;
    std::optional<RuntimeImage>& picture = m_decoder->picture;
    if (!picture) {
        picture.emplace(m_context.images, Bitmap(colour->width, colour->height));
        // A plane 640 wide with a picture of 640 is shown 638 wide; with a picture of 630 it is
        // shown 630 wide, as the cut then lies outside the picture.
        m_decoder->shown = {0, 0, std::min(colour->width - kInset, colour->pictureWidth),
                            std::min(colour->height - kInset, colour->pictureHeight)};
    }
    // What a smaller opacity clip does not cover is cut away.
    copyColours(*colour, picture->pixels(), alpha ? 0 : 255);
    if (alpha)
        copyOpacity(*alpha, picture->pixels());
    picture->update();
}

void GVideoPlayerTheora::draw(IGRender& render) {
    if (showsPicture())
        m_context.images.drawEx(m_decoder->picture->id(), 0, render, m_decoder->shown, 0, 0);
}

} // namespace tessarine::viewer
