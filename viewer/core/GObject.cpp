/*
 * Gives scene objects their common life: a tree of parents and children whose fields are filled
 * from parameters. `init` reads the parameters and attaches the listed children, after which time,
 * drawing, pointer events and broadcasts travel down the tree. Scripts act through states, by name
 * or code, and through parameters, which are stored and also written to the live fields. Parent
 * links and child lists must change together, which is what `addChild`, `detach` and `destroy` see
 * to.
 */
#include "viewer/core/GObject.h"

#include "viewer/base/Log.h"
#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/core/options/SaveSoon.h"
#include "viewer/core/scene/Cloning.h"
#include "viewer/core/scene/GGroup.h"
#include "viewer/core/scene/GScreen.h"
#include "viewer/core/scene/GScreenLoader.h"
#include "viewer/core/scene/OnceTold.h"
#include "viewer/core/scene/OwnSettings.h"
#include "viewer/core/scene/Targets.h"
#include "viewer/media/render/IGRender.h"

#include <algorithm>
#include <unordered_set>

namespace tessarine::viewer {
namespace {

/// `setParam` has shown it already.
const GivenParams::Keys kLiveFields = {"x", "y", "z", "al", "ang", "sx", "sy", "vis", "passClk"};
/// Labels, fonts and colours.
constexpr std::string_view kLettering[] = {
    "txt",     "txtID",          "sense",         "fn", "fs", "fc", "fc1", "fc2", "fc_n", "bc_n", "str_c1", "str_c2",
    "fillCol", "effBorder.bCol", "effBorder.tCol"};

bool isLiveField(std::string_view key) {
    return std::ranges::find(kLiveFields, key) != kLiveFields.end();
}

/// Whether a box lies wholly beyond one side of a rectangle of another object.
bool isBeyondSide(const GObject& from, GRectf box, const GObject& to, GRectf area) {
    // The corners go through the screen into the other object's coordinates, so the turns and
    // scales of both are taken into account.
    std::array<GVec2f, 4> corners = box.corners();
    for (GVec2f& corner : corners)
        corner = to.screenToLocal(from.localToScreen(corner));
    const auto are = [&](auto isBeyond) { return std::ranges::all_of(corners, isBeyond); };
    // The four corners must lie beyond the same side. Touching counts as beyond: a box from x 10
    // to 15 is clear of an area that ends at 10.
    return are([&](GVec2f p) { return p.x <= area.x; }) || are([&](GVec2f p) { return p.x >= area.right(); }) ||
           are([&](GVec2f p) { return p.y <= area.y; }) || are([&](GVec2f p) { return p.y >= area.bottom(); });
}

} // namespace

// The children are copied to the end of a stack shared with other walks, so the walk does not
// depend on `m_children` staying as it is. An index and a count mark this walk's part, and they
// stay right when a nested walk makes the stack grow.
GObject::ChildWalk::ChildWalk(const GObject& parent)
    : stack(parent.m_engine.objects.walkStack()), first(stack.size()), count(parent.m_children.size()) {
    stack.insert(stack.end(), parent.m_children.begin(), parent.m_children.end());
}

// `m_params` is never left null: without parameters the object gets an empty "obj" element, and
// `m_hasParams` remembers the difference. It must be declared before `m_params`, whose initialiser
// moves `params` away.
GObject::GObject(Engine& engine, GDataPtr params)
    : clip(engine.images), m_engine(engine), m_hasParams(params != nullptr),
      m_params(params ? std::move(params) : std::make_shared<GData>("obj")), m_savedCopy(*this), m_beginning(*this),
      m_route(*this), m_life(std::make_shared<bool>()) {
    m_isUnseenArea = designedAlpha() <= kFaintestAlpha && !getParamBool("iswindow");
    m_id = getParamInt("id", kNoId);
    m_name = getParamStr("nm");
}

GObject::~GObject() = default;

// Reads the parameters and then resets the object or lets it go on. A frozen object to which
// nothing was given is left as it is, and the result is false. Children are attached and
// initialised here the first time only.
bool GObject::init() {
    const bool frozen = m_beginning.startInit();
    const bool first = initCount() == 1;
    m_given.startReading();
    if (frozen && m_given.empty())
        return false;
    // Decided once, before `m_isShownAgain` is cleared and the fields are read, so that
    // `readCommonParams` and the choice between `reset` and `goOn` agree.
    const bool resets = begins() || needsReset();
    m_isShownAgain = false;
    if (m_hasParams) {
        m_savedCopy.restore();
        readCommonParams(resets);
    }
    if (first)
        attachListedChildren();
    // Before the children are initialised, which may ask for anything.
    readParams();
    if (first) {
        forEachChild([](GObject& child) { child.ensureInit(); });
        // The children read their "z" in their own `init`, so sorting has to wait for it.
        sortChildren();
    }
    resets ? reset() : goOn();
    // Its screen may not show that picture otherwise.
    if (m_given.hasOtherThan(kLiveFields) && getRoot().id() == m_engine.navigation.currentScreenId)
        GScreenLoader::addImagesOf(*this);
    return true;
}

// Unlike `init`, this resets in any case and touches neither the children nor the saved copy. A
// frozen object keeps its common fields but still goes through `readParams` and `reset`.
void GObject::renew() {
    if (m_hasParams && !isFrozen())
        readCommonParams(true);
    readParams();
    reset();
}

void GObject::readCommonParams(bool resets) {
    m_traced = getParamBool("trace");
    // Else it stays where the game has put it, and as it looks there.
    if (resets || isGiven("res"))
        clip.setRes(getParamInt("res", kNoId));
    // A "memo" object keeps its place even when a script has it begin anew.
    if (resets && (begins() || !isFrozen())) {
        // The fields hold the designed place plus the pin offset, and `getParam` takes the offset
        // out again: "x" 100 with an offset of 20 is stored as 120 and read back as 100.
        setPosition(GVec2f{getParamFloat("x"), getParamFloat("y")} + m_pinOffset);
        z = getParamFloat("z");
        angle = getParamFloat("ang");
        visible = getParamBool("vis", true);
    }
    if (resets) {
        setAlpha(designedAlpha());
        // Each of two linked stages has its own.
        Transform::setScaleX(getParamFloat("sx", 1));
        Transform::setScaleY(getParamFloat("sy", 1));
        passClk = static_cast<PassClick>(getParamInt("passClk"));
    }
    px = getParamFloat("px");
    py = getParamFloat("py");
    w = getParamFloat("w");
    h = getParamFloat("h");
    blend = static_cast<AlphaMode>(getParamInt("bl"));
    alHor = static_cast<Pin>(getParamInt("alHor"));
    alVer = static_cast<Pin>(getParamInt("alVer"));
    if (auto* group = dynamic_cast<GGroup*>(m_engine.objects.at(getParamInt("gr", kNoId))))
        group->add(*this);
}

void GObject::attachListedChildren() {
    // A copy built on a template's element carries its ids and must leave the template's children alone.
    if (m_engine.objects.at(m_id) != this || !m_params->findChild("obj"))
        return;
    for (const GDataPtr& element : m_params->findGroup("obj")) {
        GObject* child = m_engine.objects.at(element->getInt("id", kNoId));
        // An element may name this object or one of its ancestors, and attaching that would close
        // the tree into a loop.
        if (!child || isWithin(*child))
            continue;
        child->m_beginning.keepForPlayer();
        // A "memo" object stays where the game has put it.
        if (child->m_parent != this && !(child->m_parent && child->isFrozen()))
            addChild(*child);
    }
    orderAsListed();
}

// Puts the listed children first, in the order of the list, and the others behind them in their
// present order: children C, N, A with the list A, C become A, C, N. An id listed twice counts
// where it first stands. Since sorting by z is stable, this order decides between children of
// equal z.
void GObject::orderAsListed() {
    std::vector<GObject*> ordered;
    std::unordered_set<const GObject*> listed;
    for (const GDataPtr& element : m_params->findGroup("obj")) {
        GObject* child = m_engine.objects.at(element->getInt("id", kNoId));
        if (child && child->m_parent == this && listed.insert(child).second)
            ordered.push_back(child);
    }
    std::ranges::copy_if(m_children, std::back_inserter(ordered),
                         [&](GObject* child) { return !listed.contains(child); });
    m_children = std::move(ordered);
}

void GObject::start() {
    forEachChild([](GObject& child) { child.m_beginning.start(); });
}

// Hidden children are asked too, so their images are known before they are shown.
void GObject::getResources(ResourceLists& lists) {
    addImageParams(lists, {"res", "curs"});
    forEachChild([&](GObject& child) { child.getResources(lists); });
}

void GObject::addImageParams(ResourceLists& lists, std::initializer_list<std::string_view> keys) const {
    for (const std::string_view key : keys)
        lists.addImage(*m_params, key);
}

// Time stands still for a hidden object and the whole tree below it: `stateTime` and the clip go
// on from where they were when it is shown again.
void GObject::timer(float dt) {
    if (!visible)
        return;
    stateTime += dt;
    clip.timer(dt);
    forEachChild([dt](GObject& child) { child.timer(dt); });
}

// Draws the children without a picture or transform of its own. `Engine::create` compares the type
// of a class's `draw` with this one and sets `carriesChildren` where they differ.
void GObject::draw(IGRender& render) {
    if (!visible)
        return;
    if (m_engine.showFrames && clip.hasImage()) {
        constexpr std::array kOutlines{kBlack, IGColor::fromRgb(0x0000FF), IGColor::fromRgb(0x00FF00)};
        // The kind of the last hit test picks the colour by its number, so a new HitKind needs a
        // colour here.
        render.setHighlight(kOutlines[static_cast<std::size_t>(hitKind)]);
        clip.drawOutline(render);
    }
    forEachChild([&](GObject& child) {
        if (!child.isScrolledAway)
            child.draw(render);
    });
    if (m_engine.showFrames)
        drawDebugMarks(render);
}

void GObject::destroy() {
    if (isDestroyed())
        return;
    m_life.reset();
    onDestroy();
    detach();
    // The list is emptied and the parent link cut before a child is destroyed. Its `detach` then
    // finds no parent and does not erase from a list that is being walked.
    for (GObject* child : std::exchange(m_children, {})) {
        child->m_parent = nullptr;
        child->destroy();
    }
    m_engine.objects.retire(*this);
}

// Gives the code of the state entered, or -1 when the guard refuses, the object is destroyed or
// the name is unknown.
int GObject::state(std::string_view name, GObject* sender) {
    m_beginning.takeOver();
    // A sender from the former player's time counts only if it is what the present press has
    // touched.
    if (sender && sender != this && (m_engine.press.touched() == sender || !sender->m_beginning.isOfFormerPlayer()))
        m_beginning.becomeHis();
    // The level lasts to the end of the method, so changes set off by `ensureInit` or by the new
    // state happen inside it.
    const StateChangeGuard::Level level(m_engine.stateChanges, *this);
    if (!level || isDestroyed())
        return -1;
    if (m_beginning.isStillToBegin())
        ensureInit();
    return enterNamedState(name, sender);
}

void GObject::state(int code) {
    // A change by name passes through here too and counts once.
    const StateChangeGuard::Level level(m_engine.stateChanges, *this, code);
    if (level && !isDestroyed())
        enterState(code);
}

// A state that the class itself calls "init" goes before the built-in one. The built-in one gives
// 0 for a class without named states and -1 for one that has some, as no code of theirs was
// entered.
int GObject::enterNamedState(std::string_view name, GObject* sender) {
    const StateNames names = stateNames();
    if (const auto found = std::ranges::find(names, name, &StateName::name); found != names.end()) {
        // Set before the change, so that `enterState` can already ask who sent it.
        m_sender = sender;
        state(found->code);
        return found->code;
    }
    if (name == "init") {
        initAnew();
        return names.empty() ? 0 : -1;
    }
    if (!names.empty())
        log("%s::state: no state: %s\n", getClassName(), nameOrNull(name).c_str());
    return -1;
}

// `m_state` serves as an index here, so a class must list its names in the order of their codes,
// from 0 without gaps. Outside that range the name is empty.
std::string_view GObject::getStateName() const {
    const StateNames names = stateNames();
    return m_state >= 0 && m_state < std::ssize(names) ? names[static_cast<std::size_t>(m_state)].name : "";
}

// The view given back is the one in the class's table, so it does not depend on how long the
// argument's text lives.
std::optional<std::string_view> GObject::findStateName(std::string_view name) const {
    const StateNames names = stateNames();
    const auto found = std::ranges::find(names, name, &StateName::name);
    return found != names.end() ? std::optional(found->name) : std::nullopt;
}

// An empty name must not match, or it would be equal to the missing name of an object without a
// state.
bool GObject::isState(std::string_view name) const {
    return !name.empty() && name == getStateName();
}

int GObject::getParamInt(std::string_view key, int fallback) const {
    return m_params->getInt(key, fallback);
}

float GObject::getParamFloat(std::string_view key, float fallback) const {
    return m_params->getFloat(key, fallback);
}

bool GObject::getParamBool(std::string_view key, bool fallback) const {
    return m_params->getBool(key, fallback);
}

std::uint32_t GObject::getParamHex(std::string_view key, std::uint32_t fallback) const {
    return m_params->getHex(key, fallback);
}

IGColor GObject::getParamColor(std::string_view key, std::uint32_t fallbackArgb) const {
    return IGColor::fromArgb(getParamHex(key, fallbackArgb));
}

std::string GObject::getParamStr(std::string_view key, std::string_view fallback) const {
    return m_params->getStr(key, fallback);
}

GObject* GObject::findObject(int id, bool (*accepts)(GObject&)) const {
    return m_engine.getObject(id, accepts);
}

// For these keys the present value counts, not the stored text, since movement and fading change
// the fields alone. `vis` comes out as 1 or 0. Other paths are read from the parameters.
std::string GObject::getParam(std::string_view path) const {
    const std::pair<std::string_view, float> fields[] = {{"x", x - m_pinOffset.x},
                                                         {"y", y - m_pinOffset.y},
                                                         {"z", z},
                                                         {"al", m_alpha},
                                                         {"ang", angle},
                                                         {"sx", sx()},
                                                         {"sy", sy()},
                                                         {"vis", visible}};
    for (const auto& [key, value] : fields) {
        if (key == path)
            return formatNumber(value);
    }
    return m_params->getValue(path);
}

// Stores the text and writes the live field at once. Keys that `setField` does not know change
// only the parameters, and have their effect when those are next read.
void GObject::setParam(std::string_view path, std::string_view value) {
    noteOwnSetting(path);
    const float number = toFloat(value);
    const std::string key(path);
    m_params->setValue(key, value);
    setField(key, number);
}

void GObject::noteOwnSetting(std::string_view path) {
    m_engine.services.registerService<OwnSettings>(m_engine).note(*this, std::string(path));
}

void GObject::giveParam(std::string_view path, std::string_view value) {
    m_beginning.takeOver();
    const std::string former = m_params->getValue(path);
    setParam(path, value);
    // Compares what the parameters give back before and after, so setting the same value again
    // asks for no save.
    const bool isNew = m_params->getValue(path) != former;
    if (isNew && m_savedCopy.hasObject())
        saveSoon(m_engine);
    // For a frozen object on a screen other than the current one, the former value is noted along
    // with the new one.
    const bool isElsewhere = isFrozen() && getRoot().id() != m_engine.navigation.currentScreenId;
    noteGiven(path, isElsewhere ? std::optional(former) : std::nullopt);
}

// Gives a parameter and reads the object anew. If that was "vis" and the object was hidden, faded
// out or closing, it counts as shown again: `vis` 1 on a hidden object leads to `onShownAgain`,
// but on one in plain sight it does not.
void GObject::giveAndInit(std::string_view path, std::string_view value) {
    // What closes is on its way out.
    const bool isClosing = isState("close") && m_alpha < designedAlpha();
    // Must be asked before `giveParam`, which may change `visible` and the alpha.
    const bool wasSeen = visible && !hasFadedOut() && !isClosing;
    giveParam(path, value);
    const bool isShown = !wasSeen && path == "vis";
    // Set before `init`, which takes its decision about a reset and then clears it.
    m_isShownAgain = isShown && !isFrozen();
    init();
    if (isShown && visible && isInPlay(*this))
        onShownAgain();
}

// After a change of lettering, "init" merely reads the parameters again, so that the object keeps
// its state. It is a real change of state if the object has faded out or has a state of that name.
void GObject::switchAfter(std::string_view path, std::string_view state, GObject& sender) {
    // Sparks fly anew, whatever is set. Some of these names are forces there.
    const bool isLettering =
        getType() != TypeCode::Flyer && std::ranges::find(kLettering, path) != std::end(kLettering);
    // What has gone is seen again.
    if (state == "init" && isLettering && !hasFadedOut() && !findStateName(state))
        init();
    else
        this->state(state, &sender);
}

void GObject::noteGiven(std::string_view path, const std::optional<std::string>& former) {
    // A "memo" object has nothing more to read then.
    if (!isLiveField(path) || !isFrozen())
        m_given.add(path, m_params->getValue(path), former);
}

void GObject::readField(std::string_view key) {
    // The same defaults as in `readCommonParams`. With 0, an object whose element has no "al" or
    // "sx" would vanish.
    const bool isOneByDefault = key == "vis" || key == "al" || key == "sx" || key == "sy";
    setField(key, getParamFloat(key, isOneByDefault ? 1 : 0));
}

// Writes one live field; other keys are ignored. `vis` is cut to a whole number and must be 1, so
// 1.9 shows the object and 2 hides it. `z` is stored in any case, but the parent sorts its
// children only when it has changed.
void GObject::setField(std::string_view key, float value) {
    if (key == "x")
        x = value + m_pinOffset.x;
    else if (key == "y")
        y = value + m_pinOffset.y;
    else if (key == "ang")
        angle = value;
    else if (key == "al")
        setAlpha(value);
    else if (key == "sx")
        setScaleX(value);
    else if (key == "sy")
        setScaleY(value);
    else if (key == "vis")
        visible = truncateToInt(value) == 1;
    else if (key == "passClk")
        passClk = static_cast<PassClick>(truncateToInt(value));
    else if (key == "z" && std::exchange(z, value) != value && m_parent)
        m_parent->sortChildren();
}

void GObject::setParamObjects(std::string_view group) {
    OnceTold::of(*this).handOn(*this, group, false);
}

// With a sender the result is that of `switchTargets`. Without one it tells whether the parameters
// hold at least one of the groups, which are separated by commas.
bool GObject::setStateObjects(std::string_view groups, GObject* sender) {
    if (sender)
        return switchTargets(*this, groups, sender);
    // It may lie in something that was told, such as a message, and close that.
    OnceTold::of(*this).handOn(*this, groups, false);
    return std::ranges::any_of(strTok(groups, ","), [&](std::string_view group) { return m_params->findChild(group); });
}

// An object lies within itself, so `addChild` also refuses to make it its own child.
bool GObject::isWithin(const GObject& ancestor) const {
    return this == &ancestor || (m_parent && m_parent->isWithin(ancestor));
}

// Refuses what would make a loop and what is destroyed, and leaves the tree unchanged then. The
// new child goes last whatever its z, so a caller that needs the order must sort.
bool GObject::addChild(GObject& child) {
    if (isWithin(child)) {
        log("GObject::insert Error: attept to insert parent object(%d) into its child(%d)", child.m_id, m_id);
        return false;
    }
    if (isDestroyed() || child.isDestroyed())
        return false;
    // Leaving the former parent first keeps the child in one list at a time.
    child.detach();
    child.m_parent = this;
    // This belonged to the former parent's scrolling. Left set, it would keep the child from being
    // drawn here.
    child.isScrolledAway = false;
    m_children.push_back(&child);
    return true;
}

// Moves a child to this parent so that it keeps its place and size on the screen. Place and scale
// are measured first, because `addChild` changes what they are relative to. A child that had no
// parent keeps its own coordinates.
void GObject::insert(GObject& child) {
    const bool wasPlaced = child.m_parent != nullptr;
    const GVec2f place = child.localToScreen();
    const GVec2f scale{child.getAbsScaleX(), child.getAbsScaleY()};
    if (!addChild(child) || !wasPlaced)
        return;
    child.setPosition(child.screenToParent(place));
    const GObject* carrier = child.carrier();
    // The scale is divided by that of the nearest ancestor that carries children: an absolute
    // scale of 2 under a carrier of 4 becomes 0.5.
    child.setScale(carrier ? scale.x / carrier->getAbsScaleX() : scale.x,
                   carrier ? scale.y / carrier->getAbsScaleY() : scale.y);
}

// Goes by the list in the parameters, not by the present children, so it stays true for a child
// that was moved elsewhere.
bool GObject::isHomeOf(const GObject& object) const {
    return std::ranges::any_of(m_params->findGroup("obj"),
                               [&](const GDataPtr& element) { return element->getInt("id", kNoId) == object.m_id; });
}

// Cuts the links in both directions but does not destroy the object. False when it had no parent.
bool GObject::detach() {
    GObject* former = std::exchange(m_parent, nullptr);
    return former && std::erase(former->m_children, this) > 0;
}

// Stable, so children of equal z keep their order and do not change places in front of each other.
// A list already in order is not touched.
void GObject::sortChildren() {
    if (!std::ranges::is_sorted(m_children, {}, &GObject::z))
        std::ranges::stable_sort(m_children, {}, &GObject::z);
}

void GObject::sortTree() {
    sortChildren();
    for (GObject* child : m_children)
        child->sortTree();
}

GObject& GObject::getRoot() {
    return m_parent ? m_parent->getRoot() : *this;
}

// The nearest stage on the way up, this object included, or the root when there is none.
GObject& GObject::getStage() {
    return m_parent && getType() != TypeCode::Stage ? m_parent->getStage() : *this;
}

// Lists the tree below this object from parent to child, without recursion. Children are pushed in
// reverse because the last one is taken first: A with a child A1, then B, gives A, A1, B.
std::vector<GObject*> GObject::descendants() const {
    std::vector<GObject*> found;
    std::vector<GObject*> pending(m_children.rbegin(), m_children.rend());
    while (!pending.empty()) {
        found.push_back(pending.back());
        pending.pop_back();
        pending.insert(pending.end(), found.back()->m_children.rbegin(), found.back()->m_children.rend());
    }
    return found;
}

GObject* GObject::clone(CloneIds* ids) {
    // Takes the ids when the caller does not ask for them.
    CloneIds unwanted;
    return cloneFromParams(*this, ids ? *ids : unwanted);
}

GObject* GObject::addClone(GObject& original) {
    GObject* copy = cloneTemplate(original);
    if (copy) {
        // The copy gets its parent before it starts, so it can already look up the tree.
        addChild(*copy);
        copy->m_beginning.startNew();
    }
    return copy;
}

void GObject::setPinOffset(GVec2f offset) {
    // In steps that floats add exactly, or a script would not read back the place that it has set.
    constexpr float kStepsPerPixel = 16;
    // Sixteenths are exact in binary: 10.03 becomes 160.48, is rounded to 160 and gives 10.
    const auto stepped = [](float value) { return std::round(value * kStepsPerPixel) / kStepsPerPixel; };
    offset = {stepped(offset.x), stepped(offset.y)};
    // Only the difference is moved, which keeps what the game has added to the place: from offset
    // 10 to 12.5 the object moves by 2.5.
    const GVec2f way = offset - std::exchange(m_pinOffset, offset);
    move(way.x, way.y);
}

// The alpha that the parameters ask for, whatever fading has made of `m_alpha`.
float GObject::designedAlpha() const {
    return std::clamp(getParamFloat("al", 1), 0.0F, 1.0F);
}

GVec2f GObject::designedScale() const {
    return {usableScale(getParamFloat("sx", 1)), usableScale(getParamFloat("sy", 1))};
}

void GObject::setAlpha(float value) {
    // Written so that a value that is not a number fails the comparison and becomes 0.
    m_alpha = value > 0 ? std::min(value, 1.0F) : 0;
}

// Objects without a `draw` of their own do not apply their transform to their children, so they
// are passed over. Null when no ancestor does.
const GObject* GObject::carrier() const {
    const GObject* above = m_parent;
    while (above && !above->carriesChildren)
        above = above->m_parent;
    return above;
}

bool GObject::isVisible() const {
    return visible && !isScrolledAway && (!m_parent || m_parent->isVisible());
}

// Stricter than `isVisible`: an object that has faded out or shrunk away, or lies in one that has,
// is not in sight either.
bool GObject::isInSight() const {
    return visible && !isScrolledAway && !hasFadedOut() && !hasShrunkAway() && (!m_parent || m_parent->isInSight());
}

// The order matters: the place is in the parent's coordinates, and turn and scale then act around
// it. Alpha multiplies down the tree, so 0.5 inside 0.5 draws at 0.25. The renderer's state is not
// restored here, which is why DrawScope saves it first.
void GObject::applyTransform(IGRender& render) const {
    render.translate(x, y, 0);
    render.rotate(angle);
    render.scale(sx(), sy(), 1);
    render.setAlpha(render.alpha() * m_alpha);
}

// Tests an area in this object's coordinates against the other's box, which lies around its
// origin: a width of 40 reaches from -20 to 20. Objects under different roots do not meet, nor
// does one that is hidden or too faint.
bool GObject::intersects(GObject& other, GRectf area) {
    if (!other.visible || other.m_alpha <= kFaintestAlpha || &other.getRoot() != &getRoot())
        return false;
    const GRectf otherBox{-other.w / 2, -other.h / 2, other.w, other.h};
    // Both directions are needed. Of two boxes turned against each other, one may have no side
    // that parts them while the other has.
    return !isBeyondSide(other, otherBox, *this, area) && !isBeyondSide(*this, area, other, otherBox);
}

bool GObject::mouseDn(const PointerEvent& event) {
    return m_route.offerToHit(&GObject::mouseDn, event, [](GObject& hit) {
        Press& press = hit.engine().press;
        press.hold(hit);
        // Else a picture on a button would have it hear that the pointer has gone on.
        if (hit.keepsInput())
            press.touch(&hit);
    });
}

bool GObject::mouseUp(const PointerEvent& event) {
    return m_route.offerToHit(&GObject::mouseUp, event, [](GObject&) {});
}

bool GObject::mouseMv(const PointerEvent& event) {
    return m_route.offerToHit(&GObject::mouseMv, event, [](GObject&) {});
}

bool GObject::mouseOver(const PointerEvent& event) {
    return m_route.offerToHit(&GObject::mouseOver, event, [](GObject& hit) {
        // An object that does not keep input still sets its cursor, but does not become the
        // hovered one.
        if (hit.keepsInput())
            hit.engine().setHovered(&hit);
        hit.applyCursor();
    });
}

bool GObject::mouseOverTick(const PointerEvent& event) {
    return m_route.offerToHit(&GObject::mouseOverTick, event, [](GObject& hit) { hit.applyCursor(); });
}

bool GObject::doubleTouch(const PointerEvent& event) {
    return m_route.offerToHit(&GObject::doubleTouch, event, nullptr);
}

bool GObject::tap(const PointerEvent& event) {
    return m_route.offerToHit(&GObject::tap, event, [](GObject&) {});
}

bool GObject::mouseWheelUp(const PointerEvent& event) {
    return m_route.offerWheel(&GObject::mouseWheelUp, event);
}

bool GObject::mouseWheelDn(const PointerEvent& event) {
    return m_route.offerWheel(&GObject::mouseWheelDn, event);
}

// With an image the image decides, otherwise the object's box. The kind of hit is remembered in
// `hitKind`, from which `draw` takes the outline's colour.
bool GObject::hitTest(GVec2f point) {
    if (clip.hasImage())
        return recordHit(clip.hitTest(point), HitKind::Image);
    // The borders of one without a size would still meet in a point.
    const GRectf area = box();
    return recordHit(area.w > 0 && area.h > 0 && area.contains(point), HitKind::Rectangle);
}

bool GObject::recordHit(bool hit, HitKind kind) {
    hitKind = hit ? kind : HitKind::Miss;
    return hit;
}

void GObject::applyCursor() const {
    if (const int image = getParamInt("curs", kNoId); image >= 0)
        m_engine.cursor.index = image;
}

// Handles its own saved copy before the children hear of it. Messages other than `Leave` and
// `Persist` are just passed on.
void GObject::sayToAll(Broadcast message) {
    if (message == Broadcast::Leave)
        m_savedCopy.forget();
    else if (message == Broadcast::Persist)
        m_savedCopy.save();
    forEachChild([message](GObject& child) { child.sayToAll(message); }, Order::LastToFirst);
}

std::string GObject::getDebugInfo() const {
    return formatText("id=%d nm=%s[%s] %s", m_id, getNameOrUnknown(), getClassName(),
                      std::string(getStateName()).c_str());
}

void GObject::log(const char* format, ...) const {
    // Asked first, so that no text is put together when nothing is logged.
    if (!logEnabled())
        return;
    std::va_list arguments;
    va_start(arguments, format);
    const std::string text = formatTextV(format, arguments);
    va_end(arguments);
    logMessage("\nid=%d nm=%s[%s]> %s", m_id, getNameOrUnknown(), getClassName(), text.c_str());
}

} // namespace tessarine::viewer
