/*
 * Plays a clip from a loose file or from packed data and hands its end or failure on to other
 * objects. readParams() finds the colour and alpha sources and replaces the player when a path
 * changes. enterState() turns state requests into player calls and notes a failed start in flags.
 * timer() reports that failure later, once the object is seen. The player is shared, because its
 * callbacks may lead to its own replacement.
 */
#include "viewer/widgets/video/GVideo.h"

#include "common/files/Entries.h"
#include "common/files/Files.h"
#include "common/files/Paths.h"
#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/media/images/IGResImg.h"
#include "viewer/media/resources/GRes.h"

#include <utility>

namespace tessarine::viewer {
namespace {

bool isOnDisk(const std::string& path) {
    return std::filesystem::is_regular_file(statusAt(pathFromUtf8(path)));
}

} // namespace

StateNames GVideo::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Idle, "idle"},
        {State::First, "first", "Shows the first picture and waits"},
        {State::Play, "play", "Plays from the start. An \".ogv\" clip goes on after a pause"},
        {State::Pause, "pause", "Stops at the present picture"},
        {State::Resume, "resume", "Goes on after a pause"},
        {State::Stop, "stop", "Ends the video"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GVideo::readParams() {
    if (!hasParams())
        return;
    const Source colour = findSource("video", "file");
    const Source alpha = findSource("videoA", "fileA");
    // Equal paths keep the player and its position. The new sources are stored before opening, so
    // a clip that could not be opened is not tried again until a path changes.
    if (colour.path != m_colour.path || alpha.path != m_alpha.path) {
        m_colour = colour;
        m_alpha = alpha;
        m_player.reset();
        if (!m_colour.path.empty() && !openPlayer())
            return;
    }
    // Also reached when the player was kept, so a changed "snd" takes effect without reopening the
    // clip.
    if (const int sound = getParamInt("snd", kNoId); sound > 0 && m_player)
        m_player->setSound(sound);
}

GVideo::Source GVideo::findSource(std::string_view resourceKey, std::string_view fileKey) const {
    // "video" decides for both clips. With "video" 0 and "videoA" 7, the alpha clip comes from
    // "fileA" and the 7 is ignored.
    if (getParamInt("video") < 1)
        return {params().has(fileKey) ? GRes::containedFile(engine().rootDir, getParamStr(fileKey)) : std::string()};
    const int id = getParamInt(resourceKey);
    const GResFile* file = id > 0 ? engine().images.findVideo(id) : nullptr;
    return file ? Source{engine().resources.loosePath(*file), file->fid, file->pack} : Source();
}

std::string GVideo::bytesOf(const Source& source) const {
    // A loose file wins over packed data, and one that cannot be read gives empty bytes without
    // trying the pack.
    if (isOnDisk(source.path))
        return readFile(pathFromUtf8(source.path)).valueOr({});
    std::string packed =
        source.fid > 0 ? engine().resources.getResData(source.pack, source.fid).value_or("") : std::string();
    // An empty path means that no clip was asked for, as is usual for alpha, and is not logged.
    if (packed.empty() && !source.path.empty()) {
        logError("GVideo::init() ERROR video not found: fid %d, pack %d, path %s", source.fid, source.pack,
                 source.path.c_str());
    }
    return packed;
}

bool GVideo::openPlayer() {
    // Each of the two clips may be loose or packed.
    const bool onDisk = isOnDisk(m_colour.path);
    // A loose colour clip is opened by its path and not read here, while alpha is handed over as
    // bytes either way. Only missing colour data makes the opening fail.
    std::string packed = onDisk ? std::string() : bytesOf(m_colour);
    if (!onDisk && packed.empty())
        return false;
    m_player = createVideoPlayer(getFileExt(m_colour.path), {*this, engine().images, engine().sound});
    if (onDisk)
        m_player->openFile(m_colour.path, bytesOf(m_alpha));
    else
        m_player->openMemory(std::move(packed), bytesOf(m_alpha));
    return true;
}

void GVideo::onShownAgain() {
    if (!isFrozen() && (m_hasEnded || is(State::Stop)))
        enterFirstState();
}

void GVideo::enterFirstState() {
    if (params().has("state"))
        state(getParamStr("state"));
}

void GVideo::start() {
    GObject::start();
    // When begins() is false, a clip left in First or Pause returns to its first picture, and one
    // left in Play or Resume plays from the start.
    if (begins()) {
        enterFirstState();
    } else if (!m_hasEnded && !is(State::Idle) && !is(State::Stop)) {
        // Leaving has stopped it, and its end is still awaited.
        state(is(State::First) || is(State::Pause) ? State::First : State::Play);
    }
}

void GVideo::enterState(int code) {
    // This copy keeps the player alive to the end of the call, even if m_player is replaced
    // meanwhile.
    const std::shared_ptr<IGVideoPlayer> player = m_player;
    const auto asked = static_cast<State>(code);
    // Without a player, First and Play fail at once; with one, noteStart() overwrites both flags.
    // Resume renews a failure only if the clip was not yet asked to play: after a failed First the
    // error is reported again, after a failed Play it is not.
    if (asked == State::First || asked == State::Play) {
        m_isToEnd = asked == State::Play;
        m_hasEnded = false;
        m_startFailed = m_isErrorDue = !player;
    } else if (asked == State::Resume && !std::exchange(m_isToEnd, true)) {
        // It was to go on from its first picture.
        m_isErrorDue = m_startFailed || !player;
    }
    if (!player)
        return;
    recordState(code);
    switch (getState<State>()) {
    case State::First:
        preparePlayer();
        noteStart(player->first());
        break;
    case State::Play:
        preparePlayer();
        noteStart(player->play());
        break;
    case State::Pause:
        player->pause();
        break;
    case State::Resume:
        player->resume();
        break;
    case State::Stop:
        player->stop();
        // A stopped clip no longer reports a failure that was still due.
        m_isErrorDue = false;
        break;
    case State::Idle:
        break;
    }
}

void GVideo::noteStart(bool started) {
    m_startFailed = m_isErrorDue = !started;
    if (!started)
        logError("GVideo: cannot play \"%s\"", m_colour.path.c_str());
}

GRect GVideo::windowArea() const {
    const GVec2f corner = localToScreen();
    return {truncateToInt(corner.x), truncateToInt(corner.y), truncateToInt(w * getAbsScaleX()),
            truncateToInt(h * getAbsScaleY())};
}

void GVideo::preparePlayer() {
    m_player->area = windowArea();
    // "repeat" 0 loops without end; 1, the default, plays once.
    m_player->loop = getParamInt("repeat", 1) == 0;
}

bool GVideo::isSeen() const {
    // What another screen has set off waits for the player to come.
    return visible && !isScrolledAway && alpha() > 0 && parent() && parent()->isInSight() &&
           parent()->getRoot().id() == engine().navigation.currentScreenId;
}

void GVideo::timer(float dt) {
    // While unseen, the player's timer stands still and a due error stays due.
    if (!isSeen())
        return;
    // Only now, since it may start the clip again.
    if (std::exchange(m_isErrorDue, false))
        onPlayError("error");
    else if (const std::shared_ptr<IGVideoPlayer> player = m_player)
        player->timer(dt);
}

void GVideo::draw(IGRender& render) {
    if (!visible || alpha() == 0 || !m_player || !m_player->hasFrame())
        return;
    const DrawScope scope(render, *this);
    m_player->draw(render);
    GObject::draw(render);
}

bool GVideo::hitTest(GVec2f point) {
    return recordHit(m_player && m_player->showsPicture() && GObject::hitTest(point), HitKind::Rectangle);
}

void GVideo::sayToAll(Broadcast message) {
    if (m_player) {
        if (message == Broadcast::Leave) {
            // The player is stopped directly and not through state(), so the recorded state
            // survives and start() can tell how to go on.
            m_player->stop();
        } else if (message == Broadcast::Resize) {
            // The area must be set before the player hears of the change. The temporary copy holds
            // the player until onWindowChange() returns.
            m_player->area = windowArea();
            std::shared_ptr(m_player)->onWindowChange();
        } else if (message == Broadcast::Pause) {
            m_player->onSuspend();
        } else if (message == Broadcast::Resume) {
            m_player->onResume();
        }
    }
    GObject::sayToAll(message);
}

void GVideo::onPlayEnd() {
    // Set before handing on, since the objects switched there may start this clip again, which
    // clears the flag.
    m_hasEnded = true;
    OnceTold::of(*this).handOn(*this, "nst", true);
}

void GVideo::onPlayError(std::string_view message) {
    m_hasEnded = true;
    logMessage("\nGVideo::onPlayError %s starting video from file %s alpha %s\n", std::string(message).c_str(),
               m_colour.path.c_str(), m_alpha.path.c_str());
    // A game that knows no error would wait for the end for ever.
    const bool isAwaited = m_isToEnd && getParamInt("repeat", 1) != 0 && params().findGroup("nstErr").empty();
    // With "repeat" 1 and no "nstErr", a failed Play hands on "nst". A failed First or a looping
    // clip has no awaited end and uses "nstErr".
    OnceTold::of(*this).handOn(*this, isAwaited ? "nst" : "nstErr", true);
}

} // namespace tessarine::viewer
