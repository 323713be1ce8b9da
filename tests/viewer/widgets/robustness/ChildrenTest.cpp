/*
 * Checks, for the factory's tags one after another, that a press on a child lands where the child
 * is drawn. A Marker inside a turned and unevenly scaled parent keeps the point where it is drawn;
 * the test presses there and expects the event to carry the Marker's own x and y. Drawing must
 * therefore come before pressing, so a step precedes the press in each state.
 */
#include "tests/support/viewer/SceneRig.h"

#include <gmock/gmock.h>

namespace tessarine::viewer {
namespace {

using namespace test;

/// Notes where on the screen its position is drawn, and where it is pressed.
class Marker : public GObject {
public:
    static constexpr ClassInfo kClass{"Marker", "marker", TypeCode::Any};
    using GObject::GObject;
    const ClassInfo& classInfo() const override { return kClass; }

    void draw(IGRender& render) override {
        const IGVector3 place = render.transformPoint({x, y, 0});
        drawn = GVec2f{place.x, place.y};
    }
    bool mouseDn(const PointerEvent& event) override {
        pressed = event.pos;
        // The press is noted but not taken, so the parent handles it as if the child had let it
        // through.
        return false;
    }

    std::optional<GVec2f> drawn;
    std::optional<GVec2f> pressed;
};

/// Not every class shows its children or lets presses through to them, and some do only in one of their states.
TEST(EveryClass, PassesAPressOnToAChildWhereThatIsDrawn) {
    for (const std::string& tag : SceneRig().engine().factory.tags()) {
        SceneRig rig;
        rig.log.on = false;
        rig.media.addImage(1, 160, 160, {.px = 8, .py = 8});
        rig.engine().factory.Register<Marker>();
        rig.load("<obj id='1' type='" + tag +
                 "' x='100' y='50' ang='90' sx='2' sy='3' w='60' h='60' res='1'>"
                 "<obj id='2' type='marker' x='7' y='5'/></obj>");
        std::vector<std::string_view> states{""};
        std::ranges::copy(rig.engine().objects.at(1)->stateNames(), std::back_inserter(states));
        for (const std::string_view state : states) {
            // Objects are looked up again by id after states and presses, since either may have
            // removed them.
            if (GObject* subject = rig.engine().objects.at(1); subject && !state.empty())
                subject->state(state);
            rig.step();
            auto* marker = rig.engine().getObject<Marker>(2);
            if (!marker || !marker->drawn)
                continue;
            rig.press(marker->drawn->x, marker->drawn->y);
            if (marker = rig.engine().getObject<Marker>(2); marker && marker->pressed) {
                EXPECT_NEAR(marker->pressed->x, marker->x, 0.01) << tag << ' ' << state;
                EXPECT_NEAR(marker->pressed->y, marker->y, 0.01) << tag << ' ' << state;
            }
            // The next state must not begin with a press still held.
            rig.release(0, 0);
        }
    }
}

} // namespace
} // namespace tessarine::viewer
