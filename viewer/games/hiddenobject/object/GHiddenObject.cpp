/*
 * Runs a hidden object from the press that finds it to the end of its flight. A press, tap, hint
 * or state request leads to find(), which marks the object, tells the list and the collections,
 * and then picks the way out: a copied actor, the object's own actor, or a flight of its own
 * picture. The timer drives the waiting and flying states, and reaching End tells the list that
 * the object has left. The list's settings steer most of these steps, so the order in which the
 * list is told and the object leaves matters.
 */
#include "viewer/games/hiddenobject/object/GHiddenObject.h"

#include "viewer/core/Engine.h"
#include "viewer/core/services/ICollection.h"
#include "viewer/games/common/DebugLabel.h"
#include "viewer/games/hiddenobject/Messages.h"
#include "viewer/games/hiddenobject/hint/GHiddenHint.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"
#include "viewer/games/hiddenobject/list/SecondPicture.h"
#include "viewer/media/resources/GResTxt.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

namespace tessarine::viewer {

using namespace hidden;

namespace {

constexpr float kFlightDepth = 1000;
// An absolute scale, not a fraction of the start: an object at scale 3 also ends at 0.2.
constexpr float kShrunkScale = 0.2F;

} // namespace

StateNames GHiddenObject::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Beg, "beg"},
        {State::Wait, "wait"},
        {State::Raise, "raise"},
        {State::Fly, "fly"},
        {State::FlyActor, "fly_actor"},
        {State::FlyFinal, "fly_final"},
        {State::End, "end", "Takes it out of the game"},
        {State::Find, "find", "Finds it as if it were clicked"},
    };
    // The rows have to follow the order of the enum; a state added in the wrong place stops the
    // build here.
    static_assert(inOrder(kStates));
    return kStates;
}

// `m_findCount` is left alone, so it goes on counting across games, while `m_wasFound` starts
// afresh.
void GHiddenObject::reset() {
    m_traits.randomKey = engine().random.next();
    m_wasFound = m_aimed = false;
    m_touchDelay = 0;
    state(State::Wait);
    m_background.setRes(getParamInt("bg", kNoId));
}

// The traits are replaced as a whole, so the random key that reset() has drawn must be carried
// over by hand.
void GHiddenObject::readParams() {
    m_traits = {.kind = getParamInt("kind"),
                .session = getParamInt("ses", -1),
                .kit = getParamInt("kit", -1),
                .randomKey = m_traits.randomKey,
                .forced = getParamBool("forced"),
                .colored = getParamBool("colored", true),
                .preferred = getParamBool("preferred")};
    m_list = getParamObject<GHiddenList>("lst");
    if (!m_list && hasParams())
        log("GHiddenObject::init()> list=%d", getParamInt("lst", kNoId));
    // A role means that pairWith() has set the link, and reading the designer's link would break
    // that pair.
    if (m_role == Role::None)
        m_linked = getObject<GHiddenObject>(params().getValueInt("addLnkObj.lnkObj", kNoId));
    // setFlightTarget() takes the background away for the flight; reading it in another state
    // would bring it back too early.
    if (is(State::Wait))
        m_background.setRes(getParamInt("bg", kNoId));
}

void GHiddenObject::start() {
    // Both may be kept as the find has left them.
    if (const GObject* actor = getParamObject("actor"); begins() || (actor && actor->begins()))
        hideActor();
    notifyCollections(ICollection::kRegister);
    showChildren(true);
}

void GHiddenObject::getResources(ResourceLists& lists) {
    GObject::getResources(lists);
    addImageParams(lists, {"bg", "resd"});
}

GHiddenList* GHiddenObject::list() const {
    return m_list;
}

std::string GHiddenObject::text(bool sentence) const {
    return row() >= 0 ? engine().getText(row(), sentence ? 1 : 0) : getParamStr("txt");
}

int GHiddenObject::rowImage(RowImage use) const {
    return engine().texts ? engine().texts->getVariantId(row(), static_cast<int>(use)) : kNoId;
}

// In an icon list, an object with a row needs that row's icon, and one without a row is judged by
// its own text. A difference list takes anything, a list that shows nothing takes none.
bool GHiddenObject::suits(const ListSettings& search) const {
    if (search.showsIcons() && row() >= 0)
        return rowImage(RowImage::Icon) >= 0;
    if (search.showsTexts() || search.showsIcons())
        return !text(search.kind == ListKind::Sentence).empty();
    return search.kind == ListKind::Difference;
}

// An object without a cell counts as in view, since there is nothing that could be scrolled away.
bool GHiddenObject::canBeFound() const {
    return active && m_list && (m_list->settings().findsOutOfView || !cell() || cell().isInView());
}

bool GHiddenObject::isNewCollectable() const {
    auto* collection = getParamObject<ICollection>("col");
    return collection && !collection->isCollected(id());
}

void GHiddenObject::withdraw() {
    active = false;
    entry = nullptr;
    // The link is dropped only if it came from pairWith(). One from the parameters is kept, as it
    // is not tied to a game.
    if (std::exchange(m_role, Role::None) != Role::None)
        m_linked = nullptr;
    // makeDifferent() may have put the other picture on this object.
    if (params().has("resd"))
        clip.setRes(getParamInt("res", kNoId));
}

void GHiddenObject::returnTo(GObject& home) {
    m_clone.remove();
    home.insert(*this);
    // One that is kept between visits would else stay where it was found.
    for (const char* field : {"x", "y", "z", "ang", "al", "sx", "sy"})
        readField(field);
    clip.setRes(getParamInt("res", kNoId));
    renew();
    hideActor();
    showChildren(true);
    // The flight changes z, so the sorting waits until the parameter's z has been read back.
    home.sortChildren();
}

void GHiddenObject::pairWith(GHiddenObject& other, Role role) {
    m_linked = &other;
    m_role = role;
}

// Sets `m_aimed`, without which fly() moves the object but neither shrinks nor fades it. The
// children and the background are hidden here and come back with returnTo() and the next reset().
void GHiddenObject::setFlightTarget(GVec2f target) {
    m_target = target;
    m_aimed = true;
    params().setValueFloat("targetX", target.x, 2);
    params().setValueFloat("targetY", target.y, 2);
    showChildren(false);
    m_background.setRes(kNoId);
    if (m_list && m_list->settings().fliesAsRowImage)
        clip.setRes(rowImage(RowImage::Actor));
}

void GHiddenObject::showChildren(bool shown) {
    for (GObject* child : children())
        child->visible = shown;
}

// The further collections are told only if the main one exists.
void GHiddenObject::notifyCollections(Message message) {
    auto* collection = getParamObject<ICollection>("col");
    // Both sides of a difference are one thing to collect.
    if (!collection || hidden::SecondPicture::holds(*this))
        return;
    collection->say(this, message, 0);
    for (const GDataPtr& element : params().findGroup("add_col")) {
        const int furtherId = element->getInt("col", kNoId);
        if (auto* further = getObject<ICollection>(furtherId))
            further->say(this, message, 0);
        else
            log("GHiddenObject > wrong additional collection id=%d", furtherId);
    }
}

// An unknown name is logged and gives -1 with the state unchanged. "init" is no row of the table
// and has to be let through by name.
int GHiddenObject::enterNamedState(std::string_view name, GObject* sender) {
    if (findStateName(name) || name == "init")
        return GObject::enterNamedState(name, sender);
    log("GHiddenObject:state: no state: %s\n", nameOrNull(name).c_str());
    return -1;
}

void GHiddenObject::enterState(int code) {
    const auto next = static_cast<State>(code);
    if (next == State::Find) {
        find();
    } else if (next == State::FlyFinal) {
        // The target is in the coordinates of this object's parent, which need not be the copy's
        // parent, so it is passed on as a screen point.
        m_clone.prepareFinalFlight(parentToScreen(m_target));
    } else {
        recordState(code);
    }
    if (next == State::End) {
        // End is where all flights meet: the copy goes first, then the list learns that the object
        // has left.
        m_clone.remove();
        if (m_list)
            m_list->say(this, kLeftList, 0);
    }
}

int GHiddenObject::say(GObject* from, Message message, int) {
    if (from && from->as<GHiddenHint>() && message == kFound) {
        find();
    } else if (from && from->as<GHiddenList>() && message == kPutBack) {
        setStateObjects("chgPb,nstPb");
    }
    return 1;
}

void GHiddenObject::sayToAll(Broadcast message) {
    // A kept list would else never drop its word.
    if (message == Broadcast::Leave && m_clone.remove())
        state(State::End);
    GObject::sayToAll(message);
}

// While a scan runs, a hit is only reported. Otherwise "touch_up" and "touch_delay" decide: with
// the first set, the press is merely claimed and release() does the finding; with a delay, timer()
// finds later; with neither, the object is found at once.
bool GHiddenObject::mouseDn(const PointerEvent& event) {
    if (m_list && m_list->scan().isRunning()) {
        if (hitTest(globalToLocal(event.pos)))
            m_list->scan().reportHit(*this);
        return false;
    }
    const bool listens = takesInput() && is(State::Wait);
    return routePointer(&GObject::mouseDn, event, listens, [&](GVec2f point) {
        if (!m_list || m_list->getParamInt("touch_up") != 0)
            return hitTest(point) && keepsInput();
        if (!hitTest(point))
            return false;
        const float delay = m_list->getParamFloat("touch_delay");
        if (delay <= 0)
            return find() && keepsInput();
        if (!heedsPress())
            return false;
        m_touchDelay = delay;
        // Cleared so that a drag noticed from now on belongs to this press; timer() then cancels
        // the delayed find.
        engine().press.dragsStage = false;
        return keepsInput();
    });
}

// mouseUp() and tap() both lead here. `takesTaps` lets just one of them find the object, so a
// single touch isn't counted twice.
bool GHiddenObject::release(const PointerEvent& event, bool isTap) {
    if (passClk == PassClick::Ignore || hasFadedOut() || !pointerRoute().knowsPress() ||
        !hitTest(globalToLocal(event.pos)))
        return false;
    if (!m_list || m_list->getParamInt("touch_up") != 1 || m_list->settings().takesTaps != isTap)
        return is(State::Wait) && keepsInput();
    find();
    return keepsInput();
}

// An object found earlier is heeded too, so that find() can report it as kFoundBefore.
bool GHiddenObject::heedsPress() const {
    return m_list && m_list->acceptsFinds() && (canBeFound() || (!active && m_wasFound));
}

bool GHiddenObject::find() {
    if (!heedsPress())
        return false;
    GHiddenList* owner = m_list;
    // heedsPress() lets an inactive object through only if it was found before, so this is a
    // repeat: the count stays and no flight starts.
    if (!active) {
        setStateObjects("chgComp,nstComp");
        owner->say(this, kFound, kFoundBefore);
        return true;
    }
    ++m_findCount;
    m_wasFound = true;
    // Cleared before the list is told, so that objectsToFind() already leaves this object out if
    // it is asked during that call.
    active = false;
    const bool isDifference = owner->settings().kind == ListKind::Difference;
    if (isDifference && m_linked)
        revealDifference(owner->settings());
    // Comes before leaveScene(), which reads `m_target`: a target that is set during this call
    // still counts.
    owner->say(this, kFound, kNewFind);
    notifyCollections(ICollection::kFound);
    if (!isDifference) {
        leaveScene(*owner);
    } else if (!m_clone.startCloneFlight(owner->getParamObject("actor"))) {
        // Without a copy to wait for, a difference ends at once.
        state(State::End);
    }
    setStateObjects("chg,nst");
    return true;
}

// Since `m_wasFound` is set by now, draw() no longer skips a Missing side. With behaviour 0 it
// appears; with another value this object is hidden, whichever its role.
void GHiddenObject::revealDifference(const ListSettings& rules) {
    if (m_role != Role::None)
        visible = rules.differenceBehaviour == 0;
}

// The first way that applies is taken: copied actor, own actor, own flight. With `stays` and no
// actor the object keeps its state and place.
void GHiddenObject::leaveScene(GHiddenList& owner) {
    const ListSettings& rules = owner.settings();
    // Read before anything moves, as the flyer starts from where the object stood.
    const GVec2f place = localToScreen();
    if (m_clone.startCloneFlight(owner.getParamObject("actor"))) {
        visible = false;
    } else if (GObject* actor = getParamObject("actor")) {
        showActor(*actor);
    } else if (!rules.stays) {
        m_flight = Flight(*this, m_target, rules.speeds);
        // fly() blends from these values; the current ones would change with each step and
        // compound.
        m_startScale = {sx(), sy()};
        m_startAlpha = alpha();
        setField("z", kFlightDepth);
        state(State::Fly);
    }
    if (auto* flyer = getParamObject<GFlyer>("fl")) {
        flyer->setPosition(flyer->screenToParent(place));
        flyer->state("beg");
    }
}

// Despite the name, the actor stays visible if the list's `hidesActors` is off. Without a list it
// is hidden.
void GHiddenObject::hideActor() const {
    if (GObject* actor = getParamObject("actor"))
        actor->visible = m_list && !m_list->settings().hidesActors;
}

void GHiddenObject::showActor(GObject& actor) {
    state(State::FlyActor);
    // Called at once for times of 0, which then take effect without waiting for a tick.
    waitForActor();
    actor.visible = true;
    actor.params().setValueFloat("hox", x, 2);
    actor.params().setValueFloat("hoy", y, 2);
    actor.state("show", this);
}

void GHiddenObject::waitForActor() {
    if (!m_list)
        return;
    const ListSettings& rules = m_list->settings();
    // The object goes at the earlier of the two times. With a delay of 300 and an actor time of
    // 1000 it vanishes at 300 and ends at 1000; with `stays` it remains visible.
    if (stateTime >= rules.actorHideDelay || stateTime >= rules.actorTime)
        visible = rules.stays;
    if (stateTime >= rules.actorTime)
        state(State::End);
}

void GHiddenObject::timer(float dt) {
    // Runs before the test for visibility, because the object is hidden while its copy flies.
    m_clone.age(dt);
    if (is(State::FlyActor)) {
        // Counted here since this branch returns before GObject::timer(), and the object may be
        // invisible by then.
        stateTime += dt;
        return waitForActor();
    }
    if (!visible)
        return;
    GObject::timer(dt);
    if (engine().press.dragsStage)
        m_touchDelay = 0;
    if (m_touchDelay > 0 && (m_touchDelay -= dt) <= 0)
        find();
    if (is(State::Fly) && !getParamObject("actor"))
        fly();
}

void GHiddenObject::fly() {
    if (m_flight.isOverAt(stateTime)) {
        visible = false;
        return state(State::End);
    }
    const float done = m_flight.place(*this, stateTime);
    if (!m_aimed || !m_list)
        return;
    // copysign() keeps a mirrored object mirrored: halfway, a start of 1 gives 0.6 and a start of
    // -1 gives -0.6.
    if (m_list->settings().shrinks)
        setScale(std::lerp(m_startScale.x, std::copysign(kShrunkScale, m_startScale.x), done),
                 std::lerp(m_startScale.y, std::copysign(kShrunkScale, m_startScale.y), done));
    // Scaled from the starting alpha, so an object at 0.8 is at 0.4 halfway and never brighter
    // than it was.
    if (m_list->settings().fades)
        setAlpha((1 - done) * m_startAlpha);
}

void GHiddenObject::draw(IGRender& render) {
    // The missing side shows up once it is found itself; `m_wasFound` is kept per object, not per
    // pair.
    if (!visible || (m_role == Role::Missing && !m_wasFound))
        return;
    const DrawScope scope(render, *this);
    m_background.draw(render);
    clip.draw(render);
    GObject::draw(render);
    if (engine().showFrames)
        drawDebugLabel(render, formatText("c%d,cv%d,%s", active, cell() ? cell().isInView() : -1,
                                          engine().getText(row()).c_str()));
}

} // namespace tessarine::viewer
