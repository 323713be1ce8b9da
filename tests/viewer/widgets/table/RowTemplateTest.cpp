/*
 * Checks that a table can draw and click several rows through one shared row template. The same
 * object is added as the cell of all four rows, so what it holds at a given moment belongs to the
 * row filled last. The witness inside it therefore writes down the row and the button's state at
 * each draw, and the button reports a click by switching the witness to another state. The tests
 * read that list after the steps and touches.
 */
#include "viewer/widgets/table/lists/RowTemplate.h"
#include "tests/support/viewer/SceneRig.h"
#include "viewer/widgets/basic/GButton.h"
#include "viewer/widgets/table/GTable.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;
using namespace testing;

/// Remembers the row that it shows.
class NumberedRow : public RowTemplate {
public:
    static constexpr ClassInfo kClass{"NumberedRow", "numbered", TypeCode::Any};
    using RowTemplate::RowTemplate;

    int shown = -1;

protected:
    void fill(int row) override { shown = row; }
    std::vector<std::string_view> rowButtons() const override { return {"button"}; }
};

/// Notes the row and the state of the button whenever it is drawn, and the row when it is switched.
class Witness : public GObject {
public:
    static constexpr ClassInfo kClass{"Witness", "witness", TypeCode::Any};
    using GObject::GObject;

    void draw(IGRender&) override { seen.push_back(note()); }
    std::vector<std::string> seen;

protected:
    // The whole list is replaced, so draws noted before the click are gone and later ones follow
    // it. The click is thus the first entry, which the tests rely on.
    int enterNamedState(std::string_view, GObject*) override {
        seen = {"clicked " + std::to_string(parent()->as<NumberedRow>()->shown)};
        return 0;
    }

private:
    [[nodiscard]] std::string note() const {
        return std::to_string(parent()->as<NumberedRow>()->shown) + std::string(getObject(3)->getStateName());
    }
};

/// The table 1 with four rows, of which three are in view.
class RowsRig : public SceneRig {
public:
    explicit RowsRig(const std::string& button = {}, const std::string& above = {}) {
        engine().factory.Register<NumberedRow>();
        engine().factory.Register<Witness>();
        // Three rows share a height of 150, so each is 50 high and a touch at y 80 falls into row
        // 1.
        load(R"(<obj id="1" type="table" w="100" h="150" rows="4" rShw="3" dx="0" dy="0" dxC="0" dyC="0"/>
            <obj id="2" type="numbered" x="400" y="400" sx="3" button="3">
                <obj id="3" type="button" x="-20" y="-20" w="40" h="40" state="up" )" +
             button + R"(><nst obj="4" st="note"/></obj><obj id="4" type="witness"/></obj>)" + above);
        for (int row = 0; row < 4; ++row)
            object<GTable>(1).addObjectCell(object(2), true);
    }

    std::vector<std::string>& seen() { return object<Witness>(4).seen; }
};

TEST(RowTemplate, OnlyTheTouchedRowLooksPressedAndGetsTheClick) {
    // No finger is quite still.
    for (const float drift : {0.0F, 25.0F}) {
        RowsRig rig;
        std::vector<std::string>& seen = rig.seen();
        rig.step();
        EXPECT_THAT(std::exchange(seen, {}), ElementsAre("0up", "1up", "2up"));

        rig.press(55, 80);
        rig.step();
        EXPECT_THAT(seen, ElementsAre("0up", "1dn", "2up"));
        // From y 80 a drift of 25 ends at 55, still inside row 1, which spans 50 to 100.
        rig.dragTo(55, 80 - drift);
        rig.release(55, 80 - drift);
        EXPECT_THAT(seen, ElementsAre("clicked 1"));
        EXPECT_FALSE(rig.object(2).visible);
    }
}

TEST(RowTemplate, AButtonActsOnATapInItsRowAndOnNoneAboveIt) {
    RowsRig rig(R"(tpR="1")",
                R"(<obj id="5" type="button" vis="0" w="100" h="150"><chg obj="5" par="vis" val="0"/></obj>)");
    const auto tapped = [&] {
        rig.click(55, 80);
        rig.step(600);
        return !rig.seen().empty() && rig.seen().front() == "clicked 1";
    };
    rig.step();
    // Object 5 is still hidden here. Once shown it covers the table, takes the second tap and
    // hides itself.
    EXPECT_TRUE(tapped());
    rig.seen().clear();
    rig.object(5).setParam("vis", "1");
    EXPECT_FALSE(tapped());
    EXPECT_FALSE(rig.object(5).visible);
}

} // namespace

} // namespace tessarine::viewer
