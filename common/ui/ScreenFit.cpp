/*
 * Makes windows fit their screens as they open, and dialogs also when their layout changes later.
 * A filter on the application sends dialogs to fitInto and main windows to fitToScreens. A dialog
 * whose minimum size exceeds the room has its layout moved into a scroll area, with a last row of
 * buttons kept outside; one that is merely too large is made smaller. All of them are measured
 * against the screen less an allowance for the frame.
 */
#include "common/ui/ScreenFit.h"

#include "common/ui/Controls.h"

#include <QAbstractButton>
#include <QApplication>
#include <QBoxLayout>
#include <QDialog>
#include <QDialogButtonBox>
#include <QEvent>
#include <QFileDialog>
#include <QMainWindow>
#include <QMessageBox>
#include <QScreen>
#include <QScrollArea>
#include <QScrollBar>
#include <QTabBar>

#include <memory>

namespace tessarine {

namespace {

/// What the window manager may draw around a window.
constexpr QSize kFrame(12, 40);

// Only the size shrinks: 1366 by 768 becomes 1354 by 728 from the same corner.
QRect withoutFrame(const QRect& screen) {
    return {screen.topLeft(), screen.size() - kFrame};
}

bool hasButtons(const QLayoutItem& item) {
    if (const QWidget* widget = const_cast<QLayoutItem&>(item).widget())
        return qobject_cast<const QAbstractButton*>(widget) || qobject_cast<const QDialogButtonBox*>(widget) ||
               (widget->layout() && hasButtons(*widget->layout()));
    const QLayout* layout = const_cast<QLayoutItem&>(item).layout();
    for (int i = 0; layout && i < layout->count(); ++i) {
        if (hasButtons(*layout->itemAt(i)))
            return true;
    }
    return false;
}

/// Null when the dialog does not end with a row of buttons.
std::unique_ptr<QLayoutItem> takeLastRow(QLayout& layout) {
    const auto* box = qobject_cast<const QBoxLayout*>(&layout);
    const int last = layout.count() - 1;
    const bool isColumn = box && box->direction() == QBoxLayout::TopToBottom;
    // A sole row is not taken, or nothing would be left to scroll.
    const bool found = isColumn && last > 0 && hasButtons(*layout.itemAt(last));
    return std::unique_ptr<QLayoutItem>(found ? layout.takeAt(last) : nullptr);
}

void addScrollBars(QDialog& dialog, QSize room) {
    QLayout& former = *dialog.layout();
    // A layout that fixes the dialog's size would undo the resizing below, as would the dialog's
    // own limits.
    former.setSizeConstraint(QLayout::SetDefaultConstraint);
    dialog.setMinimumSize(0, 0);
    dialog.setMaximumSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX);
    const QMargins margins = former.contentsMargins();
    // A widget that gets another parent is hidden.
    QList<QWidget*> shown = dialog.findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly);
    shown.erase(std::remove_if(shown.begin(), shown.end(), [](const QWidget* widget) { return widget->isHidden(); }),
                shown.end());
    // Taken out before the layout moves, so that the buttons do not scroll with the rest.
    std::unique_ptr<QLayoutItem> buttons = takeLastRow(former);

    auto* content = new QWidget;
    // This takes the layout away from the dialog, which can hold only one, and so must come before
    // the new column is made.
    content->setLayout(&former);
    QScrollArea* area = scrollable(content);

    auto* column = new QVBoxLayout(&dialog);
    column->setContentsMargins({});
    column->addWidget(area, 1);
    int below = 0;
    if (buttons) {
        auto* row = new QVBoxLayout;
        row->setContentsMargins(margins);
        // A widget's item is a mere wrapper, deleted with the pointer. A nested layout is the item
        // itself, so it is released to the new row.
        if (buttons->widget())
            row->addWidget(buttons->widget());
        else
            row->addLayout(buttons.release()->layout());
        below = row->sizeHint().height();
        column->addLayout(row);
    }
    for (QWidget* widget : std::as_const(shown))
        widget->show();
    area->show();
    const int bar = area->verticalScrollBar()->sizeHint().width();
    // Room for both bars is added: content of 900 by 1000 with bars of 16 and a row of 40 asks for
    // 916 by 1056, and gets 916 by 728 where the room is 1354 by 728.
    dialog.resize((content->sizeHint() + QSize(bar, bar + below)).boundedTo(room));
}

// True only if both the width and the height fit.
bool holds(QSize room, QSize size) {
    return size.boundedTo(room) == size;
}

/// How much wider the dialog must be for its tabs to show all their titles.
int hiddenTabs(const QDialog& dialog) {
    int hidden = 0;
    for (const QTabBar* tabs : dialog.findChildren<QTabBar*>()) {
        if (tabs->isVisible())
            hidden = std::max(hidden, tabs->sizeHint().width() - tabs->width());
    }
    return hidden;
}

/// It may have been left on a larger screen. It may also lie across several.
void fitToScreens(QMainWindow& window) {
    const QRect room = withoutFrame(window.screen()->availableVirtualGeometry());
    if (window.isMaximized() || window.isFullScreen() || holds(room.size(), window.size()))
        return;
    // Its title bar lies above this place.
    const QPoint inFrame(kFrame.width() / 2, kFrame.height() - kFrame.width() / 2);
    // The offset is 6 and 34, which leaves 6 of the frame's allowance at the right and at the
    // bottom.
    window.setGeometry({room.topLeft() + inFrame, window.size().boundedTo(room.size())});
}

class ScreenFit : public QObject {
public:
    using QObject::QObject;

    bool eventFilter(QObject* watched, QEvent* event) override {
        const bool isOpening = event->type() == QEvent::Show;
        if (!isOpening && event->type() != QEvent::LayoutRequest)
            return false;
        auto* dialog = qobject_cast<QDialog*>(watched);
        // These two look after themselves.
        if (dialog && dialog->isWindow() && dialog->isVisible() && dialog->layout() &&
            !qobject_cast<QMessageBox*>(dialog) && !qobject_cast<QFileDialog*>(dialog))
            fitInto(dialog->screen()->availableGeometry(), *dialog, isOpening);
        else if (auto* window = qobject_cast<QMainWindow*>(watched); window && isOpening)
            fitToScreens(*window);
        return false;
    }
};

} // namespace

// The application object must exist by now; it owns the filter.
void keepWindowsOnScreen() {
    QCoreApplication::instance()->installEventFilter(new ScreenFit(QCoreApplication::instance()));
}

void fitInto(const QRect& screen, QDialog& dialog, bool isOpening) {
    const QRect room = withoutFrame(screen);
    // Done before the checks, which then see the widened size, and only at opening, so that a
    // width chosen later stands.
    if (isOpening)
        dialog.resize(std::min(dialog.width() + hiddenTabs(dialog), room.width()), dialog.height());
    if (!holds(room.size(), dialog.layout()->totalMinimumSize().expandedTo(dialog.minimumSize())))
        addScrollBars(dialog, room.size());
    else if (isOpening && !holds(room.size(), dialog.size()))
        dialog.resize(dialog.size().boundedTo(room.size()));
    else
        return;
    // Only a dialog changed just above is centred; others keep their place. Since move places the
    // corner of the frame, the allowance missing from the room leaves space for it.
    QRect place = dialog.geometry();
    place.moveCenter(room.center());
    dialog.move(place.topLeft());
}

} // namespace tessarine
