#include "tests/support/smallscreen/SmallScreen.h"

#include "common/environment/Translation.h"
#include "common/files/qt/QtFiles.h"
#include "tests/support/files/TestFolders.h"

#include <QAbstractScrollArea>
#include <QComboBox>
#include <QGroupBox>
#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QStackedWidget>
#include <QStyleOptionComboBox>
#include <QTabWidget>
#include <QToolButton>

namespace tessarine::test {

namespace {

constexpr int kWidthWithoutFrame = 1012;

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
    const QSize icon = button.icon().isNull() ? QSize(0, 0) : QSize(button.iconSize().width(), 0);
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

Fault faultOf(const QWidget& widget) {
    if (const auto* label = qobject_cast<const QLabel*>(&widget))
        return faultOf(*label);
    if (const auto* button = qobject_cast<const QAbstractButton*>(&widget))
        return faultOf(*button);
    if (const auto* box = qobject_cast<const QComboBox*>(&widget))
        return faultOf(*box);
    if (const auto* tabs = qobject_cast<const QTabBar*>(&widget))
        return faultOf(*tabs);
    if (const auto* header = qobject_cast<const QHeaderView*>(&widget))
        return faultOf(*header);
    if (const auto* group = qobject_cast<const QGroupBox*>(&widget); group && !group->title().isEmpty())
        return {group->title(), missing(group->minimumSizeHint(), group->size())};
    return {};
}

void findFaults(const QWidget& window, QStringList& found) {
    for (const QWidget* widget : window.findChildren<QWidget*>()) {
        if (!widget->isVisible() || widget->window() != &window)
            continue;
        const Fault fault = faultOf(*widget);
        const QString line = QString("%1 \"%2\" lacks %3 x %4")
                                 .arg(widget->metaObject()->className(), fault.text)
                                 .arg(fault.lacks.width())
                                 .arg(fault.lacks.height());
        if (!fault.lacks.isNull() && !found.contains(line))
            found << line;
    }
}

/// Shows each page of each of the holders, those within a page only while it is shown.
void visitPages(const QWidget& within, const std::function<void()>& look) {
    const auto isShown = [](const QWidget* holder) { return holder->isVisible(); };
    for (auto* tabs : within.findChildren<QTabWidget*>()) {
        for (int page = 0; isShown(tabs) && page < tabs->count(); ++page) {
            tabs->setCurrentIndex(page);
            QCoreApplication::processEvents();
            look();
        }
    }
}

} // namespace

SmallScreen::SmallScreen(const QString& program) {
    QFont font = m_usual;
    constexpr int kFourteenPoints = 19;
    font.setPixelSize(kFourteenPoints);
    QApplication::setFont(font);
    if (!program.isEmpty())
        loadTranslation(fromPath(binFolder()) + "/translations/" + program + "_en");
}

SmallScreen::~SmallScreen() {
    QApplication::setFont(m_usual);
    loadTranslation({});
}

int SmallScreen::cutsOff(const QWidget& window) {
    return std::max(0, window.minimumSizeHint().width() - kWidthWithoutFrame);
}

QStringList SmallScreen::cutTexts(QWidget& window) {
    // A dialog opens as wide as its tabs need.
    int width = window.width();
    for (const auto* tabs : window.findChildren<QTabBar*>()) {
        if (tabs->isVisible())
            width = std::max(width, window.width() + tabs->sizeHint().width() - tabs->width());
    }
    window.resize(std::min(width, kWidthWithoutFrame), window.height());
    QCoreApplication::processEvents();
    QStringList found;
    const auto look = [&] { findFaults(window, found); };
    look();
    visitPages(window, look);
    for (auto* stack : window.findChildren<QStackedWidget*>()) {
        const bool isOfTabs = qobject_cast<QTabWidget*>(stack->parentWidget()) != nullptr;
        for (int page = 0; !isOfTabs && stack->isVisible() && page < stack->count(); ++page) {
            stack->setCurrentIndex(page);
            QCoreApplication::processEvents();
            look();
            visitPages(*stack->currentWidget(), look);
        }
    }
    return found;
}

} // namespace tessarine::test
