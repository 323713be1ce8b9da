#pragma once

namespace tessarine::viewer {

class Engine;
class GObject;
enum class CloudSave;

/// For whatever the player has won. The options ask for it themselves when a setter changes a value. Writes them once
/// nobody has asked for that for a while: a door may open long after its key is used up, and a game that is killed in
/// between must have saved both or neither.
void saveSoon(Engine& engine);

/// One press or one frame. What it changes belongs together too, when a script wants it saved at once.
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
