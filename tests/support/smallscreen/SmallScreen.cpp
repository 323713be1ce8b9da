#include "tests/support/smallscreen/SmallScreen.h"

#include "common/environment/Translation.h"
#include "common/files/qt/QtFiles.h"
#include "common/ui/ScreenFit.h"
#include "tests/support/files/TestFolders.h"

#include <QAbstractSpinBox>
#include <QComboBox>
#include <QDialog>
#include <QDialogButtonBox>
#include <QGroupBox>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QStackedWidget>
#include <QStyleOptionComboBox>
#include <QTabWidget>
#include <QTimer>
#include <QToolBar>
#include <QToolButton>

namespace tessarine::test {

namespace {

constexpr QRect kScreen(0, 0, 1024, 768);
constexpr QSize kLargestWindow(1012, 728);

struct Fault {
    QString text;
    QSize lacks{0, 0};
};

QSize missing(QSize wanted, QSize given) {
    return (wanted - given).expandedTo({0, 0});
}

Fault faultOf(const QLabel& label) {
    if (label.text().isEmpty())
        return {};
    if (label.wordWrap())
        return {label.text(), missing({0, label.heightForWidth(label.width())}, label.size())};
    return {label.text(), missing(label.sizeHint(), label.size())};
}

Fault faultOf(const QAbstractButton& button) {
    const auto* tool = qobject_cast<const QToolButton*>(&button);
    const bool showsText =
        !tool || tool->icon().isNull() || tool->toolButtonStyle() != Qt::ToolButtonStyle::ToolButtonIconOnly;
    if (button.text().isEmpty() || !showsText)
        return {};
    // A button of a letter or two may have less than the usual room around them.
    const bool isPlain = tool || qobject_cast<const QPushButton*>(&button);
    const QSize text = button.fontMetrics().size(Qt::TextShowMnemonic, button.text());
    const bool isBeside = !button.icon().isNull() && !(tool && tool->toolButtonStyle() == Qt::ToolButtonTextUnderIcon);
    const QSize icon = isBeside ? QSize(button.iconSize().width(), 0) : QSize(0, 0);
    return {button.text(), missing(isPlain ? text + icon : button.sizeHint(), button.size())};
}

Fault faultOf(const QComboBox& box) {
    QStyleOptionComboBox option;
    option.initFrom(&box);
    option.editable = box.isEditable();
    const QRect room = box.style()->subControlRect(QStyle::CC_ComboBox, &option, QStyle::SC_ComboBoxEditField, &box);
    const int icon = box.itemIcon(box.currentIndex()).isNull() ? 0 : box.iconSize().width();
    const int text = box.fontMetrics().horizontalAdvance(box.currentText());
    return {box.currentText(), missing({text + icon, box.fontMetrics().height()}, room.size())};
}

Fault faultOf(const QTabBar& tabs) {
    // More than the widest window holds can only scroll.
    if (tabs.window()->width() >= kLargestWindow.width())
        return {};
    return {tabs.tabText(tabs.currentIndex()), missing(tabs.sizeHint(), tabs.size())};
}

Fault faultOf(const QHeaderView& header) {
    struct Header : QHeaderView {
        using QHeaderView::sectionSizeFromContents;
    };
    const bool isRow = header.orientation() == Qt::Horizontal;
    for (int section = 0; section < header.count(); ++section) {
        const QString text = header.model()->headerData(section, header.orientation()).toString();
        const int length = header.sectionSize(section);
        const QSize room = isRow ? QSize(length, header.height()) : QSize(header.width(), length);
        const QSize lacks = missing((header.*&Header::sectionSizeFromContents)(section), room);
        if (!text.isEmpty() && !header.isSectionHidden(section) && !lacks.isNull())
            return {text, lacks};
    }
    return {};
}

/// A field of its own shows what was typed, which may be long.
Fault faultOf(const QLineEdit& line) {
    const bool isOfBox = qobject_cast<const QAbstractSpinBox*>(line.parentWidget()) != nullptr;
    const int text = isOfBox ? line.fontMetrics().horizontalAdvance(line.text()) : 0;
    return {line.text(), missing({text, 0}, line.size())};
}

Fault faultOf(const QWidget& widget) {
    if (const auto* label = qobject_cast<const QLabel*>(&widget))
        return faultOf(*label);
    if (const auto* button = qobject_cast<const QAbstractButton*>(&widget))
        return faultOf(*button);
    if (const auto* box = qobject_cast<const QComboBox*>(&widget))
        return faultOf(*box);
    if (const auto* tabs = qobject_cast<const QTabBar*>(&widget))
        return faultOf(*tabs);
    if (const auto* line = qobject_cast<const QLineEdit*>(&widget))
        return faultOf(*line);
    if (const auto* tools = qobject_cast<const QToolBar*>(&widget))
        return {tools->windowTitle(), missing(tools->sizeHint(), tools->size())};
    if (const auto* header = qobject_cast<const QHeaderView*>(&widget))
        return faultOf(*header);
    if (const auto* group = qobject_cast<const QGroupBox*>(&widget); group && !group->title().isEmpty())
        return {group->title(), missing(group->minimumSizeHint(), group->size())};
    return {};
}

void add(const QWidget& widget, const Fault& fault, QStringList& found) {
    const QString line = QString("%1 \"%2\" lacks %3 x %4")
                             .arg(widget.metaObject()->className(), fault.text)
                             .arg(fault.lacks.width())
                             .arg(fault.lacks.height());
    if (!fault.lacks.isNull() && !found.contains(line))
        found << line;
}

void findFaults(const QWidget& window, QStringList& found) {
    for (const QWidget* widget : window.findChildren<QWidget*>()) {
        if (widget->isVisible() && widget->window() == &window)
            add(*widget, faultOf(*widget), found);
    }
    for (const auto* box : window.findChildren<QDialogButtonBox*>()) {
        for (const QAbstractButton* button : box->buttons()) {
            const QSize shown = button->visibleRegion().boundingRect().size();
            if (button->isVisible())
                add(*button, {button->text(), missing(button->size(), shown)}, found);
        }
    }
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
    font.setPixelSize(qRound(points * kPixelsPerPoint));
    QApplication::setFont(font);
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
    add(window, {window.windowTitle(), missing({least.width(), dialog ? 0 : least.height()}, kLargestWindow)}, found);
    if (dialog && dialog->layout())
        fitInto(kScreen, *dialog);
    else
        window.resize(kLargestWindow);
    settle();
    const auto look = [&] { findFaults(window, found); };
    look();
    visitPages(window, look);
    for (auto* stack : window.findChildren<QStackedWidget*>()) {
        const bool isOfTabs = qobject_cast<QTabWidget*>(stack->parentWidget()) != nullptr;
        for (int page = 0; !isOfTabs && stack->isVisible() && page < stack->count(); ++page) {
            stack->setCurrentIndex(page);
            settle();
            look();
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
        dialog.reject();
    };
    QTimer modal;
    modal.callOnTimeout([&] {
        if (auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget()))
            look(*dialog);
    });
    modal.start();
    command();
    for (QWidget* window : QApplication::topLevelWidgets()) {
        if (auto* dialog = qobject_cast<QDialog*>(window); dialog && dialog->isVisible())
            look(*dialog);
    }
    return found;
}

} // namespace tessarine::test
