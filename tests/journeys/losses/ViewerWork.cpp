/*
 * Turns playing a tiny game into work whose number is the player's score. The constructor lays out
 * a game folder, `open` plays it until the first screen's colour shows, and `editAndSave` scores
 * once and waits for the second screen. `storedNumbers` then reads the score back from the options
 * file, so it tells what reached the disk and not what the game shows.
 */
#include "tests/journeys/losses/GameWork.h"

#include "common/formats/Scrambling.h"
#include "common/formats/xml/XmlText.h"
#include "tests/support/media/SmallestGame.h"

namespace tessarine::test {

namespace {

/// A click on the first screen scores a point for the player. Each change of screen saves, and so does the end.
constexpr char kLayout[] = R"(<layout>
    <stages>
        <stg id="3" x="0" y="0" w="800" h="600">
            <obj id="4" type="options"/>
            <obj id="5" type="machine" x="0" y="0" w="800" h="600">
                <st id="idle"><click go="score"/></st>
                <st id="score"><set obj="4" par="p.score" op="+" val="1"/><init scr="2"/></st>
            </obj>
        </stg>
    </stages>
    <screens>
        <scr id="1" nm="first" w="800" h="600" c="ff203040" save="0"><stg id="3"/></scr>
        <scr id="2" nm="second" w="800" h="600" c="ff008000" save="0"/>
    </screens>
</layout>)";

class Playing : public GameWork {
public:
    Playing() {
        for (const auto& [name, bytes] : smallestGameFiles())
            m_game.write(QString::fromStdString(name), QByteArray::fromStdString(bytes));
        // Written after the loop, so it takes the place of any layout.xml among the files above.
        m_game.write("layout.xml", kLayout);
    }

    QList<int> storedNumbers() const override {
        const std::string text = unscrambled(readFile(toPath(folder() + "/options.xml")).valueOr({}));
        const auto options = parseXml(QByteArray::fromStdString(text));
        // -1 stands for options that are no XML. The clicks only add to the score, so they can't
        // lead to it.
        return {options ? options->ensureChild("p0").intAttribute("score") : -1};
    }

    bool open() override {
        return play(m_game.path(), [](QRgb seen) { return seen == kFirstScreenColor; });
    }

    void editAndSave() override {
        // The second screen has no stage to click, so one `open` is good for one point.
        click({400, 300});
        await([this] { return colourAt({400, 300}) == kSecondScreenColor; });
    }

    bool complains() const override { return m_program->output().contains("saving XML file"); }
    // No box has to be answered here, because leaving the game is itself a save.
    void saveAgain() override { EXPECT_EQ(quit(), 0); }

private:
    QtTemporaryFolder m_game;
};

} // namespace

std::unique_ptr<Work> playing() {
    return std::make_unique<Playing>();
}

} // namespace tessarine::test
