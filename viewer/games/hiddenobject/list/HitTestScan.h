#pragma once

#include "viewer/base/Math.h"

#include <string>
#include <vector>

namespace tessarine::viewer {
class GHiddenObject;
class GObject;
} // namespace tessarine::viewer

namespace tessarine::viewer::hidden {

/// A check for designers: presses all over the picture of every object, and logs where the press does not reach it.
class HitTestScan {
public:
    /// Runs once for a list, and only with the setting "HitTest".
    void run(GObject& list, const std::vector<GHiddenObject*>& candidates);

    [[nodiscard]] bool isRunning() const { return m_tested != nullptr; }
    void reportHit(const GHiddenObject& object) { m_hit |= &object == m_tested; }

private:
    void scan(GObject& stage, const GHiddenObject& object, GVec2f step);
    void probe(GObject& stage, GVec2f point);

    const GHiddenObject* m_tested = nullptr;
    std::string m_failures;
    bool m_hit = false;
    bool m_done = false;
};

} // namespace tessarine::viewer::hidden
