#pragma once

#include "tests/support/viewer/SceneRig.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/hiddenobject/hint/GHiddenHint.h"
#include "viewer/games/hiddenobject/list/GHiddenList.h"
#include "viewer/games/hiddenobject/object/GHiddenObject.h"
#include "viewer/media/resources/GResTxt.h"

#include <gmock/gmock.h>

namespace tessarine::test {

/// A scene with options, a table and a list, whose outcomes two machines count.
///
/// The text rows 1 to 3 are "key", "cup" and "hat". Each has a sentence, the icon 10 + row and the found icon 20 + row.
class HiddenRig : public SceneRig {
public:
    static constexpr int kList = 1;
    static constexpr int kTable = 2;
    static constexpr int kWon = 3;
    static constexpr int kLost = 4;
    static constexpr int kHint = 6;
    static constexpr int kTimer = 7;
    static constexpr int kPicture = 1;

    HiddenRig() {
        media.addImage(kPicture, 20, 20, {.px = 10, .py = 10});
        media.addImage(2, 20, 20, {.px = 10, .py = 10, .frames = 3});
        std::string rows;
        for (int row = 0; const char* word : {"key", "cup", "hat"}) {
            ++row;
            rows += viewer::formatText(
                R"(<t iid="%d" rid="%d,%d" tps="1,2"><l n="en"><c n="0" v="%s"/><c n="1" v="a lost %s"/></l></t>)", row,
                10 + row, 20 + row, word, word);
            media.addImage(10 + row, 16, 16);
            media.addImage(20 + row, 16, 16);
        }
        project.write("words.xml", R"(<p iid="9"><ts>)" + rows + "</ts></p>");
        EXPECT_TRUE(m_texts.load((project.path() / "words.xml").string()));
        engine().texts = &m_texts;
    }
    ~HiddenRig() { engine().texts = nullptr; }

    /// The object 10 + n lies at (100 n, 100).
    [[nodiscard]] static std::string thing(int n, const std::string& attributes, const std::string& content = {}) {
        return viewer::formatText(
            R"(<obj id="%d" type="hidobj" lst="1" res="1" w="20" h="20" x="%d" y="100" %s>%s</obj>)", 10 + n, 100 * n,
            attributes.c_str(), content.c_str());
    }
    /// The key, the cup and the hat, which are chosen in this order.
    [[nodiscard]] static std::string threeThings() {
        return thing(1, R"(txtID="1" kind="1")") + thing(2, R"(txtID="2" kind="2")") +
               thing(3, R"(txtID="3" kind="3")");
    }

    void play(const std::string& objects, const std::string& listAttributes, const std::string& listContent = {},
              const std::string& stageAttributes = {}) {
        load(R"(<obj id="5" type="options"/><obj id="7" type="timer" y="-50"/>
                <obj id="2" type="table" x="0" y="500" w="400" h="50" cols="8" cShw="4" bystr="1" dx="0" dy="0" )" +
                 tableAttributes + "/>" + tally(kWon) + tally(kLost) + objects + R"(<obj id="1" type="hidlst" )" +
                 listAttributes +
                 R"( table="2" timer="7" vf="1000" game_id="attic">
                <nstOk obj="3" st="count"/><nstOv obj="4" st="count"/>)" +
                 listContent + "</obj>",
             stageAttributes);
    }

    [[nodiscard]] viewer::GHiddenList& list() { return object<viewer::GHiddenList>(kList); }
    [[nodiscard]] viewer::GTable& table() { return object<viewer::GTable>(kTable); }
    [[nodiscard]] viewer::GHiddenObject& thing(int n) { return object<viewer::GHiddenObject>(10 + n); }
    [[nodiscard]] int result(const std::string& name, int kind = 1) {
        return engine().options()->getPlayerInt(viewer::formatText("attic.kind%d.%s", kind, name.c_str()), -1);
    }
    [[nodiscard]] std::vector<std::string> words() {
        std::vector<std::string> all;
        for (int column = 0; const viewer::TableCell* cell = table().getCell(0, column); ++column)
            all.push_back(cell->text.getText());
        return all;
    }
    /// Clicks, and lets enough time pass that the next click is no double one.
    void tapAt(viewer::GVec2f point, int thenMs = 250) {
        click(point.x, point.y);
        step(thenMs);
    }
    void find(int n, int thenMs = 250) { tapAt(thing(n).localToScreen(), thenMs); }
    void miss(int thenMs = 250) { tapAt({700, 300}, thenMs); }

    /// For the table of the next `play`.
    std::string tableAttributes;

private:
    viewer::GResTxt m_texts{media.config, engine().random};
};

} // namespace tessarine::test
