#pragma once

#include "viewer/core/script/ToldWay.h"

#include <functional>
#include <vector>

namespace tessarine::viewer {

/// The note of an element that was told, and so has happened. A copy is still the same note.
class ToldElement {
public:
    static constexpr const char* kTag = "el";

    explicit ToldElement(GDataPtr note) : m_note(std::move(note)) {}

    [[nodiscard]] const GDataPtr& note() const { return m_note; }
    /// Who has told it, and whom.
    [[nodiscard]] int tellerId() const { return m_note->getInt(kTeller, kNoId); }
    [[nodiscard]] int targetId() const { return m_note->getInt("obj", kNoId); }
    /// The teller's group in which the element lies.
    [[nodiscard]] std::string group() const { return m_note->getStr(kGroup); }
    [[nodiscard]] std::string state() const { return m_note->getStr("st"); }
    void setState(const std::string& state) { m_note->setAttr("st", state); }
    /// What was set, or "" for a state.
    [[nodiscard]] std::string parameter() const { return m_note->getStr("par"); }

    /// Whether it is of an element: the one that says the same, or else that which an update of the game has put in its
    /// place.
    [[nodiscard]] bool isOf(const GObject& teller, const GData& element) const;
    /// The player has set it off, by a press or by a script.
    [[nodiscard]] bool isByPress() const { return m_note->getBool(kByPress); }
    /// It has yet to be paid for.
    [[nodiscard]] bool isUnpaid() const { return m_note->getBool(kUnpaid); }
    void setUnpaid() { m_note->setAttr(kUnpaid, "1"); }
    /// Somebody else has changed it since, such as a prize that was taken.
    [[nodiscard]] bool isChanged() const { return m_note->getBool(kChanged); }

private:
    friend class ToldNotes;

    static constexpr const char* kTeller = "by";
    static constexpr const char* kGroup = "in";
    /// The value that the teller shows.
    static constexpr const char* kPlace = "of";
    static constexpr const char* kByPress = "press";
    static constexpr const char* kUnpaid = "unpaid";
    static constexpr const char* kChanged = "changed";

    GDataPtr m_note;
};

/// What was told to who plays now, saved in his options: the elements, how each object has gone on since, and what
/// scripts have summed up.
///
/// All lists are copies, so the notes may change during a walk.
class ToldNotes {
public:
    explicit ToldNotes(Engine& engine) : m_engine(engine) {}

    [[nodiscard]] std::vector<ToldElement> elements();
    [[nodiscard]] std::vector<ToldWay> ways();
    /// Both in the order in which they came.
    void forEach(const std::function<void(ToldElement)>& onElement, const std::function<void(ToldWay)>& onWay);

    /// Notes an element of somebody in place of its former note.
    void add(const GObject& teller, const GData& element, bool byPress);
    void remove(const GObject& teller, const GData& element);
    void removeElements(const std::function<bool(const ToldElement&)>& isGone);
    /// Whether an element was told, perhaps by another display of the same value.
    [[nodiscard]] bool has(const GObject& teller, const GData& element);
    /// Whether an object was told something, and not only by a press.
    [[nodiscard]] bool isTold(int objectId);
    /// Whether what a press has made of it is told again. Any further change counts then, such as that back.
    [[nodiscard]] bool isMade(int objectId);
    /// Whether the player has set off a machine by a press.
    [[nodiscard]] bool isSetOff(int machineId);
    /// All that was unpaid is paid for now.
    void setPaid();

    /// Notes what a script has made of an object, though nobody has told it to. Without a value, that is a state.
    void addChange(const GObject& target, const GData& command, const std::optional<std::string>& value, bool isPaid);
    /// What a press or a script has made of it is no longer so.
    void removeChange(const GObject& target, const GData& command);
    /// Somebody sets a parameter of an object, or "" for a state, which another may have told it.
    void setChanged(const GObject& teller, const GObject& target, const std::string& parameter);

    /// How an object has gone on since it was told something last, or that state; nothing if it never was.
    [[nodiscard]] std::optional<ToldWay> wayOf(int objectId, const std::optional<std::string>& state = {});
    void add(const ToldWay& way) { group().appendChild(way.note()); }
    /// The way of a machine that lies in a message.
    void addIn(const GObject& message, ToldWay way) {
        way.setMessage(message);
        add(way);
    }
    void remove(const std::optional<ToldWay>& way) { group().removeChild(way ? way->note().get() : nullptr); }

    /// What scripts have made of a parameter in all.
    [[nodiscard]] bool hasSum(const GObject& target, const std::string& parameter);
    [[nodiscard]] std::string sum(const GObject& target, const std::string& parameter, const std::string& fallback);
    void setSum(const GObject& target, const std::string& parameter, const std::string& value);

private:
    [[nodiscard]] GData& player();
    /// The element that holds the notes. Makes it if it is missing.
    [[nodiscard]] GData& group();

    Engine& m_engine;
    /// The notes of a game without options.
    GData m_unsaved;
};

} // namespace tessarine::viewer
