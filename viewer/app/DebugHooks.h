#pragma once

#include "viewer/core/Input.h"

#include <optional>

namespace tessarine::viewer {

class IGRender;

/// The places at which the player lets its debug tools act. This base stands for having none.
class DebugHooks {
public:
    virtual ~DebugHooks() = default;

    /// These see the input before the game does. True keeps a press or a release from the game.
    virtual bool onMouseDown(const PointerEvent&) { return false; }
    virtual void onMouseDrag(const PointerEvent&) {}
    virtual bool onMouseUp(const PointerEvent&) { return false; }
    /// Only in debug mode. The player itself handles the keys that pause and step.
    virtual void onKeyDown(Key) {}

    /// Once the first load is over, before anything of the game is updated.
    virtual void beginUpdate() {}
    /// At the end of an update that ran through, also while the game is paused.
    virtual void endUpdate() {}
    /// Over the game, in debug mode.
    virtual void draw(IGRender&) {}

    /// A reload is about to destroy every object, the tools' own included.
    virtual void onLayoutLoaded() {}
    virtual void onScreenChange(int /*screenId*/) {}
    /// The device profile that the user has picked.
    [[nodiscard]] virtual std::optional<int> selectedDevice() const { return std::nullopt; }
};

} // namespace tessarine::viewer
