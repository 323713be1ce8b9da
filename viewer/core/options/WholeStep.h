#pragma once

namespace tessarine::viewer {

class Engine;
class GObject;
enum class CloudSave;

/// One press or one frame. What it changes belongs together, such as a door that opens and the key that is used up: a
/// game that is killed in between must have saved both or neither.
class WholeStep {
public:
    explicit WholeStep(Engine& engine);
    ~WholeStep();
    WholeStep(const WholeStep&) = delete;
    WholeStep& operator=(const WholeStep&) = delete;

private:
    Engine& m_engine;
};

/// These wait for the end of the step, when one runs.
void saveAfterStep(Engine& engine, GObject* sender, CloudSave toCloud, const char* reason);
/// Saves what the new layout is to know.
void reloadAfterStep(Engine& engine);

} // namespace tessarine::viewer
