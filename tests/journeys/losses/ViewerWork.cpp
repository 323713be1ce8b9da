#include "tests/journeys/losses/Work.h"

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

class Playing : public Work {
public:
    Playing() {
        for (const auto& [name, bytes] : smallestGameFiles())
            m_game.write(QString::fromStdString(name), QByteArray::fromStdString(bytes));
        m_game.write("layout.xml", kLayout);
    }

    QString folder() const override { return m_installation.homeFolder() + "/data/Tarvelmont/Viewer"; }

    QList<int> storedNumbers() const override {
        const std::string text = unscrambled(readFile(toPath(folder() + "/options.xml")).valueOr({}));
        const auto options = parseXml(QByteArray::fromStdString(text));
        return {options ? options->ensureChild("p0").intAttribute("score") : -1};
    }

    bool open() override {
        m_title = "^Tessarine Game Viewer$";
        m_program = &m_installation.start(Program::Viewer, {}, m_game.path());
        return awaitScreen(kFirstScreenColor);
    }

    void editAndSave() override {
        click({400, 300});
        awaitScreen(kSecondScreenColor);
    }

    bool complains() const override { return m_program->output().contains("saving XML file"); }
    void saveAgain() override { EXPECT_EQ(quit(), 0); }

    int quit() const override {
        m_program->process().terminate();
        return m_program->awaitExit();
    }

private:
    bool awaitScreen(QRgb colour) const {
        // The window is in the middle of the screen.
        return await([&] {
            const QImage screen = m_display.screenshot();
            return screen.pixel(screen.rect().center()) == colour;
        });
    }

    QtTemporaryFolder m_game;
};

} // namespace

std::unique_ptr<Work> playing() {
    return std::make_unique<Playing>();
}

} // namespace tessarine::test
