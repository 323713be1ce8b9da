#pragma once

#include "viewer/core/Engine.h"

#include <functional>
#include <optional>
#include <set>
#include <vector>

namespace tessarine::viewer {

class GMachine;

/// The note of an element that was told, and so has happened.
class ToldElement {
public:
    static constexpr const char* kTag = "el";

    explicit ToldElement(GDataPtr note) : m_note(std::move(note)) {}
    ToldElement(const GObject& teller, const GData& element);

    [[nodiscard]] const GDataPtr& note() const { return m_note; }
    /// Who has told it, and whom.
    [[nodiscard]] int tellerId() const { return m_note->getInt("by", kNoId); }
    [[nodiscard]] int targetId() const { return m_note->getInt("obj", kNoId); }
    /// The teller's group in which the element lies.
    [[nodiscard]] std::string group() const { return m_note->getStr("in"); }

    /// Whether it is of an element: the one that says the same, or else that which an update of the game has put in its
    /// place.
    [[nodiscard]] bool isOf(const GObject& teller, const GData& element) const;
    /// Whether another display of the same value has told the same.
    [[nodiscard]] bool isLike(const GObject& teller, const GData& element) const;

private:
    GDataPtr m_note;
};

/// How an object was left: its state, or the value of one of its parameters. A copy is still the same note.
class LeftNote {
public:
    explicit LeftNote(GDataPtr note) : m_note(std::move(note)) {}
    /// "" stands for the state. `by` is the id of who has set it.
    LeftNote(const GObject& object, std::string_view parameter, std::string_view value, int by);

    [[nodiscard]] const GDataPtr& note() const { return m_note; }
    [[nodiscard]] int objectId() const { return m_note->getInt("obj", kNoId); }
    [[nodiscard]] int by() const { return m_note->getInt("by", kNoId); }
    /// Whether somebody has set it, or had done so before the player or others have changed it since.
    [[nodiscard]] bool isFrom(int objectId) const {
        return by() == objectId || m_note->getInt("from", kNoId) == objectId;
    }
    void setFormer(const LeftNote& former);
    [[nodiscard]] std::string parameter() const { return m_note->getStr("par"); }
    [[nodiscard]] bool isState() const { return !m_note->has("par"); }
    /// That of the parameter, or the name of the state.
    [[nodiscard]] std::string value() const { return m_note->getStr("val"); }
    /// The state that somebody has told the object, which may have gone on since.
    [[nodiscard]] std::string told() const { return m_note->getStr("told"); }
    void setTold(std::string_view state) { m_note->setAttr("told", state); }

    /// How many of the state's commands are done for good.
    [[nodiscard]] int done() const { return m_note->getInt("done"); }
    void setDone(int commands, const GData& state);
    /// Whether an update of the game has left that state alone.
    [[nodiscard]] bool isDoneIn(const GData& state) const;
    /// The machine has given something since it was told.
    [[nodiscard]] bool hasGiven() const { return m_note->has("gave"); }
    void setGiven() { m_note->setAttr("gave", "1"); }
    /// It has cost the player more than it gave. So it stays his in later rounds.
    [[nodiscard]] bool isBought() const { return m_note->has("bought"); }
    void setBought() { m_note->setAttr("bought", "1"); }
    /// An update of the game has given a machine another way to what it has given before. It gives nothing on that.
    [[nodiscard]] bool isPaid() const { return m_note->has("paid"); }
    void setPaid() { m_note->setAttr("paid", "1"); }
    /// The object has done by itself what it was told, and has nothing more to do.
    [[nodiscard]] bool isOver() const { return m_note->has("over"); }
    void setOver() { m_note->setAttr("over", "1"); }
    /// The machine that has set it does so anew as it goes on.
    [[nodiscard]] bool isSetAnew() const { return m_note->has("anew"); }
    void setSetAnew(bool isSetAnew);

    /// What a machine's states have made of its picture.
    void noteLook(const GMachine& machine);
    void showLook(GMachine& machine) const;

    /// The click that has led to it, or 0, and how the object was left before that.
    [[nodiscard]] int click() const { return m_note->getInt("click"); }
    [[nodiscard]] std::optional<LeftNote> before() const;
    void setClick(int click, const std::optional<LeftNote>& before);
    void forgetClick();
    /// The bar of the level whose round has led to it, or kNoId.
    [[nodiscard]] int round() const { return m_note->getInt("round", kNoId); }
    void setRound(int screenId) { m_note->setAttr("round", std::to_string(screenId)); }
    /// That click is taken back as the next visit begins, unless it has yet led to something that lasts.
    [[nodiscard]] bool isPassing() const { return m_note->has("passing"); }
    void setPassing(bool isPassing);

private:
    GDataPtr m_note;
};

/// What was told to who plays now, and how he has left what that has changed. Saved in his options.
///
/// All lists are copies, so the notes may change during a walk.
class ToldNotes {
public:
    /// An older version has not noted any.
    static constexpr const char* kVersion = "version";

    explicit ToldNotes(Engine& engine) : m_engine(engine) {}

    [[nodiscard]] std::vector<ToldElement> elements();
    void add(const ToldElement& element);
    void remove(const GObject& teller, const GData& element);

    /// In the order in which they came.
    [[nodiscard]] std::vector<LeftNote> left();
    /// How a parameter of an object was left, or its state.
    [[nodiscard]] std::optional<LeftNote> find(const GObject& object, std::string_view parameter = {});
    [[nodiscard]] bool has(const LeftNote& note);
    /// Whether an object, or what it lies in, was told something or changed by that.
    [[nodiscard]] bool isTold(const GObject& object);
    /// The bar of the level whose round has led to that, or kNoId.
    [[nodiscard]] int roundOf(const GObject& object);
    /// In place of the former note of the same.
    void put(const LeftNote& note);
    /// New notes stand beside another as long as the action runs, and not behind all that came later.
    void putBeside(const LeftNote& note, const std::function<void()>& action);
    /// What a machine has set so far stays so, as it enters another state.
    void settle(const GObject& machine);
    void remove(const LeftNote& note);
    void removeIf(const std::function<bool(const LeftNote&)>& isGone);

    void beginVisit() { m_knownBefore = m_known; }
    /// Whether who plays now has left an object so before this visit, since the game was started.
    [[nodiscard]] bool isKnown(const GObject& object) { return m_knownBefore.contains({playerKey(), object.id()}); }
    void setKnown(int objectId) { m_known.emplace(playerKey(), objectId); }
    void forgetKnown() { m_known.clear(); }

    /// The element that holds all notes. Null if there are none.
    [[nodiscard]] GData* all();
    [[nodiscard]] GData& makeAll();

private:
    [[nodiscard]] GData& player();
    [[nodiscard]] GDataPtr playerKey() const;

    Engine& m_engine;
    /// The notes of a game without options.
    GData m_unsaved;
    /// Where new notes stand, or 0 for the end.
    int m_place = 0;
    std::set<std::pair<GDataPtr, int>> m_known;
    std::set<std::pair<GDataPtr, int>> m_knownBefore;
};

} // namespace tessarine::viewer
