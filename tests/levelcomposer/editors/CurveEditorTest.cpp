/*
 * Plays mouse, wheel and key events on the curve view of an open "animation" editor and checks
 * what they do to the stored knots. The fixture speaks in graph units: at() turns a time and value
 * into a pixel through the view's own viewport, and knots() reads the result from the object's
 * data, not from the view. The last two tests open no editor: one drives a view of its own, the
 * other calls the viewport and the curve directly.
 */
#include "tests/support/editors/EditorsRig.h"

#include "levelcomposer/editors/curves/SplineDisplayerWidget.h"
#include "tests/support/panels/PanelRig.h"

#include <QApplication>
#include <QComboBox>
#include <QTest>

namespace tessarine::level {
namespace {

struct CurveEditor : testing::Test, test::EditorsRig {
    void open(const QByteArray& knots = {}) {
        createSample({"animation"});
        if (!knots.isEmpty())
            setXml("animation", "<offset_x>" + knots + "</offset_x>");
        openEditor("animation");
    }

    [[nodiscard]] SplineDisplayerWidget& view() const { return widget<SplineDisplayerWidget>(); }
    [[nodiscard]] QComboBox& easing() const { return widget<QComboBox>("comboBox"); }
    // Rounds to a whole pixel, so an event can land slightly off the point asked for. Panning and
    // zooming change the result, so it has to be taken anew after them.
    [[nodiscard]] QPoint at(GraphPoint point) const { return view().curveViewport().toPixel(point).toPoint(); }
    void click(Qt::MouseButton button, GraphPoint point) const { QTest::mouseClick(&view(), button, {}, at(point)); }
    void drag(Qt::MouseButton button, QPoint from, QPoint to) const {
        test::sendMouse(view(), QEvent::MouseButtonPress, from, button);
        test::sendMouse(view(), QEvent::MouseMove, to, button);
        test::sendMouse(view(), QEvent::MouseButtonRelease, to, button);
    }
    /// Each as its two times and its easing.
    [[nodiscard]] QString knots() const {
        QStringList texts;
        for (const SpecialBlock* knot : dataOf("animation").children({{"offset_x", 0}}, "knot")) {
            const PropertyList& pairs = knot->pairs;
            texts << pairs.value("start_time_percent") + '-' + pairs.value("end_time_percent") + ':' +
                         pairs.value("easing_type");
        }
        return texts.join(' ');
    }
};

TEST_F(CurveEditor, PointsAreAddedDraggedAndDeleted) {
    open();
    EXPECT_EQ(view().curve().size(), 2);
    click(Qt::LeftButton, {100, 0});
    QTest::keyClick(&easing(), Qt::Key_End);
    click(Qt::RightButton, {30.5, 500});
    click(Qt::RightButton, {70.5, 900});
    // An easing belongs to the knot that ends at the selected point. The point just added at 70
    // ends 30-70, which gets 1; the point at 100, selected earlier, gave the last knot its 4.
    QTest::keyClick(&easing(), Qt::Key_Down);
    EXPECT_EQ(knots(), "0-30:0 30-70:1 70-100:4");

    // Time 90 lies beyond the neighbour at 70, so the point stops at 69, one whole step before it,
    // while its value still follows to about 200.
    drag(Qt::LeftButton, at({30, 500}), at({90, 200}));
    EXPECT_EQ(knots(), "0-69:0 69-70:1 70-100:4");
    const SpecialAddress first{{"offset_x", 0}, {"knot", 0}};
    EXPECT_NEAR(dataOf("animation").value(first, "end_value").toDouble(), 200, 10);

    // A right click on an inner point deletes it, and 69-70 and 70-100 become 69-100 with the
    // later easing. The end point stays, and a click past 100 adds nothing.
    click(Qt::RightButton, {70, 900});
    click(Qt::RightButton, {100, 0});
    click(Qt::RightButton, {105, 600});
    click(Qt::LeftButton, {0, 0});
    EXPECT_FALSE(easing().isEnabled());
    reopen();
    EXPECT_EQ(knots(), "0-69:0 69-100:4");
}

TEST_F(CurveEditor, APointCloseToAnotherGetsAWholeTimeOfItsOwnAndTheSelection) {
    open(R"(<knot end_time_percent="30"/><knot start_time_percent="30"/>)");
    // Time 30 is taken, so the new point goes to 31, index 2 among 0, 30, 31 and 100. The next
    // click finds no whole time free between 30 and 31 and adds nothing.
    click(Qt::RightButton, {30.5, 900});
    EXPECT_EQ(view().selectedKnot(), 2);
    click(Qt::RightButton, {30.5, 400});
    EXPECT_EQ(knots(), "0-30:0 30-31:0 31-100:0");
    drag(Qt::LeftButton, at({31, 900}), at({30.5, 900}));
    EXPECT_EQ(knots(), "0-30:0 30-31:0 31-100:0");
}

TEST_F(CurveEditor, TheWheelScalesAndTheMiddleButtonPans) {
    open();
    const QPoint before = at({0, 0});
    drag(Qt::MiddleButton, {50, 50}, {80, 20});
    EXPECT_EQ(at({0, 0}).x(), before.x());
    EXPECT_LT(at({0, 0}).y(), before.y());
    // The second pass starts from the scale of 16 that the first one leaves.
    for (const auto& [delta, turns, scale] : {std::tuple(-120, 1, 16.F), std::tuple(120, 32, 0.1F)}) {
        for (int turn = 0; turn < turns; ++turn) {
            QWheelEvent wheel(before, before, {}, {0, delta}, {}, {}, Qt::NoScrollPhase, false);
            QApplication::sendEvent(&view(), &wheel);
        }
        EXPECT_EQ(view().curveViewport().valueScale(), scale);
    }
}

TEST_F(CurveEditor, KnotsInDisorderAreShownSortedAndEditedAsShown) {
    open(
        R"(<knot start_time_percent="60" easing_type="2"/><knot start_time_percent="x" begin_value="nan" easing_type="1"/>
            <knot start_time_percent="60" easing_type="3" end_time_percent="1e30" end_value="3e38"/>)");
    // The unreadable start counts as 0 and the two knots at 60 share one point, so the points are
    // 0, 60 and the end.
    EXPECT_EQ(view().curve().size(), 3);
    EXPECT_LT(view().curveViewport().line(view().curve()).size(), 1500u);
    click(Qt::LeftButton, {60, 0});
    EXPECT_EQ(easing().currentText(), "Ease in");
    EXPECT_TRUE(knots().startsWith("60-100:2"));
    // The first edit rewrites the knots as shown: sorted, with one knot from 60 that keeps the
    // easing 2 of the first of the two, and the end 1e30 cut to 2147483647.
    click(Qt::RightButton, {20.5, 700});
    EXPECT_EQ(knots(), "0-20:0 20-60:1 60-2147483647:2");
}

TEST_F(CurveEditor, AViewKeepsTheEditsOfEachOfItsCurvesAndGivesAllOneType) {
    SplineDisplayerWidget several(true);
    several.setCurveType(GraphCurveType::Cubic);
    several.setCurves({{.points = {{0, 0}, {100, 0}}}, {.points = {{0, 9}}}});
    several.resize(400, 400);
    several.show();
    QTest::mouseClick(&several, Qt::RightButton, {}, {200, 100});
    several.showCurve(1);
    EXPECT_EQ(several.curve().size(), 1);
    EXPECT_EQ(several.curve().type, GraphCurveType::Cubic);
    EXPECT_EQ(several.selectedKnot(), kNoPoint);
    several.showCurve(0);
    // An index of -1 leaves the curve shown before in place, with the point that the click added.
    several.showCurve(-1);
    EXPECT_EQ(several.curve().size(), 3);
    several.setCurves({});
    EXPECT_EQ(several.curve().size(), 0);
}

TEST(CurveViewport, InPlainUnitsBothAxesZoomAndPanAndTimeHasNoEnd) {
    CurveViewport plain(CurveUnits::Plain);
    plain.setSize({200, 200});
    EXPECT_EQ(plain.toPoint({200, 0}), (GraphPoint{135, 123}));
    plain.pan({100, 10});
    plain.turnWheel(-1);
    EXPECT_EQ(plain.toPoint({200, 0}), (GraphPoint{108, 129}));
    EXPECT_EQ(plain.gridTimes(), (std::vector<float>{-40, -20, 0, 20, 40, 60, 80, 100}));

    GraphCurve curve{.points = {{0, 0}, {50, 0}}};
    curve.movePoint(1, {400, 1}, plain.lastTime());
    EXPECT_EQ(curve.points.back(), (GraphPoint{400, 1}));
}

} // namespace
} // namespace tessarine::level
