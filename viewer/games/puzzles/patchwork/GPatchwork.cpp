/*
 * Runs a picture puzzle from the whole picture through cutting, mixing and playing to the solved
 * picture, which can be turned over. start() cuts the picture when it must and leaves it in Init.
 * mix() then prepares the portions, and either launch() lets them fly or deal() puts them down at
 * once. checkPortions() reads the states of the portions and moves the game on to Playing, FlyHome
 * or End. Meanwhile timer() ends drags that have stopped, advances the turning and takes up hints
 * that had to wait.
 */
#include "viewer/games/puzzles/patchwork/GPatchwork.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/scene/Actions.h"
#include "viewer/core/scene/GScreenLoader.h"
#include "viewer/games/puzzles/patchwork/cutting/Cutting.h"
#include "viewer/games/puzzles/patchwork/hints/GHint1.h"
#include "viewer/games/puzzles/patchwork/hints/GHint2.h"
#include "viewer/media/sound/ISoundManager.h"
#include "viewer/widgets/basic/Look.h"
#include "viewer/widgets/basic/displays/GCounter.h"
#include "viewer/widgets/basic/displays/GTimer.h"
#include "viewer/widgets/motion/flyer/GFlyer.h"

namespace tessarine::viewer::patchwork {
namespace {

/// A drag counts as stopped when the portion has not moved for so many milliseconds.
constexpr float kDragStopDelay = 100;

} // namespace

StateNames GPatchwork::stateNames() const {
    static constexpr StateName kStates[] = {
        {State::Begin, "begin"},
        {State::Init, "init", "Shows the whole picture, ready to be cut"},
        {State::Mix, "mix", "Mixes the pieces at once"},
        {State::MixAndFly, "mix_and_fly", "Mixes the pieces and lets them fly"},
        {State::FlyToTable, "fly_to_table"},
        {State::FlyToScreen, "fly_to_screen"},
        {State::FlyHome, "fly_to_its_place_on_game_over"},
        {State::InsertInTable, "insert_in_table"},
        {State::OnScreen, "on_screen"},
        {State::Playing, "game_beg"},
        {State::Hint1, "hint1", "Carries a piece to its place"},
        {State::Hint2, "hint2", "Lets a piece pulse at its place"},
        {State::TurningOver, "game_overturn", "Turns the finished picture over"},
        {State::End, "game_end", "Ends the game as solved"},
        {State::ShowPortion, "portion_show", "Shows the piece that \"portionID\" names"},
        {State::HidePortion, "portion_hide", "Hides the piece that \"portionID\" names"},
    };
    static_assert(inOrder(kStates));
    return kStates;
}

// Unless the game is frozen, its portions go and Begin is recorded, which makes the next start()
// cut anew. A state asked for earlier and the mark of a used clock are dropped in either case.
void GPatchwork::onScreenVisit() {
    if (!isFrozen()) {
        freeResources();
        recordState(State::Begin);
    }
    m_firstState.clear();
    m_hasUsedClock = false;
}

void GPatchwork::readParams() {
    GTableList::readParams();
    m_settings = PatchworkSettings(params());
    readLook(m_back, *this, "resBack");
    // A game that runs goes on, as when a button sets "vis".
    if (!isCut())
        m_faceScale = {1, 1};
}

void GPatchwork::start() {
    // A script above may have set them since. "init" is a state of its own here, which reads nothing.
    if (begins())
        readParams();
    if (is(State::Begin) || m_picture.hasChanged()) {
        GScreenLoader::addImagesOf(*this);
        cutAnew();
    }
    // The children of a kept game have begun anew, but its portions stand for them.
    for (const Portion* portion : portions()) {
        if (portion->source)
            portion->source->visible = false;
    }
    // A state asked for before the cut wins over the parameter "state", which counts just when the
    // game begins.
    std::string first = std::exchange(m_firstState, {});
    if (first.empty() && begins())
        first = getParamStr("state");
    // A kept one would else stay solved.
    if ((!first.empty() || isOver()) && !is(State::Init))
        state(State::Init);
    if (!first.empty())
        state(first);
}

void GPatchwork::getResources(ResourceLists& lists) {
    for (const char* key : {"res", "resBack", "resT"}) {
        if (const int image = getParamInt(key, kNoId); image >= 0)
            lists.memory.push_back(image);
    }
    addImageParams(lists, {"resBack", "h1resDn", "h1resUp"});
    GObject::getResources(lists);
}

void GPatchwork::freeResources() {
    // Handling and hints let go first, while the portions that they may be busy with still exist.
    m_handling.forget();
    m_laterHints.clear();
    stopHint();
    // Emptied before the loop, so that portions() gives none of those that are being destroyed.
    for (Portion* portion : std::exchange(m_portions, {})) {
        if (!portion)
            continue;
        m_tray.takeOut(*portion);
        portion->destroy();
    }
}

void GPatchwork::sayToAll(Broadcast message) {
    if (message == Broadcast::Leave && !isFrozen()) {
        freeResources();
        recordState(State::Begin);
    } else if (message == Broadcast::Resize) {
        m_area.measure();
    }
    GObject::sayToAll(message);
}

// A copy without the null entries, so that callers may reorder or replace m_portions while they go
// through it.
Portions GPatchwork::portions() const {
    Portions living;
    std::copy_if(m_portions.begin(), m_portions.end(), std::back_inserter(living), std::identity());
    return living;
}

Portions GPatchwork::portionsIn(Portion::State wanted) const {
    // A snapshot too: launch() and deal() change the states while they walk through the result.
    Portions found = portions();
    std::erase_if(found, [wanted](const Portion* portion) { return !portion->is(wanted); });
    return found;
}

int GPatchwork::enterNamedState(std::string_view name, GObject* sender) {
    // An unknown name is turned down before it can be kept as the first state.
    if (!findStateName(name))
        return -1;
    // enterState() ignores orders until the picture is cut, so start() carries this one out later.
    // Of several, the last one counts.
    if (!isCut())
        m_firstState = name;
    return GObject::enterNamedState(name, sender);
}

// The helpers record the state themselves, at the point where their own steps need it. What
// reaches `default` is recorded and nothing more.
void GPatchwork::enterState(int code) {
    if (!isCut())
        return;
    switch (const auto entered = static_cast<State>(code)) {
    case State::Init:
        return prepare();
    case State::Mix:
    case State::MixAndFly:
        return mix(entered == State::MixAndFly);
    case State::FlyToTable:
        return launch(entered, Portion::State::Waiting, Portion::State::FlyingToTable);
    case State::FlyToScreen:
        return launch(entered, Portion::State::Waiting, Portion::State::FlyingToScreen);
    case State::FlyHome:
        return launch(entered, Portion::State::Free, Portion::State::FlyingHomeAtEnd);
    case State::InsertInTable:
    case State::OnScreen:
        return deal(entered);
    case State::Playing:
        return beginGame();
    case State::Hint1:
    case State::Hint2:
        // It was given for the game of its day.
        return engine().telling.isAgain ? void() : startHint(entered);
    case State::End:
        // When the game is over already, the state is just recorded, so that the time is not saved
        // again and the groups do not run twice.
        return isOver() ? recordState(State::End) : endGame();
    case State::ShowPortion:
    case State::HidePortion:
        return showPortion(entered == State::ShowPortion);
    case State::TurningOver:
        if (!isOver())
            return;
        // A fresh turn, or it would go on from where the last one stood.
        m_turn = {};
        [[fallthrough]];
    default:
        recordState(code);
    }
}

void GPatchwork::cutAnew() {
    m_picture.follow();
    // Before the new portions are assigned, since that overwrites the list through which the old
    // ones are destroyed.
    freeResources();
    const Portions made = cut(*this);
    m_portions.assign(made.begin(), made.end());
    prepare();
}

// Brings a cut game back to the whole picture without cutting it again. Init is recorded last,
// when portions, tray and displays are ready.
void GPatchwork::prepare() {
    m_handling.forget();
    m_laterHints.clear();
    stopHint();
    m_area.measure();
    for (Portion* portion : portions())
        portion->putBack();
    sortChildren();
    if (usesTable())
        GTableList::start();
    // After GTableList::start(), so that the tray gets the table that m_table holds by then. A
    // game without a table gives it null.
    m_tray.use(usesTable() ? m_table.get() : nullptr);
    if (GTable* table = m_tray.table())
        table->start();
    resetDisplays();
    recordState(State::Init);
}

void GPatchwork::mix(bool flying) {
    if (m_picture.hasChanged())
        GScreenLoader::addImagesOf(*this);
    // Mixing begins from Init on either branch, since cutAnew() ends there too. A changed picture
    // that cannot be cut leaves the old portions in the game.
    if (m_picture.hasChanged() && canCut(*this))
        cutAnew();
    else if (!is(State::Init))
        state(State::Init);
    // When the portions go neither to a table nor to the screen, no state follows and the game
    // stays in Init.
    if (usesTable()) {
        if (flying)
            m_area.scatter(portions());
        // deal() goes through this list, so the shuffle decides in which order the portions are
        // put into the tray.
        engine().random.shuffle(m_portions);
        state(flying ? State::FlyToTable : State::InsertInTable);
    } else if (m_settings.place == PatchworkSettings::Place::Screen) {
        m_area.mix(portions(), m_settings);
        state(flying ? State::FlyToScreen : State::OnScreen);
    }
}

void GPatchwork::launch(State flight, Portion::State from, Portion::State to) {
    for (Portion* portion : portionsIn(from))
        portion->state(to);
    recordState(flight);
}

void GPatchwork::deal(State where) {
    // The outcome of a flight without the flight: into the tray, or onto the target and free to be
    // taken.
    for (Portion* portion : portionsIn(Portion::State::Waiting)) {
        if (where == State::InsertInTable) {
            m_tray.putIn(*portion);
            continue;
        }
        portion->setPosition(portion->target.position);
        portion->angle = portion->target.angle;
        portion->state(Portion::State::Free);
    }
    state(State::Playing);
}

void GPatchwork::checkPortions() {
    Portions loose = portions();
    std::erase_if(loose, [](const Portion* portion) { return portion->fixed; });
    // all_of() is true for an empty list, so a game without loose portions would otherwise end at
    // once.
    if (loose.empty())
        return;
    // The side that draw() shows when the game is over.
    m_face = loose.back()->side;
    const auto allAre = [&](Portion::State wanted) {
        return std::ranges::all_of(loose, [wanted](const Portion* portion) { return portion->is(wanted); });
    };
    // The player may have taken one that has landed before the others.
    const auto isOnItsWay = [](const Portion* portion) {
        return portion->is(Portion::State::Waiting) || portion->is(Portion::State::FlyingToTable) ||
               portion->is(Portion::State::FlyingToScreen);
    };
    if (isFlying() && std::ranges::none_of(loose, isOnItsWay)) {
        state(State::Playing);
    } else if (allAre(Portion::State::Placed) && !isOver()) {
        state(State::End);
    } else if (allAre(Portion::State::Free) &&
               std::ranges::none_of(loose, [](const Portion* portion) { return portion->joined.empty(); })) {
        // They are joined, but perhaps not where the picture belongs. The flight takes them home,
        // and End follows once all of them are Placed.
        for (Portion* portion : loose)
            portion->target = portion->home();
        state(State::FlyHome);
    }
}

void GPatchwork::beginGame() {
    // First, so that the groups can ask for a hint or begin anew.
    recordState(State::Playing);
    setStateObjects("chgBeg,nstBeg");
    m_hasUsedClock = true;
    if (auto* clock = getParamObject<GTimer>("timer")) {
        clock->state("start", this);
        clock->restWith(*this);
    }
    resetCounter();
}

void GPatchwork::resetCounter() const {
    if (auto* counter = getParamObject<GCounter>("count"))
        counter->beginAnew();
}

/// What the last game has left on them would stand beside the whole picture.
void GPatchwork::resetDisplays() {
    resetCounter();
    // Just a clock that a game has started begins anew. The exchange makes a second reset in a row
    // leave it waiting.
    const bool wasUsed = std::exchange(m_hasUsedClock, false);
    if (auto* clock = getParamObject<GTimer>("timer"))
        wasUsed ? clock->beginAnew() : clock->awaitPlay();
}

void GPatchwork::endGame() {
    // At once, so that whatever the steps below set off finds the state End already.
    recordState(State::End);
    saveSoon(engine());
    if (auto* clock = getParamObject<GTimer>("timer")) {
        // Stopped before it is read, so that the time saved is the final one.
        clock->state("stop", this);
        saveTime(clock->timeUsed());
    }
    setStateObjects("chgOk,nstOk");
    // The parameter "scrOk" names the next screen only when checkVisited() has not dealt with
    // "wscrOk". A negative number counts as none.
    if (!checkVisited(engine(), params(), "wscrOk") && getParamInt("scrOk", kNoId) >= 0)
        engine().navigation.nextScreenId = getParamInt("scrOk");
}

void GPatchwork::saveTime(std::int64_t milliseconds) const {
    GOptions* options = engine().options();
    const std::string game = getParamStr("game");
    const std::string level = getParamStr("level");
    if (!options || level.empty())
        return;
    const std::string key = game.empty() ? level : game + "." + level + ".time";
    // With "prof" set, the time goes under the path that playerPath() makes of the key.
    options->setInt(getParamInt("prof") != 0 ? options->playerPath(key) : key, static_cast<int>(milliseconds));
}

void GPatchwork::showPortion(bool shown) const {
    for (Portion* portion : portions()) {
        // The search goes on after a match, so portions whose sources have the same id change
        // together.
        if (portion->source && portion->source->id() == getParamInt("portionID", kNoId))
            portion->visible = shown;
    }
}

void GPatchwork::stopHint() {
    // m_hint is empty before stop() runs, so a call that leads back here finds no hint, while the
    // local pointer keeps this one alive.
    if (const std::shared_ptr<GHint> hint = std::exchange(m_hint, nullptr))
        hint->stop();
}

void GPatchwork::startHint(State kind) {
    // While a hint runs, one that already waits makes the new one wait too, or it would jump the
    // queue. timer() takes them up in order.
    if (isFlying() || (m_hint && (!m_hint->isReplaceable() || !m_laterHints.empty())))
        return m_laterHints.push_back(kind);
    stopHint();
    m_handling.drop();
    // Outside Playing neither branch is taken, and the order lapses.
    if (is(State::Playing) && kind == State::Hint1)
        m_hint = std::make_shared<GHint1>(*this);
    else if (is(State::Playing))
        m_hint = std::make_shared<GHint2>(*this);
}

// Takes the portion out of the order and closes the gap. With depths 1 to 4, raising the one at 2
// to the top moves 3 and 4 down to 2 and 3 and puts it at 4. Toward the bottom the lower ones move
// up instead.
void GPatchwork::raise(Portion& portion, Depth depth) {
    const float direction = depth == Depth::Top ? 1 : -1;
    const float from = portion.z;
    float end = from;
    for (Portion* other : portions()) {
        if ((other->z - from) * direction <= 0)
            continue;
        end = depth == Depth::Top ? std::max(end, other->z) : std::min(end, other->z);
        other->z -= direction;
    }
    // The group shares one depth. This also overwrites the shift that its members may have got in
    // the loop above.
    for (Portion* member : portion.group())
        member->z = end;
    sortChildren();
}

// For the event "Ok" the keys are "chgOk" and "nstOk", in this order. The sender is passed on with
// the second alone.
void GPatchwork::fire(const std::string& event, GObject* sender) {
    setParamObjects("chg" + event);
    setStateObjects("nst" + event, sender);
}

void GPatchwork::playSound(std::string_view key) const {
    // A sound that still plays is not started a second time over itself.
    if (const int sound = getParamInt(key, kNoId); engine().sound && !engine().sound->isSoundFilePlaying(sound))
        engine().playSound(sound);
}

void GPatchwork::startEffect(std::string_view key, GVec2f offset) {
    if (auto* effect = getParamObject<GFlyer>(key)) {
        // The offset is in the patchwork's own coordinates and has to be turned into the parent's.
        // The effect gets its place before it begins.
        effect->setPosition(localToParent(offset));
        effect->state("beg", this);
    }
}

void GPatchwork::countMove() {
    if (auto* counter = getParamObject<GCounter>("count"))
        counter->state("inc", this);
}

void GPatchwork::startDrag() {
    // Each call sets the time back to 0, but the group runs just for the first one. An empty
    // m_dragTime means that no drag is on.
    if (!std::exchange(m_dragTime, 0.0F))
        setStateObjects("nstDragStart");
}

void GPatchwork::endDrag() {
    if (std::exchange(m_dragTime, std::nullopt))
        setStateObjects("nstDragStop");
}

bool GPatchwork::mouseDn(const PointerEvent& event) {
    if (!GObject::mouseDn(event))
        return false;
    // A press on the whole picture is the player's way to have it mixed.
    if (is(State::Init))
        state(State::MixAndFly);
    return keepsInput();
}

bool GPatchwork::followPress(InputHandler handler, const PointerEvent& event) {
    // Portions and other children come first. What none of them takes still counts when it hits
    // the patchwork itself.
    return pointerRoute().offerToChildren(handler, toLocal(event)) ||
           (takesInput() && hitTest(globalToLocal(event.pos)) && keepsInput());
}

bool GPatchwork::doubleTouch(const PointerEvent& event) {
    if (!takesInput())
        return false;
    const bool isHit = hitTest(globalToLocal(event.pos));
    // The portions may lie beside the picture.
    if (!is(State::End) || !m_back.hasImage())
        return GObject::doubleTouch(event) || isHit;
    if (isHit)
        state(State::TurningOver);
    return isHit;
}

void GPatchwork::timer(float dt) {
    // Counts from the last startDrag(): after three frames of 40 ms the time is 120, and the drag
    // ends.
    if (m_dragTime && (*m_dragTime += dt) > kDragStopDelay)
        endDrag();
    if (is(State::TurningOver)) {
        // The scale shrinks or grows inside m_turn, and the picture is swapped when it reports the
        // change of side. At the end End is only recorded, since endGame() has had its run before.
        const TurnOver::Event event = m_turn.advance(m_faceScale, 1, m_settings, dt);
        if (event == TurnOver::Event::SideChanged)
            m_face = opposite(m_face);
        else if (event == TurnOver::Event::Ended)
            recordState(State::End);
    }
    GObject::timer(dt);
    // The local pointer keeps the hint alive if its own timer() leads to stopHint().
    if (const std::shared_ptr<GHint> hint = m_hint)
        hint->timer(dt);
    if (m_hint && !m_hint->isActive())
        m_hint = nullptr;
    // Not during a flight, since startHint() would only put the order back into the queue. At most
    // one is taken up in a frame.
    if (!m_hint && !m_laterHints.empty() && !isFlying()) {
        const State next = m_laterHints.front();
        m_laterHints.pop_front();
        startHint(next);
    }
}

void GPatchwork::draw(IGRender& render) {
    if (!visible)
        return;
    const DrawScope scope(render, *this);
    // Cut by a template, the picture is drawn whole in Init and at the end. With another cut Init
    // draws nothing, and the end shows the portions just when "stOnGameOver" asks for them.
    const bool isOnePicture = m_settings.cut == PatchworkSettings::Cut::ByTemplate;
    if (is(State::Init)) {
        if (isOnePicture)
            clip.draw(render);
    } else if (is(State::TurningOver) || (is(State::End) && isOnePicture)) {
        render.scale(m_faceScale.x, m_faceScale.y);
        (m_face == Side::Front ? clip : m_back).draw(render);
    } else if (!is(State::End) || getParamBool("stOnGameOver")) {
        GObject::draw(render);
    }
    // Last, so that the hint lies above the portions.
    if (m_hint && is(State::Playing))
        m_hint->draw(render);
}

} // namespace tessarine::viewer::patchwork
