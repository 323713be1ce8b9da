/*
 * Sets up a small scene in which a mini-game can be played by presses, drags and frames, and then
 * asked what it did. The constructor prepares what the scene needs, show() loads it, and the
 * remaining methods drive the game or read its helpers back. Nothing can be told to the game or
 * read from it before show() has run, as each access looks an object up by its id.
 */
#pragma once

#include "tests/support/viewer/SceneRig.h"
#include "viewer/core/options/GOptions.h"
#include "viewer/games/common/Battle.h"
#include "viewer/widgets/basic/displays/GCounter.h"

#include <gmock/gmock.h>

namespace tessarine::test {

/// Writes down the messages that it gets, as digits.
class RecordingBattle : public viewer::GObject, public viewer::IBattle {
public:
    // The second string is the type name that show() writes into the scene, so the two must agree.
    static constexpr viewer::ClassInfo kClass{"GMatchBattle", "recordingbattle", viewer::TypeCode{61}};

    using GObject::GObject;
    Mode mode() const override { return limit; }
    int turnsLeft() const override { return 7; }
    int timeLeftMs() const override { return 12'345; }
    // The digits are joined without a gap: messages 1, 2 and 3 give "123", so tests can compare
    // the end and the length.
    int say(GObject*, viewer::Message message, int) override {
        heard += std::to_string(static_cast<int>(message));
        return 0;
    }

    Mode limit = Mode::Turns;
    std::string heard;
};

/// A scene in which the game has the id 1. Around it stand the options, a battle (40), machines that count how often a
/// group has fired (50 to 57), and counters (60 to 62). The images 1 to 9 are 40 x 40, centred, and have 12 frames.
class MiniGameRig : public SceneRig {
public:
    MiniGameRig() {
        engine().factory.Register<RecordingBattle>();
        for (int image = 1; image <= 9; ++image)
            media.addImage(image, 40, 40, {.px = 20, .py = 20, .frames = 12});
    }

    // The helpers come first in the text, in front of the objects of the test. The random numbers
    // are seeded after loading, so that mixes made from then on repeat from run to run.
    void show(std::string_view objects) {
        std::string around = R"(<obj id="39" type="options"/><obj id="40" type="recordingbattle" passClk="1"/>)";
        for (int id = 50; id <= 57; ++id)
            around += tally(id);
        for (int id = 60; id <= 62; ++id)
            around += viewer::formatText(R"(<obj id="%d" type="counter" max="1000000"/>)", id);
        load(around + std::string(objects));
        engine().random.seed(1);
    }

    void tell(std::string_view state) { object(1).state(state); }
    void clickAt(viewer::GVec2f point) { click(point.x, point.y); }
    void dragBetween(viewer::GVec2f from, viewer::GVec2f to) {
        press(from.x, from.y);
        dragTo((from.x + to.x) / 2, (from.y + to.y) / 2);
        dragTo(to.x, to.y);
        release(to.x, to.y);
    }

    [[nodiscard]] int fired(int id) { return static_cast<int>(object(id).x); }
    [[nodiscard]] int counter(int id) { return object<viewer::GCounter>(id).value; }
    [[nodiscard]] RecordingBattle& battle() { return object<RecordingBattle>(40); }
    [[nodiscard]] viewer::GOptions& options() { return *engine().options(); }
    // Filters a copy and keeps the order of drawing, so back() is the quad drawn last.
    [[nodiscard]] std::vector<DrawnQuad> quadsOf(int image) {
        std::vector<DrawnQuad> quads = media.drawnImages();
        std::erase_if(quads, [image](const DrawnQuad& quad) { return quad.clip != image; });
        return quads;
    }
    [[nodiscard]] bool logged(std::string_view line) const { return log.text.find(line) != std::string::npos; }

    /// Sets any state and points anywhere in an area at any time, also after the screen is left.
    void misuse(viewer::GRectf area) {
        // A fixed seed of its own makes a failing sequence repeatable.
        viewer::Random dice(7);
        const auto anywhere = [&] {
            return viewer::GVec2f{area.x + area.w * dice.unit(), area.y + area.h * dice.unit()};
        };
        const viewer::StateNames names = object(1).stateNames();
        for (int i = 0; i < 1500; ++i) {
            // Of 100 throws, 20 set a state, 30 click, 15 drag, 2 initialise, 1 leaves, 3 start
            // the screen again and 29 let time pass.
            if (const int choice = dice.below(100); choice < 20)
                tell(names[dice.below(static_cast<int>(names.size()))]);
            else if (choice < 50)
                clickAt(anywhere());
            else if (choice < 65)
                dragBetween(anywhere(), anywhere());
            else if (choice < 67)
                object(1).init();
            else if (choice == 67)
                object(1).sayToAll(viewer::Broadcast::Leave);
            else if (choice < 71)
                object(1).parent()->start();
            else
                frame(dice.below(150));
        }
    }
};

} // namespace tessarine::test
