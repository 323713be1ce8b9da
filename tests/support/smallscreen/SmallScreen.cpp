/*
 * Squeezes windows into the room of a small screen and gathers a line for each text, button or
 * field that suffers there. The constructor changes the font of the whole application and the
 * destructor puts the old one back, so a window is best built while the object lives. `faultsOf`
 * sizes one window, looks at it, then turns its tabs and stacked pages and looks again after each
 * turn. `faultsDuring` hands it the dialogs that a command opens.
 */
#include "tests/support/smallscreen/SmallScreen.h"

#include "common/environment/Translation.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/ScreenFit.h"
#include "common/ui/WindowRules.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/smallscreen/WholeTexts.h"

#include <QDialog>
#include <QDialogButtonBox>
#include <QStackedWidget>
#include <QTabWidget>
#include <QTimer>

namespace tessarine::test {

namespace {

constexpr QRect kScreen(0, 0, 1024, 768);
constexpr QSize kLargestWindow(1012, 728);

void findFaults(const QWidget& window, QStringList& found) {
    found += cutTexts(window) + namelessFields(window);
    for (const auto* box : window.findChildren<QDialogButtonBox*>()) {
        for (const QAbstractButton* button : box->buttons()) {
            // The visible region leaves out what a parent clips or a sibling covers, so a smaller
            // box around it means that part of the button is out of sight.
            if (button->isVisible() && button->visibleRegion().boundingRect().size() != button->size())
                found << "covered: " + button->text();
        }
    }
    // All looks at a window share one list, and a fault outside the pages turns up again on each
    // of them.
    found.removeDuplicates();
}

void settle() {
    // A new size goes through one more of the nested layouts each time.
    constexpr int kDeepestLayout = 8;
    for (int level = 0; level < kDeepestLayout; ++level)
        QCoreApplication::processEvents();
}

/// Shows each page of each of the holders, those within a page only while it is shown.
void visitPages(const QWidget& within, const std::function<void()>& look) {
    const auto isShown = [](const QWidget* holder) { return holder->isVisible(); };
    for (auto* tabs : within.findChildren<QTabWidget*>()) {
        for (int page = 0; isShown(tabs) && page < tabs->count(); ++page) {
            tabs->setCurrentIndex(page);
            settle();
            look();
        }
    }
}

} // namespace

SmallScreen::SmallScreen(const QString& program, int points) {
    QFont font = m_usual;
    constexpr double kPixelsPerPoint = 96. / 72;
    // A size in pixels does not depend on the resolution of the screen: 14 points are 14 * 96 / 72
    // = 18.67, so 19 pixels.
    font.setPixelSize(qRound(points * kPixelsPerPoint));
    QApplication::setFont(font);
    showTextsWhole();
    if (!program.isEmpty())
        loadTranslation(fromPath(binFolder()) + "/translations/" + program + "_en");
}

SmallScreen::~SmallScreen() {
    QApplication::setFont(m_usual);
    loadTranslation({});
}

QStringList SmallScreen::faultsOf(QWidget& window) {
    QStringList found;
    auto* dialog = qobject_cast<QDialog*>(&window);
    const QSize least = window.minimumSizeHint();
    // Height counts only for windows that are no dialogs: a dialog of 900 x 1000 passes here,
    // another window of that size does not.
    if (least.width() > kLargestWindow.width() || (!dialog && least.height() > kLargestWindow.height()))
        found << QString("it needs %1 x %2").arg(least.width()).arg(least.height());
    if (dialog && dialog->layout())
        fitInto(kScreen, *dialog);
    else
        window.resize(kLargestWindow);
    settle();
    const auto look = [&] { findFaults(window, found); };
    look();
    visitPages(window, look);
    for (auto* stack : window.findChildren<QStackedWidget*>()) {
        // A tab widget keeps its pages in a stack of its own, which `visitPages` has already
        // turned.
        const bool isOfTabs = qobject_cast<QTabWidget*>(stack->parentWidget()) != nullptr;
        for (int page = 0; !isOfTabs && stack->isVisible() && page < stack->count(); ++page) {
            stack->setCurrentIndex(page);
            settle();
            look();
            // Tabs on this page were skipped by the first visit if the page was hidden then.
            visitPages(*stack->currentWidget(), look);
        }
    }
    return found;
}

QStringList SmallScreen::faultsDuring(const std::function<void()>& command) {
    QStringList found;
    const auto look = [&](QDialog& dialog) {
        m_seen << dialog.windowTitle();
        for (const QString& fault : faultsOf(dialog))
            found << dialog.windowTitle() + ": " + fault;
        // Ends the dialog's own event loop, without which a command that waits for it would not
        // return.
        dialog.reject();
    };
    // Without an interval it fires whenever the event loop is idle, also in the nested loop of a
    // modal dialog while `command` is still blocked.
    QTimer modal;
    modal.callOnTimeout([&] {
        if (auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget()))
            look(*dialog);
    });
    modal.start();
    command();
    // Dialogs that do not block are still open once the command has returned.
    for (QWidget* window : QApplication::topLevelWidgets()) {
        if (auto* dialog = qobject_cast<QDialog*>(window); dialog && dialog->isVisible())
            look(*dialog);
    }
    return found;
}

} // namespace tessarine::test
