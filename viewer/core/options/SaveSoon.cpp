#include "viewer/core/options/SaveSoon.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// Between two writes, since one wait for the disk after the other would show.
constexpr int kPauseMs = 1000;

class DueSave : public IGService {
public:
    explicit DueSave(Engine& engine) : m_engine(engine) {}

    void request() { m_isDue = true; }
    // The options have been saved with these two.
    void onPause() override { m_isDue = false; }
    void onScreenChange() override { m_isDue = false; }
    void update(int elapsedMs) override {
        m_rest = std::max(m_rest, elapsedMs) - elapsedMs;
        if (m_rest > 0 || !std::exchange(m_isDue, false))
            return;
        m_rest = kPauseMs;
        if (GOptions* options = m_engine.options())
            (void)options->save(nullptr, CloudSave::No, "won");
    }

private:
    Engine& m_engine;
    int m_rest = 0;
    bool m_isDue = false;
};

} // namespace

void saveSoon(Engine& engine) {
    engine.services.registerService<DueSave>(engine).request();
}

} // namespace tessarine::viewer
