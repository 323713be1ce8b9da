#pragma once

#include "viewer/core/scene/ToldNotes.h"

namespace tessarine::viewer {

class GMachine;

/// What a save of an older version has noted: each element that was told, and the way on which each machine has gone
/// since then. All that happens once more, but gives nothing, and so is noted as by now.
class OlderNotes {
public:
    OlderNotes(Engine& engine, ToldNotes& notes) : m_engine(engine), m_notes(notes) {}

    /// For the objects of a screen, as it is visited.
    void takeOver(const std::function<bool(GObject&)>& isHere);

private:
    void takeOverWay(GMachine& machine, const GData& way);

    Engine& m_engine;
    ToldNotes& m_notes;
};

} // namespace tessarine::viewer
