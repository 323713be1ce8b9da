#pragma once

#include "viewer/core/GObject.h"
#include "viewer/games/memory/rules/GMemoAction.h"

#include <deque>
#include <functional>
#include <map>

namespace tessarine::viewer::memo {

/// Carries what happens in a memo game to the objects around it. As their scripts may start the game anew, all that
/// can set off a script waits in a queue until the rules have returned.
class MemoReporter : public MemoListener {
public:
    /// What the game object itself must act on.
    struct Reactions {
        std::function<void()> hintOver;
        std::function<void(bool won)> over;
    };

    MemoReporter(GObject& game, const MemoSettings& settings, Reactions reactions);

    void onSound(Sound sound) override;
    void onActivePlayer(std::size_t player) override;
    void onLimit(int left, int whole) override;
    void onTurnsUsed(int count) override { m_game.setParamInt("stat.turns", count); }
    void onTurnEnded() override;
    void onScoreReset() override;
    void onScore(int score) override;
    void onGroupWon(std::size_t player) override;
    void onPlayerTotal(std::size_t player, int total) override;
    void onFound(std::vector<GVec2f> places) override;
    void onHintPossible(bool possible) override { m_game.setParamInt("hint_enable", possible); }
    void onHintOver() override { m_queue.push_back(m_reactions.hintOver); }
    void onBoardCleared() override;
    void onOver(bool won) override;

    /// Tells each player's indicator which picture is theirs.
    void showPlayerFrames(std::vector<int> frames);
    /// For a game that goes on in another visit, in which the displays have begun anew.
    void showAgain();
    /// It is nobody's turn until the next game runs.
    void endTurn() const;
    /// Stores each player's counter and name in the options.
    void storeResults();
    /// Runs what is queued.
    void flush();
    /// The game is over for good: nothing that is queued happens.
    void drop() { m_queue.clear(); }

    /// The game draws the flyer itself, so its place is one in the game's coordinates.
    bool ownsFlyer = false;
    /// Where the flyer last started.
    std::optional<GVec2f> flyerPlace;

private:
    void restartFlyer(std::string_view key, GVec2f place);
    [[nodiscard]] GObject* scoreDisplay() const;
    void setCount(std::size_t player, double count);

    GObject& m_game;
    const MemoSettings& m_settings;
    Reactions m_reactions;
    std::deque<std::function<void()>> m_queue;

    // What the displays show.
    std::map<int, int> m_counts;
    std::vector<int> m_playerFrames;
    std::optional<std::size_t> m_activePlayer;
    std::optional<std::pair<int, int>> m_limit;
    int m_score = 0;
    bool m_isStored = false;
};

} // namespace tessarine::viewer::memo
