#pragma once

#include "viewer/core/scene/OwnNotes.h"

namespace tessarine::viewer {

class GMachine;

/// What a save of an older version has noted: each element that was told, and the way on which each machine has gone
/// since then. All that happens once more, but gives nothing, and so is noted as by now.
class OlderNotes {
public:
    OlderNotes(Engine& engine, ToldNotes& notes, OwnNotes& ownNotes)
        : m_engine(engine), m_notes(notes), m_ownNotes(ownNotes) {}

    /// For the objects of a screen, as it is visited.
    void takeOver(const std::function<bool(GObject&)>& isHere);

private:
    /// Those of the present screen, which are taken over only once.
    [[nodiscard]] GDataGroup findDue(const std::function<bool(GObject&)>& isHere);
    void actAgain(GObject& target, const GData& element);
    void goAgain(GMachine& machine, const GData& way);
    /// Whether somebody has told a way's machine something else after it.
    [[nodiscard]] bool isToldLater(const GData& way) const;
    /// A machine rests in a state, of which all or nothing is done for good.
    void noteLeft(const GMachine& machine, const GData& way, const std::string& state, bool isDone);
    /// What a machine has stored on its way, it would have noted itself by now.
    void noteStored(const GMachine& machine, const GData& way);
    /// Does once more what a state has done, up to the question that was answered so, if any. That leads nowhere: the
    /// way says what came next. What takes time comes to its end if the state is over.
    void repeat(GMachine& machine, const std::string& state, std::string_view answer, bool isOver);

    Engine& m_engine;
    ToldNotes& m_notes;
    OwnNotes& m_ownNotes;
    GDataGroup m_due;
};

} // namespace tessarine::viewer
