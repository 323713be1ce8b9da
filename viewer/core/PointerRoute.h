#pragma once

#include "viewer/core/Press.h"

namespace tessarine::viewer {

/// The way of the pointer's events through an object: what it holds gets them before the object itself, and of that the
/// uppermost first. `Press` says whom a press is for. Points are in the parent's coordinates unless it is said
/// otherwise, and true means that the event was taken.
class PointerRoute {
public:
    using Handler = Press::Handler;

    explicit PointerRoute(GObject& object) : m_object(object) {}

    /// Hands an event on to the object by the rules of `Press`.
    bool offer(Handler handler, const PointerEvent& event);
    /// Offers an event, given in the children's coordinates, to them until one takes it.
    bool offerToChildren(Handler handler, const PointerEvent& event);
    /// What would keep a press from the objects below keeps the wheel from them too.
    bool offerWheel(Handler handler, const PointerEvent& event);
    /// The way to an object that adds nothing: it takes what hits it, once `onHit` has run.
    bool offerToHit(Handler handler, const PointerEvent& event, void (*onHit)(GObject&));
    /// Whether the press in progress, or the one that ends, has come to the object too. A release without its press is
    /// none: the press may have closed a message above.
    [[nodiscard]] bool knowsPress() const;
    /// Whether an event at a point of the object's own belongs to a press that was made above it, and is not for it.
    [[nodiscard]] bool isPressForeign(GVec2f point) const;
    /// Whether the object, or one that it holds, keeps what lies below from a press at a point.
    [[nodiscard]] bool coversAt(GVec2f point) const;

private:
    GObject& m_object;
    Press::Mark m_press;
};

} // namespace tessarine::viewer
