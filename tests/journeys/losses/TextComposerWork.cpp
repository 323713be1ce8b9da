/*
 * Types a number as the only English word of a text file and reads it back from the XML file and
 * the database. Each edit types one more than the XML file holds, so a stored edit can be told
 * from the state before it.
 */
#include "tests/journeys/losses/Work.h"

#include "common/formats/xml/XmlText.h"
#include "tests/support/texts/TextsSamples.h"

namespace tessarine::test {

namespace {

/// The number is the English word of the only text, in "texts.xml" and in "texts.db".
class WritingTexts : public Work {
public:
    WritingTexts() {
        m_folder.write("texts.xml",
                       textsFileWith(R"(<t n="Count" d="texts.xml/" iid="0"><l n="en"><c n="0" v="0"/></l></t>)"));
        startHub();
    }

    QString folder() const override { return m_folder.path(); }

    QList<int> storedNumbers() const override {
        const auto texts = readXmlFile(m_folder / "texts.xml");
        // An unreadable XML file gives -1, which is neither the old number nor the new one. A
        // missing database row gives 0.
        return {texts ? (*texts)->ensureChild("ts").ensureChild("t").ensureChild("l").ensureChild("c").intAttribute("v")
                      : -1,
                rowsOf(m_folder / "texts.db", "SELECT Word FROM Text_LangLocalization").value(0).toInt()};
    }

    bool open() override {
        return start(Program::TextComposer, {m_folder / "texts.xml", "-1", "0", "id=0"}, "^Text Composer.*texts.xml");
    }

    void editAndSave() override {
        const QString word = QString::number(storedNumbers().first() + 1);
        click(kEnglishWord);
        // Selects the whole old word, so that typing replaces it.
        press("F2 ctrl+a");
        m_display.type(word);
        press("Return ctrl+s");
    }

    void saveAgain() override {
        // The message has to be closed first, or it would receive the keys meant for the main
        // window.
        acceptBox();
        press("ctrl+s");
    }

private:
    static constexpr QPoint kEnglishWord{416, 173};

    QtTemporaryFolder m_folder;
};

} // namespace

std::unique_ptr<Work> writingTexts() {
    return std::make_unique<WritingTexts>();
}

} // namespace tessarine::test
