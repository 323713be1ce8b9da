#include "viewer/core/options/SaveSoon.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// Between two writes, since one wait for the disk after the other would show.
constexpr int kPauseMs = 1000;
/// A script may go on setting values for as long as the game runs.
constexpr int kScriptPauseMs = 5000;
constexpr int kNotDue = kScriptPauseMs + 1;

class DueSave : public IGService {
public:
    explicit DueSave(Engine& engine) : m_engine(engine) {}

    void request(int pauseMs) { m_pause = std::min(m_pause, pauseMs); }
    // The options have been saved with these two.
    void onPause() override { m_pause = kNotDue; }
    void onScreenChange() override { m_pause = kNotDue; }
    void update(int elapsedMs) override {
        m_sinceSave += std::min(elapsedMs, kScriptPauseMs - m_sinceSave);
        if (m_sinceSave < m_pause)
            return;
        m_pause = kNotDue;
        m_sinceSave = 0;
        if (GOptions* options = m_engine.options())
            (void)options->save(nullptr, CloudSave::No, "won");
    }

private:
    Engine& m_engine;
    int m_sinceSave = kScriptPauseMs;
    int m_pause = kNotDue;
};

} // namespace

void saveSoon(Engine& engine) {
    engine.services.registerService<DueSave>(engine).request(kPauseMs);
}

void saveScriptValue(Engine& engine) {
    engine.services.registerService<DueSave>(engine).request(kScriptPauseMs);
}

} // namespace tessarine::viewer
