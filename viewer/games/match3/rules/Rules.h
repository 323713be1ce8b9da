#pragma once

#include "viewer/games/match3/rules/Variant.h"

#include <vector>

namespace tessarine::viewer {
class GData;
}

namespace tessarine::viewer::match3 {

/// The number of an empty cell, and of a special token that a board does not have.
inline constexpr int kNoNumber = -1;
inline constexpr int kMostNumbers = 256;

/// What tokens must have in common to form a chain or a group.
enum class Kinship { Any = 0, Type = 1, Number = 2, TypeOrNumber = 3, TypeAndNumber = 4 };
/// What a committed chain removes. With any other value only bombs and crosses do.
enum class Reach { Groups = 0, Lines = 1, Chain = 2 };

/// When the player may add a token to a chain, and when the chain is a move. A limit that is not above 0 is none.
struct ChainRules {
    Kinship kinship = Kinship::Any;
    bool monotonic = false;
    int minTokens = -1;
    int maxTokens = -1;
    int sum = 10;
    /// Milliseconds from the last press until a complete chain commits by itself.
    int pause = -1;
    /// The pressed token follows the pointer.
    bool dragsHead = true;
    /// A chain commits as soon as it is complete, without a release.
    bool commitsAtOnce = true;
    bool diagonal = false;
    bool takesEmpty = false;
};

/// What wins a game. They are tried in this order.
struct GoalRules {
    int clearPercent = 0;
    bool cells = true;
    bool dropStatics = true;
    int removeNumber = kNoNumber;
    /// How many tokens of each number must go.
    std::vector<int> tokens;
    int score = -1;

    friend bool operator==(const GoalRules&, const GoalRules&) = default;
};

/// The rules that a designer chose for a board: a preset, and what the override keys change of it.
struct Rules {
    [[nodiscard]] static Rules read(const GData& params, const Variant& variant);

    void setNumbers(int count);
    [[nodiscard]] bool isBomb(int number) const { return number >= 0 && number == bomb; }
    [[nodiscard]] bool isCross(int number) const { return number >= 0 && number == cross; }
    [[nodiscard]] bool explodes(int number) const { return isBomb(number) || isCross(number); }
    [[nodiscard]] bool isTrap(int number) const { return number >= 0 && number == trap; }
    [[nodiscard]] bool isStatic(int number) const { return number >= 0 && number == fixed; }
    /// Whether a token of this number can be part of a chain or a group.
    [[nodiscard]] bool isPlayable(int number) const { return number >= 0 && number != trap && number != fixed; }
    [[nodiscard]] bool isOrdinary(int number) const { return isPlayable(number) && !explodes(number); }
    /// The numbers that a refill deals; just 0 when all are special.
    [[nodiscard]] std::vector<int> ordinaryNumbers() const;
    [[nodiscard]] bool hasStaticGoal() const { return fixed >= 0 && goals.dropStatics; }

    /// Both are at least 1.
    int types = 1;
    int numbers = 3;
    int layers = 1;
    int bomb = kNoNumber;
    int cross = kNoNumber;
    int trap = kNoNumber;
    /// The number of the static tokens.
    int fixed = kNoNumber;

    ChainRules chain;
    bool swap = true;
    bool decrement = true;
    bool remove = false;
    Kinship groupKinship = Kinship::Number;
    Reach reach = Reach::Groups;
    int minGroup = 3;

    bool startsWithoutMatch = false;
    bool cascades = false;
    bool refills = false;
    bool refillMakesMove = true;
    bool collapses = false;
    bool wearsLayers = false;
    GoalRules goals;
};

/// A parameter that a skill level sets, and its value where the level leaves it out.
struct SkillKey {
    const char* name;
    const char* fallback;
};
/// Copies the keys of the "skilllevel" that "rules_preset" names into the parameters. Without one they are the board's
/// own again.
void applySkillLevel(GData& params, std::initializer_list<SkillKey> keys);

} // namespace tessarine::viewer::match3
