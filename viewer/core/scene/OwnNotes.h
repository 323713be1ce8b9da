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
    /// Whether a first state has had an object enter another.
    [[nodiscard]] bool isShown(const GObject& target) const;
    /// Whether one of those has shown by now how an object was left.
    [[nodiscard]] bool hasShown(const GObject& machine, const LeftNote& note) const;
    /// All have begun.
    void endVisitsBegin() { m_sure.clear(), m_asked.clear(), m_shown.clear(); }

private:
    /// The ids of who does it and of the target, and the parameter or "".
    using Change = std::tuple<int, int, std::string>;

    void remove(const std::function<bool(const GData&)>& isGone);

    ToldNotes& m_notes;
    /// The ids of those that have asked for it in this visit.
    std::set<int> m_sure;
    /// What machines have asked for.
    std::set<Change> m_asked;
    std::set<Change> m_shown;
};

} // namespace tessarine::viewer
