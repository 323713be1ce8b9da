#pragma once

#include "levelcomposer/mainwindow/MainWindow.h"
#include "tests/support/programs/RecordingLink.h"
#include "tests/support/project/TestEditor.h"
#include "tests/support/qt/ScriptedFileChooser.h"

namespace tessarine::test {

/// LevelComposer's real window, with recording stand-ins for the user, the hub and other programs.
class WindowRig : public TestEditor {
public:
    explicit WindowRig(Types types = Types::Shipped);
    /// Each start of the game has left the project's settings beside the program.
    ~WindowRig();

    [[nodiscard]] const level::Workbench& bench() const { return window.workbench(); }
    [[nodiscard]] bool isEnabled(level::Action action) const { return bench().actions[action]->isEnabled(); }
    /// As the user would: a disabled action does nothing.
    void trigger(level::Action action) const;
    /// Saves what the `TestEditor` has added and opens it through the window, so that the tree shows it. No screen is
    /// selected.
    void saveAndOpen();
    /// Has `use` operate the next modal dialog that opens.
    void onNextDialog(std::function<void(QDialog&)> use);

    RecordingLink link{peer::kLevelComposer};
    RecordingStarter starter;
    ScriptedFileChooser files;
    level::MainWindow window{{storage, sets, link, files, starter}};
};

} // namespace tessarine::test
