/*
 * Writes the input as a small project, starts the whole game on it and plays it with a fixed
 * script of pointer, wheel, key and text events. After the first round it drives the subject
 * objects through their states and then plays up to two more screens. The other entry points
 * forward to game() and differ from it in name alone.
 */
#include "tests/fuzz/targets/InputFiles.h"
#include "tests/fuzz/targets/Targets.h"
#include "tests/support/viewer/GameRig.h"
#include "viewer/core/options/GOptions.h"

namespace tessarine::fuzz {
namespace {

/// The objects that a seed is about.
constexpr int kFirstSubject = 5;
constexpr int kLastSubject = 9;
constexpr std::size_t kMostScreens = 3;
/// Milliseconds: a smooth frame, and one that lets most timed things come to their end.
constexpr int kShortFrame = 20;
constexpr int kLongFrame = 400;

void play(test::GameRig& rig) {
    rig.frame(kShortFrame);
    rig.press(10, 10);
    rig.dragTo(40, 45);
    rig.frame(kShortFrame);
    rig.release(40, 45);
    rig.click(10, 10);
    rig.game().onWheel(viewer::Wheel::TowardUser, {10, 10});
    // One letter and two backspaces, so the second one comes when that letter is already gone, and
    // then a return.
    rig.game().onText("a\b\b\r");
    rig.game().onKeyDown(viewer::Key::Space);
    rig.frame(kLongFrame);
    rig.frame(kShortFrame);
}

void enterEveryState(test::GameRig& rig, int id) {
    // Looked up anew at each use, because a state or a frame may remove the object or replace it.
    const auto subject = [&] { return rig.engine().objects.at(id); };
    if (!subject())
        return;
    const viewer::StateNames names = subject()->stateNames();
    // The names are copied into strings of their own, so the loop does not depend on the object
    // that gave them.
    for (const std::string& name : std::vector<std::string>(names.begin(), names.end())) {
        if (subject())
            subject()->state(name);
        rig.frame(kShortFrame);
    }
}

} // namespace

void game(std::string_view input) {
    test::GameRig rig;
    // writeProject() runs first and takes its five pieces; what it leaves over supplies the
    // options file.
    writeFiles(rig.host.folder, writeProject(rig.project, input), {{viewer::GOptions::kFile}});
    if (rig.start()) {
        play(rig);
        for (int id = kFirstSubject; id <= kLastSubject; ++id)
            enterEveryState(rig, id);
        // A copy, since playing can change the navigation. The list is cut to three and the loop
        // starts at 1, so with 5 screens those at index 1 and 2 are played.
        std::vector<int> screens = rig.engine().navigation.screenIds;
        screens.resize(std::min(screens.size(), kMostScreens));
        for (std::size_t i = 1; i < screens.size(); ++i) {
            rig.engine().navigation.nextScreenId = screens[i];
            play(rig);
        }
    }
    rig.game().close();
    viewer::consoleLines().clear();
}

void economy(std::string_view input) {
    game(input);
}

void hiddenobjects(std::string_view input) {
    game(input);
}

void isomap(std::string_view input) {
    game(input);
}

void battle(std::string_view input) {
    game(input);
}

void puzzles(std::string_view input) {
    game(input);
}

} // namespace tessarine::fuzz
