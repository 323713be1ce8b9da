#pragma once

#include "viewer/base/Random.h"
#include "viewer/games/bubbles/rules/field/GBSBubble.h"

namespace tessarine::viewer::bubbles {

/// When one kind of bomb is handed out. A negative number turns its condition off.
struct BombRule {
    EBomb bomb;
    /// As the parameters and the log name it.
    const char* name;
    int percent = 0;
    /// At most so many in a game, and none in its first reloads.
    int most = -1;
    int skips = -1;
    /// After a shot that has removed this many.
    int leastRemoved = -1;
    int mostRemoved = -1;
    /// After so many hits or misses in a row, or reloads since the last.
    int hits = -1;
    int misses = -1;
    int period = -1;
};

/// The rules in the order in which they share out the chances.
struct BombRules {
    BombRule color{EBomb::Color, "bomb2"};
    BombRule bullet{EBomb::Bullet, "bomb3"};
    BombRule mine{EBomb::Mine, "bomb1"};
};

/// Decides at each reload whether the new bubble is a bomb.
class BombDraw {
public:
    explicit BombDraw(Generation generation)
        : m_owner(generation == Generation::First ? "GBSGame" : "GBS2Game"),
          m_reload(generation == Generation::First ? 0 : 1) {}

    /// A shot has ended; one that has removed nothing is a miss.
    void countShot(int removed);
    /// `chance` rolls for the percentages, and `choice` picks among several bombs that are due.
    [[nodiscard]] EBomb activateRandomBomb(const BombRules& rules, Random& chance, Random& choice);

    int removedByLastShot = 0;

private:
    enum class Reason { None, Hits, Misses, Other };
    struct History {
        int given = 0;
        int lastReload = 0;
        int hits = 0;
        int misses = 0;
    };

    [[nodiscard]] Reason reasonFor(const BombRule& rule, const History& history, bool rolled) const;

    const char* m_owner;
    int m_reload;
    std::array<History, 3> m_histories;
};

} // namespace tessarine::viewer::bubbles
