#pragma once

#include "viewer/core/GObject.h"

namespace tessarine::viewer {

class GMachine;

/// Before a step of a way that the player has set off, or an answer.
inline constexpr const char* kByClick = ">";
inline constexpr const char* kByAnswer = "?";

/// The state of a step.
[[nodiscard]] std::string_view stateOf(std::string_view step);
/// The step that begins at a position.
[[nodiscard]] std::string stepAt(const std::string& steps, std::size_t position);

/// How an object has gone on since it was told to enter a state: one of the `ToldNotes`. A copy is still the same note.
class ToldWay {
public:
    static constexpr const char* kTag = "way";

    explicit ToldWay(GDataPtr note) : m_note(std::move(note)) {}
    /// One that begins. An older game has not noted the answers to its questions.
    ToldWay(int objectId, const std::string& state, bool hasAnswers);

    [[nodiscard]] const GDataPtr& note() const { return m_note; }
    [[nodiscard]] int objectId() const { return m_note->getInt("obj", kNoId); }
    [[nodiscard]] bool hasAnswers() const { return m_note->has(kAnswered); }

    /// The state that it was told to enter.
    [[nodiscard]] std::string state() const { return m_note->getStr("st"); }
    void setState(const std::string& state) { m_note->setAttr("st", state); }
    /// The steps since then, each with a comma behind it.
    [[nodiscard]] std::string steps() const { return m_note->getStr("go"); }
    void setSteps(std::string_view steps) { m_note->setAttr("go", steps); }
    void addStep(const std::string& step) { setSteps(steps() + step + ','); }
    /// The steps as far as a state; nothing if it has not come through that.
    [[nodiscard]] std::optional<std::string> stepsTo(std::string_view state) const;
    /// A round leads nowhere, and is left out. False when it has not come through a state.
    bool returnTo(std::string_view state);
    /// Leaves out the last click, and what has followed.
    void takeBackClick();
    /// Leaves out what has followed the last click by itself, but for what has given something.
    void returnToClick();
    /// An update of the game begins with another state, which comes before all these.
    void beginWith(const std::string& state);
    /// Gives its states the names that they have since an update.
    void usePresentNames(const GMachine& machine);

    /// Whether it has given somebody what he keeps.
    [[nodiscard]] bool hasGiven() const { return m_note->getBool(kGiven); }
    void setGiven() { m_note->setAttr(kGiven, "1"); }
    /// How long its text was by then.
    [[nodiscard]] int givenAt(int fallback = 0) const { return m_note->getInt(kGivenAt, fallback); }
    void setGivenHere() { m_note->setAttr(kGivenAt, std::to_string(steps().size())); }
    /// Whether the object has done so itself, and not one that it has told something.
    [[nodiscard]] bool givesItself() const { return m_note->has(kGives); }
    void setGivesItself() { m_note->setAttr(kGives, "1"); }

    /// Whether the object has done what it was told, and has nothing more to do.
    [[nodiscard]] bool isOver() const { return m_note->getBool(kOver); }
    void setOver() { m_note->setAttr(kOver, "1"); }
    void removeOver() { m_note->removeAttr(kOver); }

    /// The message in which a machine lies that was told nothing itself, but has closed that or given something.
    [[nodiscard]] int messageId() const { return m_note->getInt(kMessage, kNoId); }
    [[nodiscard]] bool isInMessage() const { return m_note->has(kMessage); }
    void setMessage(const GObject& message) { m_note->setAttr(kMessage, std::to_string(message.id())); }

private:
    static constexpr const char* kAnswered = "asked";
    static constexpr const char* kGiven = "given";
    static constexpr const char* kGivenAt = "at";
    static constexpr const char* kGives = "gives";
    static constexpr const char* kOver = "over";
    static constexpr const char* kMessage = "closed";

    GDataPtr m_note;
};

} // namespace tessarine::viewer
