#pragma once

#include "viewer/games/memory/CardPainter.h"
#include "viewer/games/memory/MemoLevel.h"
#include "viewer/games/memory/MemoReporter.h"

namespace tessarine::viewer::memo {

enum class MemoType { Classic, FindOwn, Copy };

/// The level that a memo game's parameters ask for.
[[nodiscard]] MemoLevel readLevel(const GObject& game);

/// One game of memo, set up from the object's parameters: its rule set with the cards dealt, and their look.
class MemoTable {
public:
    MemoTable(GObject& game, MemoReporter::Reactions reactions);

    /// A script may switch the limit during a game.
    void readLimit(const GObject& game);

    const MemoType type;
    const MemoLevel level;
    MemoSettings settings;
    MemoReporter reporter;
    CardPainter painter;
    /// The rectangle in which a card is hit.
    GVec2f cardSize;
    /// Null for an unknown type.
    std::unique_ptr<GMemoAction> rules;

private:
    void setUpClassic(const GObject& game);
    void setUpFindOwn(const GObject& game);
    void setUpCopy(const GObject& game);
};

} // namespace tessarine::viewer::memo
