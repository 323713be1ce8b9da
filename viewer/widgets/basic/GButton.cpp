#include "viewer/widgets/basic/GButton.h"

#include "viewer/base/Log.h"
#include "viewer/core/DrawScope.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/scene/Actions.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/media/render/IGRender.h"
#include "viewer/media/services/IGRating.h"
#include "viewer/widgets/basic/Look.h"

#include <cmath>

namespace tessarine::viewer {
namespace {

constexpr IGColor kUpFill = IGColor::fromRgb(0xFFFFFA);
constexpr IGColor kShadow = IGColor::fromRgb(0x555555);

} // namespace

GButton::Disguise::Disguise(GButton* button, State shown) {
    if (!button || button->is(shown))
        return;
    m_truth.emplace(Truth{*button,
                          button->clip,
                          {button->sx(), button->sy()},
                          button->alpha(),
                          button->stateTime,
                          button->getState<State>()});
    button->recordState(shown);
    button->showLook(button->lookOf(shown), button->designedScale());
    if (button->dims())
        button->setAlpha(button->alphaIn(shown, m_truth->state));
}

GButton::Disguise::~Disguise() {
    if (!m_truth)
        return;
    GButton& button = m_truth->button;
    button.recordState(m_truth->state);
    button.stateTime = m_truth->stateTime;
    button.showLook(m_truth->clip, m_truth->scale);
    button.setAlpha(m_truth->alpha);
}

StateNames GButton::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Beg, "beg", "Hides it and shows it anew"},
        {State::Open, "open", "Fades it in"},
        {State::Up, "up", "Ready to be clicked. It ends a click that is under way, so first ask for the state disable"},
        {State::Down, "dn", "Looks pressed"},
        {State::Over, "ov", "Looks hovered"},
        {State::Close, "close", "Fades it out"},
        {State::End, "end", "Hides it at once"},
        {State::Disable, "disable", "Takes no clicks, and has the disabled image and opacity"},
        {State::Pause, "pause", "Takes no clicks for the pause time"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

void GButton::readParams() {
    if (!hasParams())
        return;
    readLook(m_looks.normal, *this, "res");
    readLook(m_looks.down, *this, "rdn", m_looks.normal.res());
    readLook(m_looks.over, *this, "rov", m_looks.down.res());
    readLook(m_looks.disabled, *this, "dis", m_looks.normal.res());
    clip = lookOf(getState<State>());
    m_scales = scaleBy("sd") != designedScale() || scaleBy("so") != designedScale();
    m_fade = Fade(*this);
    m_tmPause = getParamFloat("tmPause");
    m_repeatPeriod = static_cast<float>(getParamInt("rept"));
    m_overlay = getParamBool("overlay");
    m_runsOnTap = getParamBool("tpR");
    if (const std::string* label = params().findAttr("txt"))
        text = *label;
}

void GButton::reset() {
    if (!hasParams())
        return;
    const bool isHeld = isPressed();
    clip = m_looks.normal;
    m_runCount = 0;
    state(getParamStr("state", "beg"), this);
    // A script may only want its new label to be shown.
    if (isHeld && is(State::Up))
        state(State::Down);
}

void GButton::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"rdn", "rov", "dis"});
    auto* screen = getRoot().as<GScreen>();
    if (!screen || getParamInt("pr", 1) != 0)
        return;
    const int previous = getParamBool("back") && engine().options() ? engine().options()->getPrevScrId() : kNoId;
    if (const int following = previous >= 0 ? previous : getParamInt("scr", kNoId); following >= 0)
        screen->addNextScrId(following);
}

void GButton::enterState(int code) {
    const auto previous = getState<State>();
    if (previous == State::End && static_cast<State>(code) == State::Close)
        return;
    recordState(code);
    m_fade.complete(*this, previous);
    switch (getState<State>()) {
    case State::Beg:
    case State::Open:
    case State::Close:
        m_fade.step(*this, State::Up);
        break;
    case State::Up:
        enterUp(previous);
        break;
    case State::Down:
        showLook(m_looks.down, scaleBy("sd"));
        break;
    case State::Over:
        showLook(lookOf(State::Over), scaleBy("so"));
        engine().playSound(getParamInt("sov", kNoId));
        setStateObjects("chg_ov,nst_ov");
        break;
    case State::End:
        setAlpha(0);
        break;
    case State::Disable:
        setAlpha(alphaIn(State::Disable, previous));
        clip = m_looks.disabled;
        break;
    case State::Pause:
        clip = m_looks.normal;
        break;
    }
}

void GButton::showLook(const GClip& look, GVec2f scale) {
    clip = look;
    if (m_scales)
        setScale(scale.x, scale.y);
}

GVec2f GButton::scaleBy(std::string_view key) const {
    const GVec2f usual = designedScale();
    const float scale = getParamFloat(key);
    if (scale == 0 || scale == usual.x)
        return usual;
    // A mirrored button stays so.
    return scale > 0 ? GVec2f{std::copysign(scale, usual.x), std::copysign(scale, usual.y)} : GVec2f{scale, scale};
}

float GButton::alphaIn(State shown, State previous) const {
    // Only "open" shows what a script has hidden by an opacity of 0.
    if (designedAlpha() == 0 && hasFadedOut())
        return 0;
    if (shown == State::Disable)
        return disabledAlpha();
    // The pointer has not changed it.
    return previous == State::Down || previous == State::Over ? alpha() : m_fade.shownAlpha(*this);
}

float GButton::disabledAlpha() const {
    return getParamFloat("dis_al", m_fade.shownAlpha(*this));
}

const GClip& GButton::lookOf(State state) const {
    if (state == State::Down)
        return m_looks.down;
    if (state == State::Over && m_looks.over.hasImage())
        return m_looks.over;
    return state == State::Disable ? m_looks.disabled : m_looks.normal;
}

void GButton::setLooks(const Looks& looks) {
    m_looks = looks;
    clip = lookOf(getState<State>());
}

void GButton::enterUp(State previous) {
    if (dims())
        setAlpha(alphaIn(State::Up, previous));
    showLook(m_looks.normal, designedScale());
    if (previous == State::Open || previous == State::Up || previous == State::Pause)
        return;
    engine().playSound(getParamInt("sup", kNoId));
    setStateObjects("chg_up,nst_up");
}

void GButton::timer(float dt) {
    if (!visible)
        return;
    GObject::timer(dt);
    if (is(State::Beg) || is(State::Open) || is(State::Close)) {
        m_fade.step(*this, State::Up);
    } else if (is(State::Pause) && stateTime > m_tmPause) {
        state(State::Up);
    } else if (is(State::Down) && m_repeatPeriod > 0 && (m_repeatSum += dt) >= m_repeatPeriod) {
        m_repeatSum = 0;
        if (!m_runsOnTap && isInSight())
            run();
    }
}

bool GButton::isPressed() const {
    return isHeldOrHovered() && engine().press.isWithin(*this);
}

bool GButton::listens() const {
    return takesInput() && !is(State::Beg) && !is(State::Pause) && !is(State::Close) && !is(State::End);
}

bool GButton::isHit(GVec2f point) {
    if (hitTest(point) || (clip.hasImage() && m_overlay && recordHit(m_looks.normal.hitTest(point), HitKind::Image)))
        return true;
    if (!isHeldOrHovered())
        return false;
    // Smaller or lower while it is pressed, it would miss the release of a click on its rim.
    const auto covers = [&](const GClip& look, GVec2f scale) {
        const GVec2f usual = m_scales ? scale : GVec2f{sx(), sy()};
        const GVec2f there{point.x * sx() / usual.x, point.y * sy() / usual.y};
        return clip.hasImage() ? recordHit(look.hitTest(there), HitKind::Image) : hitTest(there);
    };
    return covers(m_looks.normal, designedScale()) || covers(lookOf(State::Over), scaleBy("so"));
}

bool GButton::mouseDn(const PointerEvent& event) {
    return routePointer(&GObject::mouseDn, event, listens(), [&](GVec2f point) {
        if (!isHit(point))
            return false;
        engine().press.touch(this);
        if (!is(State::Disable)) {
            state(State::Down);
            engine().playSound(getParamInt("sdn", kNoId));
            m_repeatSum = 0;
            // Else a scene that can be dragged would take the press over.
            if (m_repeatPeriod > 0)
                engine().press.follower = this;
            if (m_repeatPeriod > 0 && !m_runsOnTap)
                run();
        }
        return keepsInput();
    });
}

bool GButton::mouseUp(const PointerEvent& event) {
    return routePointer(&GObject::mouseUp, event, listens(), [&](GVec2f point) {
        if (!isHit(point))
            return false;
        if (is(State::Disable))
            return keepsInput();
        engine().press.touch(this);
        // A button that appears under a held pointer has not been pressed.
        if (!is(State::Up) && !is(State::Open)) {
            state(m_looks.over.res() != m_looks.down.res() || !clip.hasImage() ? State::Over : State::Up);
            if (m_repeatPeriod <= 0 && !m_runsOnTap)
                run();
        }
        return keepsInput();
    });
}

bool GButton::mouseMv(const PointerEvent& event) {
    return routePointer(&GObject::mouseMv, event, listens() && !is(State::Open), [&](GVec2f point) {
        if (!isHit(point)) {
            onPressLost();
            return false;
        }
        engine().press.touch(this);
        hover();
        return keepsInput();
    });
}

bool GButton::mouseOver(const PointerEvent& event) {
    const bool isOpen = listens() && !is(State::Open);
    return routePointer(&GObject::mouseOver, event, isOpen, [&](GVec2f point) {
        if (!isHit(point))
            return false;
        hover();
        // Also a disabled one takes the pointer from the button beside it.
        engine().setHovered(this);
        if (!is(State::Disable))
            applyCursor();
        return keepsInput();
    });
}

bool GButton::tap(const PointerEvent& event) {
    return routePointer(&GObject::tap, event, takesInput(), [&](GVec2f point) {
        if (!isHit(point))
            return false;
        if (m_runsOnTap && !is(State::Disable) && !is(State::Close))
            run();
        return keepsInput();
    });
}

void GButton::hover() {
    // One that repeats is held until the pointer leaves it, however the hand trembles.
    const bool repeats = is(State::Down) && m_repeatPeriod > 0;
    if (!is(State::Disable) && !is(State::Over) && !repeats)
        state(State::Over);
}

void GButton::onPressLost() {
    // The pointer may have been moved onto another button.
    if (Handle<GObject>& follower = engine().press.follower; follower == this)
        follower = nullptr;
    // A button that its own click has closed or paused must not come back because the player presses elsewhere.
    if (isHeldOrHovered())
        state(State::Up);
}

void GButton::run() {
    // It leads away already. Else an impatient player would pay again, and wait anew.
    Navigation& navigation = engine().navigation;
    if (navigation.nextScreenId >= 0 && m_awaited == std::pair{navigation.visit, navigation.nextScreenId})
        return;
    ++m_runCount;
    if (!hasParams())
        return;
    logMessage("\nGButton::run state %d id(%d) n", getState(), id());
    setStateObjects("chg,chr,chs,cht,cho,nst");
    openUrl(*this, "url");
    buyInApp(*this);
    downloadContent(*this);
    sendMail(*this);
    if (getParamBool("raiting") && engine().rating)
        engine().rating->request();
    requestScreen(engine(), params());
    if (getParamInt("scr", kNoId) >= 0 || getParamBool("back"))
        m_awaited = {navigation.visit, navigation.nextScreenId};
    if (getParamBool("restore") && engine().singletons.store)
        engine().singletons.store->restore();
    requestExitOrReload(engine(), params());
    const bool isOver = is(State::Disable) || is(State::Close) || is(State::End);
    // Else what the click itself has switched off would be ready again after the pause.
    if (m_tmPause > 0 && !isOver)
        state(State::Pause);
}

void GButton::draw(IGRender& render) {
    if (!visible || is(State::End) || alpha() == 0)
        return;
    const DrawScope scope(render, *this);
    if (!clip.hasImage())
        drawDefaultLook(render);
    else if (m_overlay && isHeldOrHovered())
        m_looks.normal.draw(render);
    clip.draw(render);
    GObject::draw(render);
}

void GButton::drawDefaultLook(IGRender& render) const {
    const float sunk = is(State::Down) ? 1 : 0;
    render.setHighlight(kBlack);
    render.setRGB(is(State::Up) ? kUpFill : kActiveFill);
    render.setColor(kBlack);
    render.drawStateRect(sunk, sunk, w, h);
    render.drawRectFrame(sunk, sunk, w, h);
    if (!is(State::Down)) {
        render.setHighlight(kShadow);
        render.drawLine3D(1, h + 1, 0, w + 1, h + 1, 0);
        render.drawLine3D(w + 1, 1, 0, w + 1, h + 1, 0);
    }
    if (text.empty())
        return;
    render.setFont(0);
    render.setFontSize(kLabelFontSize);
    render.drawText(text, sunk + (w - render.textWidth(text)) / 2, sunk + h / 2);
}

} // namespace tessarine::viewer
