#pragma once

#include "viewer/base/Text.h"
#include "viewer/games/bubbles/rules/Board.h"
#include "viewer/games/bubbles/storage/GBSLevel.h"

#include <gmock/gmock.h>

namespace tessarine::viewer::bubbles {

/// Five columns, so that the middles of an even row are at x = 13, 37, 61, 85, 109 and those of an odd one 12 further.
inline constexpr int kColumns = 5;
inline constexpr int kRows = 8;
/// Straight up from here lies column 2.
inline constexpr GVec2f kGun{67, 300};

/// A level file with level 0. In `rows` a "/" ends a row, however short.
inline std::string levelFile(std::string_view rows, const std::string& attributes = {}, const std::string& inner = {}) {
    std::string cells;
    for (const std::string_view row : strTok(rows, "/")) {
        std::vector<std::string_view> tokens = strTok(row, " ");
        tokens.resize(kColumns, "*");
        for (const std::string_view token : tokens)
            cells.append(token).append(" ");
    }
    return formatText(R"(<levels><level id="0" w="%d" h="%d" %s>%s<field>%s</field></level></levels>)", kColumns, kRows,
                      attributes.c_str(), inner.c_str(), cells.c_str());
}

/// A character for each cell and a "/" after each row but the last that holds anything.
template <typename Character>
std::string describe(const GBSField& field, Character&& character) {
    std::string text;
    for (int index = 0; index < std::ssize(field.cells()); ++index) {
        const GBSBubble& bubble = field.cells()[index];
        text += bubble.isEmpty() ? '.' : "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ"[character(bubble)];
        text += (index + 1) % field.geometry().columns == 0 ? "/" : "";
    }
    const std::size_t last = text.find_last_not_of("./");
    return last == text.npos ? "" : text.substr(0, text.find('/', last));
}

inline std::string colorsOf(const GBSField& field) {
    return describe(field, [](const GBSBubble& bubble) { return bubble.color; });
}

inline std::string kindsOf(const GBSField& field) {
    return describe(field, [](const GBSBubble& bubble) { return static_cast<int>(bubble.kind); });
}

inline void PrintTo(Cell cell, std::ostream* out) {
    *out << '(' << cell.row << ", " << cell.column << ')';
}

/// A board without an engine.
struct BoardRig {
    explicit BoardRig(std::string_view rows, Generation generation = Generation::Second)
        : board(generation, 1, random) {
        board.reset({.columns = kColumns, .rows = kRows}, {}, {.muzzle = kGun});
        field.fill(readSecondLevel(*LevelFile::parse(levelFile(rows)), 0)->cells, 4);
    }

    /// Lets every animation run out, and gives the colours.
    std::string settled() {
        for (int step = 0; step < 1000 && !field.isIdle(); ++step)
            board.animate();
        return colorsOf(field);
    }

    Random random;
    Board board;
    GBSField& field = board.field;
};

} // namespace tessarine::viewer::bubbles
