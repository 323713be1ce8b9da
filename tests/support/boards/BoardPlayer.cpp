/*
 * Plays a board from outside: it takes the picture of the running game, turns the colours at the
 * cells into token numbers, lets the game's own move search find a move on a copy of the board,
 * and sweeps the mouse along it. The constructor must lay the copy out as the game does, since
 * both reading and moving take their places from its grid.
 */
#include "tests/support/boards/BoardPlayer.h"

#include "viewer/base/GData.h"
#include "viewer/games/match3/rules/moves/MoveSearch.h"

namespace tessarine::test {

using namespace viewer::match3;

BoardPlayer::BoardPlayer(PlayedGame& game, const Variant& variant, const viewer::GData& params, Look look)
    : m_game(game), m_board(variant), m_look(std::move(look)) {
    m_board.setRules(Rules::read(params, variant));
    const int columns = params.getInt("cols");
    // The width alone sets the pitch in both directions: 400 wide with 8 columns gives cells of 50
    // by 50.
    const float pitch = params.getFloat("w") / static_cast<float>(columns);
    m_board.layOut(Grid(columns, params.getInt("rows"), {pitch, pitch},
                        params.getBool("fieldForm") ? Grid::Form::Hexagonal : Grid::Form::Square));
}

QList<int> BoardPlayer::look() {
    QList<int> seen;
    EXPECT_TRUE(m_game.awaitPicture([&](const QImage& shown) {
        // The first picture is compared with an empty list and so is not accepted unless a second
        // one agrees. A board without a single known colour is refused too.
        const QList<int> before = std::exchange(seen, read(shown));
        return seen == before && seen.count(-1) < seen.size();
    }));
    return seen;
}

void BoardPlayer::move(const Wish& isWanted) {
    const QImage shown = m_game.picture();
    const QList<int> seen = read(shown);
    std::vector<int> cells(seen.size());
    // Fills the list with the cell indices and the copied board with the numbers seen, in one go.
    for (int cell = 0; cell < seen.size(); ++cell)
        m_board.token(cells[cell] = cell).number = seen[cell];
    m_random.shuffle(cells);
    // Being stable, the partition keeps the random order within the wanted cells and within the
    // rest.
    if (isWanted)
        std::stable_partition(cells.begin(), cells.end(), [&](int cell) { return isWanted(shown, placeOf(cell)); });
    MoveSearch search(m_board);
    // The search stops at the first cell that has a match, and its move is the one left in the
    // search object.
    if (std::ranges::none_of(cells, [&](int cell) { return search.findMatchFrom(cell); }) || search.move().empty())
        return;
    QList<QPoint> path;
    for (const int cell : search.move())
        path << placeOf(cell);
    m_game.sweep(path);
}

bool BoardPlayer::playUntil(const std::function<bool()>& isOver, const Wish& isWanted) {
    // Some boards take moves in the midst of a cascade, but see the end only at rest. On a slow machine they come to
    // rest in a pause alone.
    constexpr int kPauses = 16;
    constexpr int kTurnsBetween = 25;
    constexpr int kFirstPauseMs = 1000;
    // The pauses grow from 1 to 16 seconds, so a board that does not end costs at most 400 turns
    // and 136 seconds of pauses.
    for (int pause = 1; pause <= kPauses; ++pause) {
        for (int turn = 0; turn < kTurnsBetween; ++turn) {
            if (isOver())
                return true;
            move(isWanted);
        }
        if (waitUntil(isOver, pause * kFirstPauseMs))
            return true;
    }
    return false;
}

QPoint BoardPlayer::placeOf(int cell) const {
    return m_look.firstCell + QPointF(m_board.grid[cell].home.x, m_board.grid[cell].home.y).toPoint();
}

QList<int> BoardPlayer::read(const QImage& shown) const {
    QList<int> numbers;
    for (int cell = 0; cell < m_board.grid.size(); ++cell) {
        const QPoint place = placeOf(cell) + m_look.spot;
        const auto found = std::ranges::find_if(m_look.colours, [&](const QColor& colour) {
            return shown.valid(place) && PlayedGame::isNear(shown.pixelColor(place), colour);
        });
        // The position of the first near colour is the number, so the third colour reads as 2. A
        // place outside the picture reads as -1.
        numbers += found != m_look.colours.end() ? static_cast<int>(found - m_look.colours.begin()) : -1;
    }
    return numbers;
}

} // namespace tessarine::test
