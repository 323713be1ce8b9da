/*
 * Sets up the real main window for a test, and reaches its actions, its project and its modal
 * dialogs from outside.
 */
#include "tests/support/window/WindowRig.h"

#include "common/ui/WindowRules.h"

#include <gtest/gtest.h>

#include <QApplication>
#include <QFile>
#include <QTimer>

namespace tessarine::test {

WindowRig::WindowRig(Types types) : TestEditor(types) {
    // The rules apply to the application, which outlives a rig, so the first rig of the process
    // sets them and later ones find them set.
    static const bool haveRules = [] {
        setWindowRules(*qApp);
        return true;
    }();
    EXPECT_TRUE(haveRules);
    bench().project.history().log().setFolder(folder / "logs");
}

WindowRig::~WindowRig() {
    QFile::remove(programFolder() + "/app.icf");
}

void WindowRig::trigger(level::Action action) const {
    if (isEnabled(action))
        bench().actions[action]->trigger();
}

void WindowRig::saveAndOpen() {
    EXPECT_TRUE(storage.saveProject());
    EXPECT_TRUE(bench().session.openProject(storage.getProjectFilePath()));
    bench().project.select(bench().project.layoutModelIndex());
    document.setCurrentScreen(nullptr);
}

void WindowRig::onNextDialog(std::function<void(QDialog&)> use) {
    auto* poll = new QTimer(&window);
    QObject::connect(poll, &QTimer::timeout, poll, [poll, use = std::move(use)] {
        if (auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget())) {
            // Stopped first, because `use` may run an event loop of its own, in which the timer
            // would fire again for the same dialog.
            poll->stop();
            use(*dialog);
        }
    });
    poll->start();
}

} // namespace tessarine::test
