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
    int enterNamedState(std::string_view, GObject*) override {
        seen = {"clicked " + std::to_string(parent()->as<NumberedRow>()->shown)};
        return 0;
    }

private:
    [[nodiscard]] std::string note() const {
        return std::to_string(parent()->as<NumberedRow>()->shown) + std::string(getObject(3)->getStateName());
    }
};

TEST(RowTemplate, OnlyTheTouchedRowLooksPressedAndGetsTheClick) {
    // No finger is quite still.
    for (const float drift : {0.0F, 25.0F}) {
        SceneRig rig;
        rig.engine().factory.Register<NumberedRow>();
        rig.engine().factory.Register<Witness>();
        rig.load(R"(<obj id="1" type="table" w="100" h="150" rows="4" rShw="3" dx="0" dy="0" dxC="0" dyC="0"/>
            <obj id="2" type="numbered" x="400" y="400" sx="3" button="3">
                <obj id="3" type="button" x="-20" y="-20" w="40" h="40" state="up"><nst obj="4" st="note"/></obj>
                <obj id="4" type="witness"/></obj>)");
        for (int row = 0; row < 4; ++row)
            rig.object<GTable>(1).addObjectCell(rig.object(2), true);
        std::vector<std::string>& seen = rig.object<Witness>(4).seen;
        rig.step();
        EXPECT_THAT(std::exchange(seen, {}), ElementsAre("0up", "1up", "2up"));

        rig.press(55, 80);
        rig.step();
        EXPECT_THAT(seen, ElementsAre("0up", "1dn", "2up"));
        rig.dragTo(55, 80 - drift);
        rig.release(55, 80 - drift);
        EXPECT_THAT(seen, ElementsAre("clicked 1"));
        EXPECT_FALSE(rig.object(2).visible);
    }
}

} // namespace

} // namespace tessarine::viewer
