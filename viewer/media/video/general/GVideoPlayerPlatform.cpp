/*
 * Plays a clip against a clock that timer() advances and the sound corrects. play() opens the file
 * once for the pictures, read one frame ahead, and once for the sound, which is decoded whole and
 * handed to m_sound. showDueFrame() brings the image up to the clock, and draw() stretches it over
 * the area. All that belongs to a running clip is in m_playback, which is null when nothing plays.
 */
#include "viewer/media/video/general/GVideoPlayerPlatform.h"

#include "viewer/base/Log.h"

#include <algorithm>

namespace tessarine::viewer {

bool GVideoPlayerPlatform::play() {
    m_playback.reset();
    m_sound.stop();
    auto pictures = MediaTrack::open(m_path, MediaTrack::Kind::Pictures, m_savedPosition);
    if (!pictures) {
        logError("GVideoPlayerPlatform::play cannot play \"%s\": %s", m_path.c_str(), pictures.reason().c_str());
        return false;
    }
    m_playback = std::make_unique<Playback>();
    m_playback->pictures = std::move(*pictures);
    m_playback->ahead = m_playback->pictures->readAhead();
    m_playback->area = area;
    m_playback->position = m_savedPosition;
    m_paused = m_suspended = false;
    startSound();
    return true;
}

// Without a sound track soundEnd stays 0, and the pictures alone decide when the clip ends.
void GVideoPlayerPlatform::startSound() {
    auto track = MediaTrack::open(m_path, MediaTrack::Kind::Sound, m_savedPosition);
    if (!track)
        return;
    MediaTrack::Sound sound = (*track)->readSound(m_savedPosition);
    m_playback->soundEnd = m_savedPosition + sound.duration;
    if (!sound.file.empty())
        m_sound.playFile(std::move(sound.file));
}

void GVideoPlayerPlatform::hold(bool paused, bool suspended) {
    m_paused = paused;
    m_suspended = suspended;
    m_sound.setPaused(paused || suspended);
}

void GVideoPlayerPlatform::stop() {
    m_savedPosition = 0;
    m_playback.reset();
    m_sound.stop();
}

void GVideoPlayerPlatform::onWindowChange() {
    if (!m_playback)
        return;
    // The clip begins anew in its new area, where it stood: the game may be waiting for its end.
    const bool paused = m_paused;
    const bool suspended = m_suspended;
    m_savedPosition = m_playback->position;
    if (!play()) {
        stop();
        m_context.listener.onPlayError("the clip cannot be opened again");
        return;
    }
    // play() has cleared both flags and started the sound, so they are put back here. The picture
    // is brought up to date at once, because timer() does nothing while the clip is held.
    hold(paused, suspended);
    showDueFrame();
}

void GVideoPlayerPlatform::timer(float dt) {
    if (!m_playback || m_paused || m_suspended)
        return;
    Playback& clip = *m_playback;
    // The sound sets the pace, but its position moves in leaps, between which the clip runs on by itself.
    constexpr double kLargestDrift = 100;
    clip.position += dt;
    // The sound file begins at the saved position. With 5000 saved and 300 heard, the clock is
    // kept within 5300 and 5400. In the last 100 ms of the sound it runs free.
    if (const int heard = m_sound.position(); heard > 0 && m_savedPosition + heard < clip.soundEnd - kLargestDrift)
        clip.position = std::clamp(clip.position, m_savedPosition + heard, m_savedPosition + heard + kLargestDrift);
    showDueFrame();

    // stop() destroys what `clip` refers to, so nothing may use it afterwards.
    if (clip.ahead == MediaTrack::Read::Error) {
        logMessage("\nGVideoPlayerPlatform::timer video decode error");
        stop();
        m_context.listener.onPlayError("video decode error");
    } else if (clip.ahead == MediaTrack::Read::End &&
               clip.position >= std::max(clip.pictures->nextTime(), clip.soundEnd)) {
        stop();
        m_context.listener.onPlayEnd();
    }
}

void GVideoPlayerPlatform::showDueFrame() {
    Playback& clip = *m_playback;
    bool advanced = false;
    // Late frames are decoded but not copied: at 100, with frames at 0, 40, 80 and 120, only the
    // one at 80 is shown.
    for (; clip.ahead == MediaTrack::Read::Frame && clip.pictures->nextTime() <= clip.position; advanced = true)
        clip.ahead = clip.pictures->readAhead();
    if (!advanced)
        return;
    if (!clip.picture)
        clip.picture.emplace(m_context.images, Bitmap(clip.pictures->width(), clip.pictures->height()));
    clip.pictures->copyPicture(clip.picture->pixels());
    clip.picture->update();
}

// Needs hasFrame() to be true, as neither pointer is tested here.
void GVideoPlayerPlatform::draw(IGRender& render) {
    const GRect& target = m_playback->area;
    const Bitmap& pixels = m_playback->picture->pixels();
    render.pushMatrix();
    render.setMatrix({});
    render.translate(static_cast<float>(target.x), static_cast<float>(target.y));
    render.scale(static_cast<float>(target.w) / static_cast<float>(pixels.width),
                 static_cast<float>(target.h) / static_cast<float>(pixels.height));
    m_context.images.draw(m_playback->picture->id(), 0, render);
    render.popMatrix();
}

} // namespace tessarine::viewer
