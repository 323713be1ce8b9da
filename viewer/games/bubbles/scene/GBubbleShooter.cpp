#include "viewer/games/bubbles/scene/GBubbleShooter.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/games/bubbles/scene/BoardPainter.h"
#include "viewer/games/bubbles/storage/SavedGame.h"
#include "viewer/media/render/IGRender.h"

namespace tessarine::viewer::bubbles {
namespace {

/// Both generations begin their lists of states with these.
constexpr int kPause = 0;
constexpr int kResume = 1;
/// The rest of a longer stall is dropped.
constexpr int kMostStepsAtOnce = 6;

} // namespace

GBubbleShooter::GBubbleShooter(Engine& engine, GDataPtr params, Generation generation)
    : GObject(engine, std::move(params)), m_play(*this, generation) {}

bool GBubbleShooter::init() {
    if (!GObject::init())
        return false;
    m_play.settings = ShooterSettings(params(), m_field.generation());
    m_play.resources.load(params());
    if (!m_field.isSecond())
        m_scenery.origin = {std::trunc(clip.w() / 2), std::trunc(clip.h() / 2)};
    return true;
}

void GBubbleShooter::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    GBSRes::list(params(), lists);
}

void GBubbleShooter::start() {
    ensureInit().GObject::start();
    if (isDestroyed())
        return;
    stop();
    m_running = true;
    go(params().has("levelFile") ? codes().newGameFromConfig : codes().newGame);
    if (!m_running)
        return;
    if (const std::optional<SavedGame> saved = m_play.loadSavedGame(); saved && restore(*saved))
        go(codes().restoreGame);
    onStarted();
    m_scenery.deliver();
}

bool GBubbleShooter::restore(const SavedGame& saved) {
    if (saved.cells.size() != m_field.cells().size())
        return false;
    m_play.restore(saved);
    return true;
}

void GBubbleShooter::failToLoad(const std::string& reason) {
    logError("\n%s", reason.c_str());
    logWithConsole("\n%s::state(gsNewGameFromConfig): file not found", getClassName());
    stop();
}

void GBubbleShooter::stop() {
    m_running = false;
    m_unspentMs = 0;
    m_marker.release();
    m_scenery.clear();
    m_play.reset(0, 0, 1);
}

void GBubbleShooter::sayToAll(Broadcast message) {
    if (message == Broadcast::Leave)
        stop();
}

int GBubbleShooter::say(GObject* from, Message message, int value) {
    if (!m_running || message != battle::kWantedRows || !from || from != m_play.battle.listener())
        return 0;
    logMessage("\n%s::say SAY_INC %d", getClassName(), value);
    m_play.rowOrders.want(value);
    if (getState() == codes().normal)
        state(codes().normal);
    return 0;
}

void GBubbleShooter::enterState(int code) {
    if (!act(code) && m_running) {
        if (code == kPause) {
            pause();
        } else if (code == kResume) {
            resume();
        } else {
            m_play.interrupt();
            go(code);
        }
    }
    m_scenery.deliver();
}

void GBubbleShooter::pause() {
    if (getState() != kPause)
        m_pausedState = getState();
    m_hasPaused = true;
    recordState(kPause);
}

void GBubbleShooter::resume() {
    if (!m_hasPaused) {
        m_scenery.clear();
        m_play.interrupt();
        go(codes().newGame);
    } else if (getState() == kPause) {
        // Any other entry would launch or count the same shot twice.
        m_pausedState == codes().normal ? go(m_pausedState) : recordState(m_pausedState);
    }
}

void GBubbleShooter::timer(float dt) {
    GObject::timer(dt);
    m_unspentMs += dt;
    const int steps = truncateToInt(m_unspentMs / kStepMs);
    m_unspentMs = std::fmod(m_unspentMs, float{kStepMs});
    for (int done = 0; done < std::min(steps, kMostStepsAtOnce) && m_running; ++done)
        step();
}

void GBubbleShooter::step() {
    addTo(m_board.record.gameTime, kStepMs);
    m_marker.advance();
    if (getState() == kPause)
        return;
    addTo(m_stateMs, kStepMs);
    work();
    animate();
    m_scenery.deliver();
}

void GBubbleShooter::animate() {
    for (int bursts = m_board.animate(); bursts > 0; --bursts)
        m_scenery.play("sndex");
    m_play.resources.advance();
    m_play.animations.step();
    m_scenery.advanceEffects();
}

void GBubbleShooter::draw(IGRender& render) {
    if (!m_running || !visible)
        return;
    const DrawScope scope(render, *this);
    clip.draw(render);
    render.translate(-m_scenery.origin.x, -m_scenery.origin.y);
    BoardPainter(render, m_board, m_play.resources, m_play.animations, [this](int label) {
        return labelPicture(label);
    }).paint(dotPicture(), m_marker.position(m_board.gun.current.position));
}

bool GBubbleShooter::handle(const PointerEvent& event, void (GBubbleShooter::*action)(GVec2f)) {
    const GVec2f local = globalToLocal(event.pos);
    if (!m_running || !canBeTouched() || !hitTest(local))
        return false;
    (this->*action)(local + m_scenery.origin);
    m_scenery.deliver();
    return keepsInput();
}

void GBubbleShooter::press(GVec2f point) {
    m_marker.press(point, params());
    m_board.cursor.aimAt(point);
}

void GBubbleShooter::drag(GVec2f point) {
    m_marker.drag(point);
    m_board.cursor.aimAt(point);
}

} // namespace tessarine::viewer::bubbles
