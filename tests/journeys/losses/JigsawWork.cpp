#include "tests/journeys/losses/JigsawWork.h"

#include "tests/journeys/losses/GameWork.h"
#include "tests/support/media/SmallestGame.h"

#include <QDir>

namespace tessarine::test {

using viewer::jigsaw::PuzzleBoard;
using viewer::jigsaw::PuzzleSave;

namespace {

constexpr int kPieces = 4;
constexpr int kPicture = 1;

/// The picture is 512 by 512 in the middle of the window, and cut into four upright strips.
constexpr char kLayout[] = R"(<layout>
    <stages>
        <stg id="3" x="0" y="0" w="800" h="600">
            <obj id="5" type="puzzle" x="144" y="44" sx="8" sy="8" res="1" cols="4" rows="1" g="0" count="6"/>
            <obj id="6" type="counter" x="-500" max="1000000"/>
        </stg>
    </stages>
    <screens><scr id="1" nm="first" w="800" h="600" c="ff000000" save="0"><stg id="3"/></scr></screens>
</layout>)";

/// The middle of a place in the window.
QPoint placeOf(int slot) {
    return {144 + 64 + 128 * slot, 300};
}

/// Exchanges the same two pieces over and over. Neither ever comes home, where it could not be moved any more.
class SolvingJigsaw : public GameWork {
public:
    SolvingJigsaw() {
        for (const auto& [name, bytes] : smallestGameFiles())
            m_game.write(QString::fromStdString(name), QByteArray::fromStdString(bytes));
        m_game.write("layout.xml", kLayout);
        viewer::Bitmap picture = filledBitmap(64, 64, viewer::kWhite);
        for (int x = 0; x < 64; ++x) {
            for (int y = 0; y < 64; ++y)
                picture.pixel(x, y)[0] = static_cast<std::uint8_t>(60 * (x / 16));
        }
        m_game.write("imgs/pics/logo.png", QByteArray::fromStdString(encodePng(picture)));

        PuzzleSave begun{PuzzleBoard(kPieces, 1)};
        begun.board.swapCells({0, 0}, {2, 0});
        begun.board.swapCells({1, 0}, {3, 0});
        m_file = folder() + '/' + QString::fromStdString(PuzzleSave::fileName(kPicture, begun.board, 0));
        EXPECT_TRUE(QDir().mkpath(folder()) && writeFile(m_file, QByteArray::fromStdString(begun.encode())));
    }

    QList<int> storedNumbers() const override {
        const std::optional<PuzzleSave> saved = jigsawIn(readFile(m_file).valueOr({}));
        return {saved ? saved->moves : -1};
    }

    bool open() override {
        return play(m_game.path(), [](QRgb seen) { return qGreen(seen) == 255; });
    }

    void editAndSave() override {
        const QRgb before = colourAt(placeOf(0));
        click(placeOf(0));
        click(placeOf(1));
        await([&] { return colourAt(placeOf(0)) != before; });
    }

    bool complains() const override { return m_program->output().contains("The puzzle cannot be saved"); }
    /// A piece that is let go in its own place again is no move, but also saves.
    void saveAgain() override { drag(placeOf(0), placeOf(0) + QPoint(0, 120)); }

private:
    QtTemporaryFolder m_game;
    QString m_file;
};

} // namespace

std::optional<PuzzleSave> jigsawIn(const QByteArray& bytes) {
    return PuzzleSave::decode(bytes.toStdString(), PuzzleBoard(kPieces, 1));
}

std::unique_ptr<Work> solvingJigsaw() {
    return std::make_unique<SolvingJigsaw>();
}

} // namespace tessarine::test
