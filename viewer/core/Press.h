#pragma once

#include "viewer/core/Handle.h"
#include "viewer/core/Input.h"

#include <vector>

namespace tessarine::viewer {

class GObject;

/// The press of the pointer: where it has begun, what it is on, and who hears of its end. All that is known of it
/// stands here, and however it ends, that goes through `end` or `release`. Points are pixels of the window.
class Press {
public:
    using Handler = bool (GObject::*)(const PointerEvent&);
    /// What an object keeps of the last press that has come to it.
    struct Mark {
        int number = 0;
        /// It was made on the object, or on something in it.
        bool isOwn = false;
    };

    // What the player does

    /// Hands the press down a tree, such as the screen.
    bool begin(GObject& tree, const PointerEvent& event);
    bool move(const PointerEvent& event);
    bool release(const PointerEvent& event);
    /// Tells of the press that has just been released.
    bool tap(const PointerEvent& event);
    /// Takes the press back: its release will not come, or is not meant for what is held. Nothing is clicked, and what
    /// is dragged is dropped on nothing.
    void end();
    /// That of the press in progress, or of the last one if it was released.
    [[nodiscard]] GObject* tree() const { return m_tree; }
    /// In `capturedRelease`: no release has come, and nothing is dropped anywhere.
    [[nodiscard]] bool isTakenBack() const { return !m_tree; }

    // What objects say of themselves

    /// The pointer is on it as the press begins, goes on or ends. What it was on before hears `onHoverLost`.
    void touch(GObject* object);
    [[nodiscard]] GObject* touched() const { return m_touched; }
    /// Has an object hear `onPressLost` unless the release comes to it. Who takes the press does so anyway.
    void hold(GObject& object);
    /// Whether the pointer has come so far from where the press began that no click is meant.
    [[nodiscard]] bool isDrag(GVec2f point) const;
    /// The press now belongs to what it drags. Whatever lies in that gets neither its moves nor its release.
    void drag(GObject& object);
    /// Whether something is held in an object.
    [[nodiscard]] bool isWithin(const GObject& object) const;

    // The way down the tree

    /// Hands an event on to an object, and tells whether it has taken it. Who has let a press through lets its release
    /// through as well, or a button below would stay pressed.
    bool offer(GObject& object, Mark& mark, Handler handler, const PointerEvent& event);
    [[nodiscard]] bool isKnown(const Mark& mark) const { return mark.number == number; }
    /// Whether an object lies where the press in progress was made on something else, such as a message that it has
    /// closed. The press may also have shown the object, or brought it there.
    [[nodiscard]] bool wasAbove(GObject& object, const Mark& mark) const;

    /// Gets the moves and the release of the press in progress before the tree does. Once no click is meant, the
    /// release works nothing beside it, unless it passes presses on.
    Handle<GObject> follower;
    /// Counts the presses, and their ends.
    int number = 1;
    /// The press in progress has begun to drag a stage.
    bool dragsStage = false;

private:
    enum class Phase { None, Begins, Moves, Ends };

    using Captured = bool (GObject::*)(GVec2f);

    bool deliver(Phase phase, Handler handler, const PointerEvent& event, Captured captured = nullptr);
    bool pass(GObject& object, Mark& mark, Handler handler, const PointerEvent& event);
    [[nodiscard]] bool isDraggedAlong(const GObject& object) const;
    /// Tells all that are held, but for those to whom the release has come.
    void letGo();
    /// Logs that an object took the press at a point of its own, or why not.
    void report(const GObject& object, bool taken, GVec2f point);

    Phase m_phase = Phase::None;
    Handle<GObject> m_tree;
    GVec2f m_begin;
    /// The innermost come first.
    std::vector<Handle<GObject>> m_held;
    /// The innermost objects that have taken the press and the release.
    Handle<GObject> m_pressedOn;
    Handle<GObject> m_releasedOn;
    Handle<GObject> m_touched;
    Handle<GObject> m_dragged;
    /// The follower, while a release is delivered that is for nobody else.
    Handle<GObject> m_keeper;
    bool m_lasts = false;
    /// In debug mode, until the press has found the object that takes it.
    bool m_isReported = false;
};

} // namespace tessarine::viewer
