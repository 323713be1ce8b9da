/*
 * Measures what each widget needs for its text against the size it has, and looks for fields
 * without a name. Both public functions walk the widgets from `shownIn`. `cutTexts` sends each
 * through `faultOf`, which picks a measure by the widget's type, then through `hiddenPart` for
 * what its parents clip, and for item views through `addCells`. `namelessFields` asks `isField`
 * and `hasName` instead. Nothing here resizes or scrolls, so the layouts must have settled before
 * the call.
 */
#include "tests/support/smallscreen/WholeTexts.h"

#include <QAbstractItemDelegate>
#include <QAbstractScrollArea>
#include <QAbstractSpinBox>
#include <QComboBox>
#include <QDockWidget>
#include <QGroupBox>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QPlainTextEdit>
#include <QPushButton>
#include <QScrollBar>
#include <QSlider>
#include <QStyleOptionComboBox>
#include <QStyleOptionFrame>
#include <QTabBar>
#include <QTextDocument>
#include <QToolBar>
#include <QToolButton>
#include <QTreeView>

namespace tessarine::test {

namespace {

// A text and the pixels it lacks each way. A lack of 0 x 0 means that it is whole, or that there
// was nothing to measure.
struct Fault {
    QString text;
    // Needs the zeros: a default QSize is -1 x -1, which does not count as null, so `cutTexts`
    // would report every widget that has no text.
    QSize lacks{0, 0};
};

// Spare room in one direction does not make up for the other: 120 x 20 wanted in 100 x 30 lacks 20
// x 0.
QSize missing(QSize wanted, QSize given) {
    return (wanted - given).expandedTo({0, 0});
}

int widthOf(const QWidget& widget, const QString& text) {
    // The flag leaves out the "&" of a shortcut, so "&Open" is as wide as "Open".
    return widget.fontMetrics().size(Qt::TextShowMnemonic, text).width();
}

Fault faultOf(const QLabel& label) {
    if (label.text().isEmpty())
        return {};
    // A wrapped text fits any width by growing taller, so only the height at its present width
    // counts.
    if (label.wordWrap())
        return {label.text(), missing({0, label.heightForWidth(label.width())}, label.size())};
    return {label.text(), missing(label.sizeHint(), label.size())};
}

Fault faultOf(const QAbstractButton& button) {
    const auto* tool = qobject_cast<const QToolButton*>(&button);
    // A tool button without an icon shows its text even in the style that is for icons only.
    const bool showsText =
        !tool || tool->icon().isNull() || tool->toolButtonStyle() != Qt::ToolButtonStyle::ToolButtonIconOnly;
    if (button.text().isEmpty() || !showsText)
        return {};
    // A button of a letter or two may have less than the usual room around them.
    const bool isPlain = tool || qobject_cast<const QPushButton*>(&button);
    const QSize text = button.fontMetrics().size(Qt::TextShowMnemonic, button.text());
    const bool isBeside = !button.icon().isNull() && !(tool && tool->toolButtonStyle() == Qt::ToolButtonTextUnderIcon);
    // An icon beside the text takes width only: a text of 40 x 16 with an icon 16 wide wants 56 x
    // 16.
    const QSize icon = isBeside ? QSize(button.iconSize().width(), 0) : QSize(0, 0);
    // Check boxes and radio buttons are not plain: they also need room for their mark, which the
    // size hint includes.
    return {button.text(), missing(isPlain ? text + icon : button.sizeHint(), button.size())};
}

/// Any of the choices may become the current one.
Fault faultOf(const QComboBox& box) {
    constexpr int kMargins = 2;
    constexpr int kBesideIcon = 4;
    QStyleOptionComboBox option;
    option.initFrom(&box);
    option.editable = box.isEditable();
    // The style knows how much of the box its arrow and frame take; the text has only the rest.
    const QRect room = box.style()->subControlRect(QStyle::CC_ComboBox, &option, QStyle::SC_ComboBoxEditField, &box);
    Fault worst;
    for (int choice = 0; choice < box.count(); ++choice) {
        const int icon = box.itemIcon(choice).isNull() ? 0 : box.iconSize().width() + kBesideIcon;
        const QSize wanted(widthOf(box, box.itemText(choice)) + icon + kMargins, box.fontMetrics().height());
        // Keeps the choice that lacks the most width. The test of the height is for a box that is
        // wide enough but too low, which would otherwise go unnoticed.
        if (const QSize lacks = missing(wanted, room.size()); lacks.width() > worst.lacks.width() || lacks.height() > 0)
            worst = {box.itemText(choice), lacks};
    }
    return worst;
}

Fault faultOf(const QTabBar& tabs) {
    // More than the widest window holds can only scroll.
    if (tabs.sizeHint().width() > tabs.window()->width())
        return {};
    // The size is that of all tabs together; the current one only lends its text to the report.
    return {tabs.tabText(tabs.currentIndex()), missing(tabs.sizeHint(), tabs.size())};
}

Fault faultOf(const QHeaderView& header) {
    // Never created: it only opens a protected method. The member pointer still belongs to
    // QHeaderView, so it can be called on the real header, and an override there is still used.
    struct Header : QHeaderView {
        using QHeaderView::sectionSizeFromContents;
    };
    const bool isRow = header.orientation() == Qt::Horizontal;
    for (int section = 0; section < header.count(); ++section) {
        const QString text = header.model()->headerData(section, header.orientation()).toString();
        const int length = header.sectionSize(section);
        const QSize room = isRow ? QSize(length, header.height()) : QSize(header.width(), length);
        const QSize lacks = missing((header.*&Header::sectionSizeFromContents)(section), room);
        // A hidden section has a size of 0 and would seem to lack everything. The first section
        // that is cut stands for the whole header.
        if (!text.isEmpty() && !header.isSectionHidden(section) && !lacks.isNull())
            return {text, lacks};
    }
    return {};
}

/// What is long, as a path may be, scrolls, but some words must be seen.
Fault faultOf(const QLineEdit& line) {
    const QString text = line.text().isEmpty() ? line.placeholderText() : line.text();
    constexpr int kMargins = 6;
    const QMargins own = line.textMargins();
    const int wanted = widthOf(line, text) + own.left() + own.right() + kMargins;
    // With no text margins, a word 60 wide wants 66, while a path 900 wide wants no more than the
    // size hint. The height is the least that the line edit asks for.
    return {text, missing({std::min(wanted, line.sizeHint().width()), line.minimumSizeHint().height()}, line.size())};
}

/// What the view would give a cell of that width.
QSize wantedSize(const QAbstractItemView& view, const QModelIndex& cell, QRect place) {
    struct View : QAbstractItemView {
        using QAbstractItemView::viewOptions;
    };
    QStyleOptionViewItem option = (view.*&View::viewOptions)();
    // A delegate that wraps its text works out the height from the width of this rectangle.
    option.rect = place;
    return view.itemDelegate(cell)->sizeHint(option, cell);
}

/// Each row that is in sight. A value that somebody has typed may be longer than its column if its tool tip is whole.
void addCells(const QAbstractItemView& view, const std::function<void(const Fault&)>& add) {
    const QRect room = view.viewport()->rect();
    const auto* tree = qobject_cast<const QTreeView*>(&view);
    const bool scrolls = view.horizontalScrollBar()->maximum() > 0;
    // One pixel inside the corner finds the first row in sight, even one that is partly scrolled
    // away. An empty view gives an invalid index, and the loop does not start.
    QModelIndex row = view.indexAt({room.left() + 1, room.top() + 1});
    for (; row.isValid() && view.visualRect(row).top() < room.bottom();
         row = tree ? tree->indexBelow(row) : row.siblingAtRow(row.row() + 1)) {
        for (int column = 0; column < view.model()->columnCount(row.parent()); ++column) {
            const QModelIndex cell = row.siblingAtColumn(column);
            const QString text = cell.data().toString();
            QRect place = view.visualRect(cell);
            // Without a scroll bar, what lies past the right edge cannot be reached: a cell from
            // 250 to 399 in a room that ends at 299 has 50 pixels left.
            if (!scrolls)
                place = {place.left(), place.top(), std::min(place.right(), room.right()) - place.left() + 1,
                         place.height()};
            // The tool tip is searched for the escaped text, so "a < b" must stand there as "a
            // &lt; b". The first column is not excused.
            const bool isTold = column > 0 && cell.data(Qt::ToolTipRole).toString().contains(text.toHtmlEscaped());
            // A widget set on a cell is passed over, since it is a child of the window and
            // `cutTexts` meets it by itself. Hidden columns have an empty place.
            if (!text.isEmpty() && !isTold && !view.indexWidget(cell) && !place.isEmpty())
                add({text, missing(wantedSize(view, cell, place), place.size())});
        }
    }
}

// Spin boxes and editable combo boxes hold a line edit of their own. It is judged with its box, or
// the same field would be reported twice.
bool isPartOfBox(const QWidget& widget) {
    return qobject_cast<const QAbstractSpinBox*>(widget.parentWidget()) ||
           qobject_cast<const QComboBox*>(widget.parentWidget());
}

/// What somebody may fill in.
bool isField(const QWidget& widget) {
    const auto* line = qobject_cast<const QLineEdit*>(&widget);
    const auto* text = qobject_cast<const QPlainTextEdit*>(&widget);
    if (line || text)
        return !isPartOfBox(widget) && !(line ? line->isReadOnly() : text->isReadOnly());
    return qobject_cast<const QComboBox*>(&widget) || qobject_cast<const QAbstractSpinBox*>(&widget) ||
           qobject_cast<const QSlider*>(&widget);
}

// Each cast leads to the overload for the exact type; a call with a plain QWidget would only come
// back here. A line edit inside a box matches nothing and ends with the empty result.
Fault faultOf(const QWidget& widget) {
    if (const auto* label = qobject_cast<const QLabel*>(&widget))
        return faultOf(*label);
    if (const auto* button = qobject_cast<const QAbstractButton*>(&widget))
        return faultOf(*button);
    if (const auto* box = qobject_cast<const QComboBox*>(&widget))
        return faultOf(*box);
    if (const auto* tabs = qobject_cast<const QTabBar*>(&widget))
        return faultOf(*tabs);
    if (const auto* box = qobject_cast<const QAbstractSpinBox*>(&widget)) {
        // One that only shows its value needs no room for others.
        const QSize wanted = box->isReadOnly() ? QSize(widthOf(*box, box->text()), 0) : box->minimumSizeHint();
        return {box->text(), missing(wanted, box->size())};
    }
    if (const auto* line = qobject_cast<const QLineEdit*>(&widget); line && !isPartOfBox(widget))
        return faultOf(*line);
    if (const auto* tools = qobject_cast<const QToolBar*>(&widget))
        return {tools->windowTitle(), missing(tools->sizeHint(), tools->size())};
    if (const auto* header = qobject_cast<const QHeaderView*>(&widget))
        return faultOf(*header);
    if (const auto* group = qobject_cast<const QGroupBox*>(&widget); group && !group->title().isEmpty())
        return {group->title(), missing(group->minimumSizeHint(), group->size())};
    return {};
}

/// How much of a control lies outside what holds it, and no scroll bar leads there.
QSize hiddenPart(const QWidget& control) {
    QSize lacks(0, 0);
    // Starts as the whole control and is moved into the coordinates of each parent in turn, up to
    // the window.
    QRect part = control.rect();
    for (const QWidget* each = &control; !each->isWindow(); each = each->parentWidget()) {
        const QRect room = each->parentWidget()->rect();
        part.translate(each->pos());
        // The child of a scroll area is its viewport, so the area itself is one step further up.
        const auto* area = qobject_cast<const QAbstractScrollArea*>(each->parentWidget()->parentWidget());
        const bool scrolls = area && area->viewport() == each->parentWidget();
        // Scrolling could bring the part to the left edge, so it is put there and asks for no more
        // width than the viewport has. The height is treated likewise below.
        if (scrolls && area->horizontalScrollBar()->maximum() > 0)
            part = {room.left(), part.top(), std::min(part.width(), room.width()), part.height()};
        if (scrolls && area->verticalScrollBar()->maximum() > 0)
            part = {part.left(), room.top(), part.width(), std::min(part.height(), room.height())};
        const QRect seen = part & room;
        if (seen.isEmpty())
            return control.size();
        // Only what this parent still shows goes on to the next, so no pixel counts twice. A
        // button 100 wide at 250 in a parent 300 wide lacks 50, and the next parent is asked about
        // the other 50.
        lacks += missing(part.size(), seen.size());
        part = seen;
    }
    return lacks;
}

/// A panel that lies behind another's tab counts as visible, but is moved out of its window.
bool isBehindTab(const QWidget& widget) {
    // Climbs through the parents, so that everything within such a panel is left out with it.
    const auto* dock = qobject_cast<const QDockWidget*>(&widget);
    return (dock && dock->visibleRegion().isEmpty()) ||
           (!widget.isWindow() && widget.parentWidget() && isBehindTab(*widget.parentWidget()));
}

QList<const QWidget*> shownIn(const QWidget& window) {
    QList<const QWidget*> shown;
    for (const QWidget* widget : window.findChildren<QWidget*>()) {
        // The search for children also finds dialogs and other windows that belong to this one;
        // they are not part of its surface.
        if (widget->isVisible() && widget->window() == &window && !isBehindTab(*widget))
            shown << widget;
    }
    return shown;
}

/// A text beside or above the field, with nothing between.
bool hasLabel(const QWidget& field) {
    // The field must have a parent, which `hasName` makes sure of. Only siblings are compared, as
    // their geometries share that parent's coordinates.
    const QWidget& holder = *field.parentWidget();
    const QRect place = field.geometry();
    const auto names = [&](const QWidget* other) {
        const auto* label = qobject_cast<const QLabel*>(other);
        const auto* button = qobject_cast<const QAbstractButton*>(other);
        // A check box or another checkable button may name the field that it stands before.
        const QString text = label ? label->text() : button && button->isCheckable() ? button->text() : QString();
        if (text.isEmpty() || other->isHidden())
            return false;
        const QRect at = other->geometry();
        // Beside means to the left, with at least one row of pixels in common; above asks the same
        // of the columns.
        const bool isBeside = at.right() < place.left() && at.top() <= place.bottom() && at.bottom() >= place.top();
        const bool isAbove = at.bottom() < place.top() && at.left() <= place.right() && at.right() >= place.left();
        // The strip between the two: for a label that ends at 79 and a field that starts at 90, it
        // is 80 to 89 over the height of the field. Any other visible sibling that touches it
        // breaks the bond.
        const QRect between =
            isBeside ? QRect(QPoint(at.right() + 1, place.top()), QPoint(place.left() - 1, place.bottom()))
                     : QRect(QPoint(place.left(), at.bottom() + 1), QPoint(place.right(), place.top() - 1));
        return (isBeside || isAbove) &&
               std::ranges::none_of(holder.findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly),
                                    [&](const QWidget* third) {
                                        return third != other && third != &field && !third->isHidden() &&
                                               third->geometry().intersects(between);
                                    });
    };
    return std::ranges::any_of(holder.findChildren<QWidget*>(QString(), Qt::FindDirectChildrenOnly), names);
}

bool hasName(const QWidget& field) {
    const auto* line = qobject_cast<const QLineEdit*>(&field);
    const auto* text = qobject_cast<const QPlainTextEdit*>(&field);
    if ((line && !line->placeholderText().isEmpty()) || (text && !text->placeholderText().isEmpty()))
        return true;
    // A name may also belong to a holder of the field, as when a label stands beside a panel with
    // a line edit and a button in it.
    for (const QWidget* each = &field; !each->isWindow() && each->parentWidget(); each = each->parentWidget()) {
        const auto* group = qobject_cast<const QGroupBox*>(each);
        if (!each->toolTip().isEmpty() || (group && !group->title().isEmpty()) || hasLabel(*each))
            return true;
    }
    return false;
}

} // namespace

QStringList cutTexts(const QWidget& window) {
    QStringList found;
    for (const QWidget* widget : shownIn(window)) {
        const auto add = [&](const Fault& fault) {
            const QString line = QString("%1 \"%2\" lacks %3 x %4")
                                     .arg(widget->metaObject()->className(), fault.text)
                                     .arg(fault.lacks.width())
                                     .arg(fault.lacks.height());
            // Widgets of the same class with the same text and lack give one line.
            if (!fault.lacks.isNull() && !found.contains(line))
                found << line;
        };
        const Fault own = faultOf(*widget);
        add(own);
        // The quotes in the text close and reopen those of the pattern, giving `QPushButton
        // "Save", hidden part of "save" lacks 20 x 0`. Fields are checked even when empty, while
        // holders without a text are not.
        if (isField(*widget) || !own.text.isEmpty())
            add({own.text + "\", hidden part of \"" + widget->objectName(), hiddenPart(*widget)});
        if (const auto* view = qobject_cast<const QAbstractItemView*>(widget))
            addCells(*view, add);
    }
    return found;
}

QStringList namelessFields(const QWidget& window) {
    QStringList found;
    for (const QWidget* widget : shownIn(window)) {
        if (isField(*widget) && !hasName(*widget))
            found << QString("%1 %2 has no name").arg(widget->metaObject()->className(), widget->objectName());
    }
    return found;
}

} // namespace tessarine::test
