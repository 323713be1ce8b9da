#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Text.h"
#include "viewer/core/Beginning.h"
#include "viewer/core/ClassInfo.h"
#include "viewer/core/CutScope.h"
#include "viewer/core/GClip.h"
#include "viewer/core/GivenParams.h"
#include "viewer/core/Handle.h"
#include "viewer/core/PointerRoute.h"
#include "viewer/core/StateName.h"
#include "viewer/core/Transform.h"
#include "viewer/core/scene/SavedCopy.h"

#include <initializer_list>
#include <optional>
#include <type_traits>

namespace tessarine::viewer {

class Engine;
class IGRender;

/// The image ids that a screen needs, as textures and as pixels in main memory.
struct ResourceLists {
    std::vector<int> video;
    std::vector<int> memory;

    /// Adds the texture that an attribute names, if it names one.
    void addImage(const GData& element, std::string_view key) {
        if (const int image = element.getInt(key, kNoId); image >= 0)
            video.push_back(image);
    }
};

enum class Pin { None = 0, Start = 1, Centre = 2, End = 3 };
enum class PassClick { Take = 0, Ignore = 1, PassOn = 2 };
enum class HitKind { Miss, Rectangle, Image };

/// The base of every scene object: a place in the tree, parameters, a transform, an image and a state.
///
/// The engine owns all objects. `destroy` takes one out of play at once and frees it after the frame, so a plain
/// pointer is good for the rest of a call, whatever scripts do meanwhile. Keep a `Handle` or an id for longer.
class GObject : public Transform {
public:
    static constexpr ClassInfo kClass{"GObject", "", TypeCode::Any};

    /// `params` may be null for an object that is made at run time. Make objects with `Engine::create`.
    GObject(Engine& engine, GDataPtr params);
    virtual ~GObject();
    GObject(const GObject&) = delete;
    GObject& operator=(const GObject&) = delete;

    [[nodiscard]] virtual const ClassInfo& classInfo() const { return kClass; }
    [[nodiscard]] const char* getClassName() const { return classInfo().name; }
    [[nodiscard]] TypeCode getType() const { return classInfo().type; }
    /// This object as a `T`, or null when it is none.
    template <typename T>
    [[nodiscard]] T* as() {
        return dynamic_cast<T*>(this);
    }
    [[nodiscard]] Engine& engine() const { return m_engine; }
    [[nodiscard]] int id() const { return m_id; }
    [[nodiscard]] const std::string& name() const { return m_name; }
    [[nodiscard]] const char* getNameOrUnknown() const { return m_name.empty() ? "???" : m_name.c_str(); }

    // Life

    /// Called once when a scene file's object has entered the id table; the place to publish a singleton.
    virtual void onLoaded() {}
    /// Called on every object of a screen before any of them is initialised for a visit.
    virtual void onScreenVisit() {}
    /// Runs at each visit, by a script's "init", and when a script or a button has set a parameter; the first call also
    /// attaches and initialises the children. A class says in `readParams`, `reset`, `goOn` and `needsReset` what that
    /// means for it. False for a "memo" object that has nothing to read.
    bool init();
    /// In `onScreenVisit`, `init` and `start`: whether the object begins anew, with a visit or by a script's "init".
    /// Otherwise what it does goes on: one of its parameters was set, or it is back as a "memo" object.
    [[nodiscard]] bool begins() const { return m_beginning.isAnew(); }
    /// In `init`: whether a script or a button has given the parameter, or one in it, a value since the last time.
    [[nodiscard]] bool isGiven(std::string_view key) const { return m_given.hasAny({key}); }
    [[nodiscard]] bool isAnyGiven(GivenParams::Keys keys) const { return m_given.hasAny(keys); }
    /// The same for what a game's level is made from. A button that leads to a kept game may name its level each time:
    /// that asks for no other.
    [[nodiscard]] bool isAnotherGiven(GivenParams::Keys keys) const { return m_given.hasAnother(keys); }
    /// Initialises an object that never was, or that its screen's present visit has not reached yet.
    GObject& ensureInit() {
        m_beginning.ensureInit();
        return *this;
    }
    /// What a script's "init" does: begins anew, as designed.
    void initAnew() { m_beginning.initAnew(); }
    [[nodiscard]] int initCount() const { return m_beginning.initCount(); }
    /// A "memo" object that has been initialised, and does not begin anew for another player. It only reads its
    /// parameters again when a script or a button has given it a value.
    [[nodiscard]] bool isFrozen() const { return m_beginning.isFrozen(); }
    [[nodiscard]] Beginning& beginning() { return m_beginning; }
    [[nodiscard]] const Beginning& beginning() const { return m_beginning; }
    /// What of it outlasts the game.
    [[nodiscard]] SavedCopy& savedCopy() { return m_savedCopy; }
    [[nodiscard]] const SavedCopy& savedCopy() const { return m_savedCopy; }
    /// The screen is about to be seen.
    virtual void start();
    /// Adds every image that this object and its children may show.
    virtual void getResources(ResourceLists& lists);
    /// While visible: advances the state time, the clip and the children by `dt` milliseconds.
    virtual void timer(float dt);
    /// Draws the children only, without a transform. An override opens a `DrawScope`, draws itself and calls this.
    virtual void draw(IGRender& render);
    /// What `Engine::showFrames` adds on top of the children.
    virtual void drawDebugMarks(IGRender& /*render*/) {}
    /// Takes this object and its children out of play.
    void destroy();
    [[nodiscard]] bool isDestroyed() const { return !m_life; }
    [[nodiscard]] const std::shared_ptr<const void>& lifeToken() const { return m_life; }

    // States

    /// Gives the state's code, or -1. A chain of changes that does not end is stopped and logged.
    int state(std::string_view name, GObject* sender = nullptr);
    void state(int code);
    template <typename Enum>
    requires std::is_enum_v<Enum>
    void state(Enum code) { state(static_cast<int>(code)); }
    [[nodiscard]] virtual StateNames stateNames() const { return {}; }
    /// The state's code, as a number or as the class's own enumeration.
    template <typename Code = int>
    [[nodiscard]] Code getState() const {
        return static_cast<Code>(m_state);
    }
    template <typename Enum>
    requires std::is_enum_v<Enum>
    [[nodiscard]] bool is(Enum code) const { return getState<Enum>() == code; }
    [[nodiscard]] virtual std::string_view getStateName() const;
    /// The object's own lasting copy of a state name.
    [[nodiscard]] virtual std::optional<std::string_view> findStateName(std::string_view name) const;
    [[nodiscard]] virtual bool isState(std::string_view name) const;
    /// Who last asked for a state by name.
    [[nodiscard]] GObject* sender() const { return m_sender; }

    // Parameters

    [[nodiscard]] bool hasParams() const { return m_hasParams; }
    /// An empty element for an object that was made without one.
    [[nodiscard]] GData& params() const { return *m_params; }
    [[nodiscard]] const GDataPtr& sharedParams() const { return m_params; }
    [[nodiscard]] int getParamInt(std::string_view key, int fallback = 0) const;
    [[nodiscard]] float getParamFloat(std::string_view key, float fallback = 0) const;
    [[nodiscard]] bool getParamBool(std::string_view key, bool fallback = false) const;
    [[nodiscard]] std::uint32_t getParamHex(std::string_view key, std::uint32_t fallback = 0) const;
    [[nodiscard]] IGColor getParamColor(std::string_view key, std::uint32_t fallbackArgb) const;
    [[nodiscard]] std::string getParamStr(std::string_view key, std::string_view fallback = {}) const;
    /// The object whose id the parameter holds, when it is a `T`.
    template <typename T = GObject>
    [[nodiscard]] T* getParamObject(std::string_view key) const {
        return getObject<T>(getParamInt(key, kNoId));
    }
    /// The object of an id when it is a `T`; for a group, its first member that is.
    template <typename T = GObject>
    [[nodiscard]] T* getObject(int id) const {
        return dynamic_cast<T*>(findObject(id, [](GObject& object) { return object.as<T>() != nullptr; }));
    }
    /// What scripts read at a dotted path. Position, alpha, angle, scale and "vis" are the live values.
    [[nodiscard]] virtual std::string getParam(std::string_view path) const;
    /// Stores a value at a dotted path and updates the common field of that name.
    virtual void setParam(std::string_view path, std::string_view value);
    /// The same for a value that the designer's scripts give. It is saved where the object is kept when the game
    /// closes.
    void giveParam(std::string_view path, std::string_view value);
    /// The same for a button or the like. What it shows again begins anew.
    void giveAndInit(std::string_view path, std::string_view value);
    /// For a command that has just set `path`, if any. With "init", another label, font or colour is only shown: what
    /// is sold out is not for sale again.
    void switchAfter(std::string_view path, std::string_view state, GObject& sender);
    /// For who has written a parameter's start value himself: the next `init` takes it for given.
    void noteGiven(std::string_view path, const std::optional<std::string>& former = {});
    void setParamInt(std::string_view path, std::int64_t value) { setParam(path, std::to_string(value)); }
    /// Sets the common field of that name, if there is one, and leaves the parameters.
    void setField(std::string_view key, float value);
    /// Sets it to what the parameters say.
    void readField(std::string_view key);

    // Groups of the parameters that act on other objects. `Targets.h` has more of them.

    /// Each element's "obj" gets "par" = "val" and is initialised again.
    void setParamObjects(std::string_view group);
    /// Each element's "obj" enters "st", or gets a parameter as above. Tells whether there is any. All that one event
    /// brings others belongs into one call, with commas between the groups.
    bool setStateObjects(std::string_view groups, GObject* sender = nullptr);

    // Tree

    [[nodiscard]] GObject* parent() const { return m_parent; }
    /// In drawing order. Use `forEachChild` when the walk calls anything that may change the tree.
    [[nodiscard]] const std::vector<GObject*>& children() const { return m_children; }
    enum class Order { FirstToLast, LastToFirst };
    /// Visits the children as they are now, without those that leave meanwhile.
    template <typename Visit>
    void forEachChild(Visit&& visit, Order order = Order::FirstToLast) {
        anyChild(order, [&](GObject& child) {
            visit(child);
            return false;
        });
    }
    /// Like `forEachChild`, but stops at the first child for which `visit` is true.
    template <typename Visit>
    bool anyChild(Order order, Visit&& visit) {
        if (m_children.empty())
            return false;
        const ChildWalk walk(*this);
        for (std::size_t i = 0; i < walk.count; ++i) {
            GObject* child = walk.stack[walk.first + (order == Order::FirstToLast ? i : walk.count - 1 - i)];
            if (child->m_parent == this && visit(*child))
                return true;
        }
        return false;
    }
    /// Makes an object the last child, with its local values as they are. Refuses an ancestor.
    bool addChild(GObject& child);
    /// The same, but an object that has a parent keeps its place and size on the screen.
    virtual void insert(GObject& child);
    /// Whether another object was designed as a child of this one.
    [[nodiscard]] bool isHomeOf(const GObject& object) const;
    /// Lays its own children over each other as they were designed, and all others over them.
    void orderAsListed();
    /// Leaves the parent and lives on. False without one.
    bool detach();
    /// By z, keeping the order of equals.
    void sortChildren();
    void sortTree();
    [[nodiscard]] GObject& getRoot();
    /// The nearest stage, this object included, or else the root.
    [[nodiscard]] GObject& getStage();
    /// Every descendant that is a `T`, depth first.
    template <typename T>
    [[nodiscard]] std::vector<T*> findByType() const {
        std::vector<T*> found;
        for (GObject* each : descendants()) {
            if (T* typed = each->as<T>())
                found.push_back(typed);
        }
        return found;
    }
    [[nodiscard]] std::vector<GObject*> descendants() const;
    /// In its tree, or the object itself.
    [[nodiscard]] bool isWithin(const GObject& ancestor) const;
    /// Pairs of an id in a template and the id of its copy.
    using CloneIds = std::vector<std::pair<int, int>>;
    /// A new object tree from a copy of the parameters, with fresh ids, unattached and not initialised. Null on
    /// failure.
    virtual GObject* clone(CloneIds* ids = nullptr);
    /// Adds a clone of a template as a child, initialised and started.
    GObject* addClone(GObject& original);

    // Place and sight

    /// The nearest ancestor that carries its children, or null.
    [[nodiscard]] const GObject* carrier() const final;
    /// Puts the object that far from where its parameters place it, also when it reads them again during this visit.
    void setPinOffset(GVec2f offset);
    [[nodiscard]] float alpha() const { return m_alpha; }
    void setAlpha(float value);
    /// As the parameters have them, whatever is seen now.
    [[nodiscard]] float designedAlpha() const;
    [[nodiscard]] GVec2f designedScale() const;
    /// This object and all its ancestors.
    [[nodiscard]] bool isVisible() const;
    /// The same, and none of them has faded out or shrunk away.
    [[nodiscard]] bool isInSight() const;
    [[nodiscard]] PointerEvent toLocal(PointerEvent event) const { return {globalToLocal(event.pos), event.pressed}; }
    void applyTransform(IGRender& render) const;
    [[nodiscard]] GRectf box() const { return {-px, -py, w, h}; }
    /// For `CutScope`, by a class that cuts its children off. Outside, they are neither seen nor pressed.
    [[nodiscard]] virtual CutBox cutBox() const { return {}; }
    /// Whether another object's box, centred on its origin, and a rectangle of this object reach into each other.
    [[nodiscard]] virtual bool intersects(GObject& other, GRectf area);
    [[nodiscard]] bool intersects(GObject& other) { return intersects(other, {-w / 2, -h / 2, w, h}); }

    // Input. Points are in the parent's coordinates, and true means that the event was taken.

    using InputHandler = PointerRoute::Handler;
    [[nodiscard]] PointerRoute& pointerRoute() { return m_route; }
    /// The way of every pointer event: nothing for an object that does not `listen`, then the children, and then
    /// `react`, with the point in this object's coordinates. True means that the event was taken.
    template <typename React>
    bool routePointer(InputHandler handler, const PointerEvent& event, bool listens, React&& react) {
        if (!listens)
            return false;
        const PointerEvent local = toLocal(event);
        return m_route.offerToChildren(handler, carriesChildren ? local : event) ||
               (m_route.isPressForeign(local.pos) ? keepsInput() : react(local.pos));
    }
    virtual bool mouseDn(const PointerEvent& event);
    virtual bool mouseUp(const PointerEvent& event);
    /// A move with the button held.
    virtual bool mouseMv(const PointerEvent& event);
    virtual bool mouseOver(const PointerEvent& event);
    /// Finds the cursor for a pointer that has not moved.
    virtual bool mouseOverTick(const PointerEvent& event);
    virtual bool doubleTouch(const PointerEvent& event);
    virtual bool tap(const PointerEvent& event);
    /// The wheel was turned toward the user.
    virtual bool mouseWheelUp(const PointerEvent& event);
    virtual bool mouseWheelDn(const PointerEvent& event);
    /// For `Press::follower`: the move and the release come here first, in screen coordinates.
    virtual bool capturedMove(GVec2f /*screenPoint*/) { return false; }
    virtual bool capturedRelease(GVec2f /*screenPoint*/) { return false; }
    /// The press that this object has taken or holds is over, and its release hasn't come here.
    virtual void onPressLost() {}
    /// The pointer has gone on to another object, held down or not.
    virtual void onHoverLost() {}
    /// The point is in this object's coordinates. Tests the image, or the box when there is none.
    virtual bool hitTest(GVec2f point);
    virtual bool acceptDrop(GObject& /*dropped*/) { return false; }
    /// What has faded out is gone for the pointer as well as for the eye. What was designed with opacity 0 has not: it
    /// is an area to click, over something that the picture below shows. Only a window is closed then.
    [[nodiscard]] virtual bool hasFadedOut() const { return m_alpha <= kFaintestAlpha && !m_isUnseenArea; }
    [[nodiscard]] bool takesInput() const { return visible && passClk != PassClick::Ignore && !hasFadedOut(); }
    /// What a handler returns for an event that it has acted on: false lets the objects below have it too.
    [[nodiscard]] virtual bool keepsInput() const { return passClk != PassClick::PassOn; }
    /// Makes the "curs" parameter the mouse cursor.
    void applyCursor() const;

    // Messages and diagnostics

    virtual int say(GObject* /*from*/, Message /*message*/, int /*value*/) { return 0; }
    virtual void sayToAll(Broadcast message);
    [[nodiscard]] virtual bool isTraced() const { return m_traced; }
    [[nodiscard]] virtual std::string getDebugInfo() const;
    void log(const char* format, ...) const TESSARINE_PRINTF(2, 3);

    float z = 0;
    float px = 0;
    float py = 0;
    float w = 0;
    float h = 0;
    /// Milliseconds since the state was entered.
    float stateTime = 0;
    AlphaMode blend = AlphaMode::Inherit;
    /// The edge of the window to which the object keeps its distance, across and down.
    Pin alHor = Pin::None;
    Pin alVer = Pin::None;
    bool visible = true;
    /// Out of the window of the table that holds it: neither seen nor pressed, though its time goes on. "visible" stays
    /// as the designer, the scripts and the class have made it.
    bool isScrolledAway = false;
    /// It only points at something: what lies below gets its presses, whatever "passClk" says.
    bool isMarker = false;
    /// Whether the children move, turn and grow with this object. `Engine::create` sets it: a class that leaves `draw`
    /// as it is shows them as if they lay beside it, and there they are clicked.
    bool carriesChildren = true;
    PassClick passClk = PassClick::Take;
    HitKind hitKind = HitKind::Miss;
    GClip clip;

protected:
    // What `init` does.

    /// Reads the parameters. This also happens amid a game, so leave what is in play to the next two. The first time
    /// the children are still to be initialised.
    virtual void readParams() {}
    /// Begins anew, as designed: at a visit, by a script's "init", and when `needsReset` says so. `readParams` has run.
    virtual void reset() {}
    /// In any other case: what is in play takes over what `readParams` has read.
    virtual void goOn() {}
    /// A button has shown it again during the visit. What `start` sets going begins anew if it is over, or could not
    /// begin while it was hidden.
    virtual void onShownAgain() {}
    /// Whether a parameter that was set has the object begin anew. Its first state does, and a button that shows it
    /// once a script has hidden it or faded it out; anything else leaves it as the player and the scripts have made it.
    /// A class with something in play names what that is made from: `return isAnyGiven({"cols", "rows"});`
    [[nodiscard]] virtual bool needsReset() const { return m_given.empty() || m_isShownAgain || isGiven("state"); }
    /// Whether a "memo" game is over. The next visit then begins it anew, where it stands.
    [[nodiscard]] virtual bool isPlayedOut() const { return false; }
    /// Whether the player finds the object again as it is, once the screen has been left.
    [[nodiscard]] bool staysOnLeave() const { return isFrozen() && !isPlayedOut(); }
    /// Begins anew now: for a game that is played again. One that is kept between visits stays where it is.
    void renew();

    /// Looks the name up in `stateNames`; "init" is known to every class.
    virtual int enterNamedState(std::string_view name, GObject* sender);
    /// Stores the code and zeroes the state time. An override adds what the state does.
    virtual void enterState(int code) { recordState(code); }
    template <typename Code>
    void recordState(Code code) {
        m_state = static_cast<int>(code);
        stateTime = 0;
    }
    void setSender(GObject* sender) { m_sender = sender; }
    /// Called as the object leaves play, before its children do. Its destructor runs after the frame.
    virtual void onDestroy() {}

    /// Records how a hit test came out and gives its result.
    bool recordHit(bool hit, HitKind kind);
    /// Before a parameter is set that each player has for himself, until the game is closed.
    void noteOwnSetting(std::string_view path);
    void addImageParams(ResourceLists& lists, std::initializer_list<std::string_view> keys) const;

private:
    /// It calls `isPlayedOut`, `renew`, `reset` and `attachListedChildren`.
    friend Beginning;

    /// A copy of the child list on a stack that the engine keeps, so that a walk allocates nothing.
    struct ChildWalk {
        explicit ChildWalk(const GObject& parent);
        ~ChildWalk() { stack.resize(first); }
        std::vector<GObject*>& stack;
        std::size_t first;
        std::size_t count;
    };

    static constexpr float kFaintestAlpha = 0.01F;

    [[nodiscard]] GObject* findObject(int id, bool (*accepts)(GObject&)) const;
    void readCommonParams(bool resets);
    /// The objects of the "obj" elements become the first children; those added at run time follow them.
    void attachListedChildren();

    Engine& m_engine;
    bool m_hasParams;
    bool m_isUnseenArea = false;
    bool m_isShownAgain = false;
    bool m_traced = false;
    int m_id = kNoId;
    GDataPtr m_params;
    SavedCopy m_savedCopy;
    Beginning m_beginning;
    PointerRoute m_route;
    std::shared_ptr<const void> m_life;
    GObject* m_parent = nullptr;
    std::vector<GObject*> m_children;
    Handle<GObject> m_sender;
    std::string m_name;
    GivenParams m_given;
    GVec2f m_pinOffset;
    float m_alpha = 1;
    int m_state = 0;
};

} // namespace tessarine::viewer
