#pragma once

#include "viewer/core/GObject.h"
#include "viewer/core/scene/LevelValue.h"
#include "viewer/games/common/Battle.h"

// The ways in which a game's scene object is tied to the objects around it.

namespace tessarine::viewer {

/// Has others do what the groups "<event>_state" and "<event>_param" say.
inline void fireEvent(GObject& game, const std::string& event) {
    game.setStateObjects(event + "_state," + event + "_param");
}

/// The object that a parameter names, if that is an `IBattle`.
[[nodiscard]] inline GObject* findBattle(const GObject& game, std::string_view key) {
    GObject* named = game.getParamObject(key);
    return named && named->as<IBattle>() ? named : nullptr;
}

/// Whether that object is a battle which has told how it ended.
[[nodiscard]] inline bool hasEnded(GObject* battle) {
    const IBattle* fight = battle ? battle->as<IBattle>() : nullptr;
    return fight && fight->isOver();
}

/// The number of the fight with a monster that a game is for, as the economy has given it to the battle or to the game
/// itself; 0 without one. What a game saves goes on only in the fight for which it was saved.
[[nodiscard]] inline int fightOf(const GObject& game, std::string_view battleKey) {
    const GObject* battle = game.getParamObject(battleKey);
    return (battle && battle->params().has("fight") ? *battle : game).getParamInt("fight");
}

/// Gives a battle, if there is one, the limits of a level, which it reads as it starts. For a limit that the level
/// lacks it has its own: with none it would be lost by the first move.
inline void limitBattle(GObject* opponent, int turns, int seconds) {
    if (!opponent)
        return;
    setForLevel(opponent->params(), "strturns", turns);
    setForLevel(opponent->params(), "bltime", seconds);
}

/// Of a battle, if there is one that has a limit.
[[nodiscard]] inline SavedLimit limitOf(GObject* battle) {
    const IBattle* fight = battle ? battle->as<IBattle>() : nullptr;
    if (!fight)
        return {};
    return {fight->limitLeft(), fight->mode(), fight->scoreOfTurns(), battle->getParamInt("game_turns")};
}

/// Gives it back to a battle that counts the same by now. That may have yet to start, so only its parameters know.
inline void restoreLimit(GObject* battle, const SavedLimit& limit) {
    if (IBattle* fight = battle ? battle->as<IBattle>() : nullptr;
        fight && limit.left > 0 && battle->getParamInt("mode") == static_cast<int>(limit.mode))
        fight->restoreLimit(limit);
}

/// Tells a battle, if there is one, of a move that takes no tokens and ends the turn.
inline void reportMove(GObject* listener, GObject& game) {
    if (!listener)
        return;
    listener->say(&game, battle::kRemoval, 0);
    listener->say(&game, battle::kTurnEnded, 0);
}

/// Enters the state that the parameter "state" names.
inline void enterFirstState(GObject& game) {
    if (const std::string first = game.getParamStr("state"); !first.empty() && first != "init")
        game.state(first);
}

/// The initialised `T` that a parameter names. An id that names none is logged as "<complaint>=<id>".
template <typename T>
[[nodiscard]] T* findPartner(const GObject& game, std::string_view key, const std::string& complaint) {
    const int id = game.getParamInt(key, kNoId);
    T* partner = game.getObject<T>(id);
    if (partner)
        partner->ensureInit();
    else if (id != kNoId)
        game.log("%s=%d", complaint.c_str(), id);
    return partner;
}

} // namespace tessarine::viewer
