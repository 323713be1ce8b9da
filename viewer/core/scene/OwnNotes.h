#pragma once

#include "viewer/core/scene/ToldNotes.h"

namespace tessarine::viewer {

/// Which machines store themselves how far they are, and ask for that as a visit begins: a daily chest, say. These show
/// it by themselves, and may show something new.
class OwnNotes {
public:
    explicit OwnNotes(ToldNotes& notes) : m_notes(notes) {}

    /// A machine has stored a value.
    void noteStored(const GObject& machine, const GData& command);
    /// Somebody has told it something new, of which it has stored nothing yet.
    void forget(const GObject& machine);

    // As a visit begins.

    void noteQuestion(const GObject& machine, const GData& question);
    /// A first state enters a state, or sets a parameter.
    void noteShown(const GObject& teller, const GObject& target, const std::string& parameter);
    /// A machine is told something, and so no longer where it has found itself.
    void lead(const GObject& machine) { m_sure.erase(machine.id()); }
    [[nodiscard]] bool isSure(const GObject& machine) const { return m_sure.contains(machine.id()); }
    /// Whether one of those has shown by now how an object was left.
    [[nodiscard]] bool hasShown(const GObject& machine, const LeftNote& note) const;
    /// All have begun.
    void endVisitsBegin() { m_sure.clear(), m_shown.clear(); }

private:
    void remove(const std::function<bool(const GData&)>& isGone);

    ToldNotes& m_notes;
    /// The ids of those that have asked for it in this visit.
    std::set<int> m_sure;
    /// The ids of who has shown it and of the target, and the parameter or "".
    std::set<std::tuple<int, int, std::string>> m_shown;
};

} // namespace tessarine::viewer
