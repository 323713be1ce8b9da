/*
 * Turns a puzzle's state into the bytes of a ".puz" file and back, and builds and parses the names
 * of such files. The bytes are a mark, four numbers, one record for each piece and, for a battle
 * with a limit, two numbers more. The length thus follows from the shape and the limit alone, and
 * decode() relies on that before it reads at fixed offsets. encode() and decode() must keep the
 * same layout, as must fileName() and playerOf().
 */
#include "viewer/games/jigsaw/PuzzleSave.h"

#include "common/formats/LittleEndian.h"
#include "viewer/base/Text.h"

#include <algorithm>

namespace tessarine::viewer::jigsaw {
namespace {

// Part of the header's size, 5 + 4 * 4 = 21 bytes. Files that begin with anything else are
// refused.
constexpr std::string_view kMagic = "puz02";
constexpr std::string_view kEnding = ".puz";
constexpr std::size_t kNumberSize = 4;
constexpr std::size_t kHeaderSize = kMagic.size() + 4 * kNumberSize;
/// The home's row and column, the slot's row and column, the step, and a byte that is 0 for the hole.
constexpr std::size_t kRecordSize = 5 * kNumberSize + 1;
/// The battle's limit and its mode.
constexpr std::size_t kLimitSize = 2 * kNumberSize;

void append(std::string& bytes, std::initializer_list<int> numbers) {
    for (const int number : numbers) {
        bytes.resize(bytes.size() + kNumberSize);
        // Negative numbers survive the cast: -1 is written as four bytes of 255, and numberAt()
        // turns them back into -1.
        writeLittleEndian32(bytes, bytes.size() - kNumberSize, static_cast<std::uint32_t>(number));
    }
}

int numberAt(std::string_view bytes, std::size_t index) {
    return static_cast<int>(readLittleEndian32(bytes, index * kNumberSize));
}

} // namespace

std::string PuzzleSave::fileName(int picture, const PuzzleBoard& board, int player, int fight) {
    // Picture 12 with 3 rows, 4 columns, no turns and no hole gives "p12_3_4_0_0.puz", and for
    // player 2 in fight 5 "p12_3_4_0_0_2_f5.puz". In a fight player 0 is written too, which keeps
    // the player's part in its place for playerOf().
    std::string name =
        formatText("p%d_%d_%d_%d_%d", picture, board.pieces.rows(), board.pieces.cols(), board.rots(), board.hasHole());
    // The first player's have kept the name from when all shared one.
    if (player > 0 || fight > 0)
        name += formatText("_%d", player);
    if (fight > 0)
        name += formatText("_f%d", fight);
    return name.append(kEnding);
}

std::optional<int> PuzzleSave::playerOf(const std::string& fileName) {
    constexpr std::size_t kOfBoard = 5;
    const auto parts = strTok(fileName, "_.");
    if (!fileName.starts_with('p') || !fileName.ends_with(kEnding) || parts.size() <= kOfBoard)
        return std::nullopt;
    // Six parts are the five of the board and the ending, which means player 0. With more, the
    // sixth is the player.
    return parts.size() > kOfBoard + 1 ? toInt(parts[kOfBoard]) : 0;
}

std::size_t PuzzleSave::largestFile(const PuzzleBoard& board) {
    // For 12 pieces this is 21 + 12 * 21 + 8 = 281 bytes, or 273 in a file without a limit.
    return kHeaderSize + kRecordSize * static_cast<std::size_t>(board.pieces.count()) + kLimitSize;
}

std::string PuzzleSave::encode() const {
    std::string bytes(kMagic);
    append(bytes, {time, moves, hints, placements});
    for (int i = 0; i < board.pieces.count(); ++i) {
        const GridPos slot = board.pieces.positionOf(i);
        const Piece& piece = board.pieces[slot];
        append(bytes, {piece.home.row, piece.home.col, slot.row, slot.col, piece.step});
        bytes += board.isHole(piece) ? '\0' : '\1';
    }
    if (limit.left != IBattle::kNoLimit)
        append(bytes, {limit.left, static_cast<int>(limit.mode)});
    return bytes;
}

std::optional<PuzzleSave> PuzzleSave::decode(std::string_view bytes, const PuzzleBoard& shape) {
    const bool hasLimit = bytes.size() == largestFile(shape);
    // Only the two exact lengths pass, so every read below stays within the bytes.
    if ((!hasLimit && bytes.size() + kLimitSize != largestFile(shape)) || !bytes.starts_with(kMagic))
        return std::nullopt;
    const std::string_view header = bytes.substr(kMagic.size());
    PuzzleSave save{shape, numberAt(header, 0), numberAt(header, 1), numberAt(header, 2), numberAt(header, 3)};
    CellGrid<char> seen(shape.pieces.cols(), shape.pieces.rows());
    bytes.remove_prefix(kHeaderSize);
    // The slot in a record is not read back. A piece's slot follows from the record's place in the
    // file, so this order must match that of encode().
    for (Piece& piece : save.board.pieces) {
        // The file has the row before the column, and the position takes the column first.
        piece = {{numberAt(bytes, 1), numberAt(bytes, 0)}, numberAt(bytes, 4)};
        const bool isMissing = bytes[kRecordSize - 1] == 0;
        // The range is checked before the home is used as an index. As there are as many records
        // as cells, refusing repeats means that each piece occurs once. With 4 steps 0 to 3 are
        // valid, and without turning only 0.
        if (!seen.contains(piece.home) || std::exchange(seen[piece.home], true) || piece.step < 0 ||
            piece.step >= std::max(shape.rots(), 1) || isMissing != shape.isHole(piece))
            return std::nullopt;
        bytes.remove_prefix(kRecordSize);
    }
    if (hasLimit)
        save.limit = {numberAt(bytes, 0), static_cast<IBattle::Mode>(numberAt(bytes, 1))};
    return save;
}

} // namespace tessarine::viewer::jigsaw
