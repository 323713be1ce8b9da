#pragma once

#include "viewer/base/GData.h"
#include "viewer/base/Math.h"

#include <memory>

namespace tessarine::viewer {

class GMachine;

/// A command of a machine's state that takes time. Each operation tells whether the process is now done.
class Process {
public:
    explicit Process(const GData& command) : go(command.getStr("go")) {}
    virtual ~Process() = default;

    /// False for one that waits for the player.
    [[nodiscard]] virtual bool isTimed() const { return false; }
    virtual bool advance(GMachine& /*machine*/, float /*dt*/) { return false; }
    /// Points are in the coordinates of the machine's parent.
    virtual bool press(GMachine& /*machine*/, GVec2f /*point*/) { return false; }
    virtual bool drag(GMachine& /*machine*/, GVec2f /*point*/) { return false; }
    virtual bool release() { return false; }

    /// The machine's next state when this is done; may be empty.
    std::string go;
    bool done = false;
};

std::unique_ptr<Process> startWait(GMachine& machine, const GData& command);
std::unique_ptr<Process> startMove(GMachine& machine, const GData& command);
std::unique_ptr<Process> startPhys(GMachine& machine, const GData& command);
/// Null for a path of fewer than two points.
std::unique_ptr<Process> startSpline(GMachine& machine, const GData& command);
std::unique_ptr<Process> startClip(GMachine& machine, const GData& command);
std::unique_ptr<Process> startClick(GMachine& machine, const GData& command);
std::unique_ptr<Process> startDrag(GMachine& machine, const GData& command);

} // namespace tessarine::viewer
