/*
 * Paints the cells of the property browser and supplies the editor that fits the kind of each row:
 * a line, a number field or a choice box. `setEditorData` fills the editor from the row,
 * `editedValue` turns its contents back into the text to store, and `setModelData` hands that to
 * the browser's `commitValue`. A commit changes the row, which leads back to `setEditorData` while
 * the user may still be typing; the editor therefore remembers the value it last showed. Steps of
 * a number commit and keep the field open, whereas a picked choice commits and closes it.
 */
#include "levelcomposer/properties/browser/PropertyDelegate.h"

#include "common/environment/Translation.h"
#include "common/ui/Icons.h"
#include "common/ui/PlainTexts.h"
#include "common/ui/RefusedInput.h"
#include "levelcomposer/properties/browser/ColorText.h"
#include "levelcomposer/properties/browser/CommonPropertyBrowser.h"
#include "levelcomposer/properties/browser/NumberEditor.h"

#include <QAction>
#include <QApplication>
#include <QClipboard>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QListView>
#include <QPainter>
#include <QRegExpValidator>

namespace tessarine::level {

namespace {

constexpr int kRowPadding = 9;
constexpr int kVisibleChoices = 20;
constexpr int kPopupMargin = 40;
constexpr int kWidestPopup = 600;
/// Translucent, so that it suits light and dark style sheets alike.
const QColor kGridColor(128, 128, 128, 56);
// Names a dynamic property of the editor that holds the row value it last showed. While it is
// unset the editor is new.
constexpr auto kShownValue = "shownValue";

/// Opens its list for a key. Qt's own box would take the first entry with that letter, and the row would close on it.
class ChoiceBox : public QComboBox {
public:
    using QComboBox::QComboBox;

protected:
    void keyPressEvent(QKeyEvent* event) override {
        if (!isEditable() && event->matches(QKeySequence::Paste)) {
            // Looks for a stored value, not for the text that is shown, as values are what the
            // browser copies. Without a match the paste does nothing.
            if (const int entry = findData(QApplication::clipboard()->text()); entry >= 0) {
                setCurrentIndex(entry);
                // `setCurrentIndex` does not emit `activated`, and that signal is what commits the
                // choice.
                emit activated(entry);
            }
            return;
        }
        const QString typed = event->text();
        // Space is left to Qt's own box, which opens the list for it.
        const bool isSearch = !typed.isEmpty() && typed.front().isPrint() && typed != " ";
        const int key = event->key();
        // In Qt's box these keys would choose another entry at once, and so commit and close; here
        // they open the list. Home and End still move the cursor in an editable box.
        const bool steps = key == Qt::Key_Up || key == Qt::Key_Down || key == Qt::Key_PageUp ||
                           key == Qt::Key_PageDown || (!isEditable() && (key == Qt::Key_Home || key == Qt::Key_End));
        if (!steps && (isEditable() || !isSearch)) {
            QComboBox::keyPressEvent(event);
            // The value is taken by now. The panel, to which an ignored key goes on, would open it again.
            if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
                event->accept();
            return;
        }
        showPopup();
        // The list jumps to the entry that begins with the typed letter or, in an editable box,
        // with the text so far. A text the user has not touched starts no search.
        if (isSearch && !isEditable())
            view()->keyboardSearch(typed);
        else if (isEditable() && lineEdit()->isModified())
            view()->keyboardSearch(currentText());
    }
};

QString withHint(const QString& choice, const QString& hint) {
    return hint.isEmpty() ? choice : choice + QStringLiteral(" \u2013 ") + hint;
}

/// Shows the choices of an open list with their hints, which are no part of what is chosen.
class ChoiceDelegate final : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override {
        QStyledItemDelegate::initStyleOption(option, index);
        option->text = withHint(option->text, index.data(Qt::ToolTipRole).toString());
    }
};

/// The text to store for what stands in the editor; the row's own value when that is not acceptable.
QString editedValue(const PropertyRow& row, const QWidget& editor) {
    if (const auto* number = qobject_cast<const NumberEditor*>(&editor))
        return number->value();

    if (const auto* line = qobject_cast<const QLineEdit*>(&editor)) {
        // An empty text passes without asking the validator, as it clears the value; only the
        // property `nm` keeps its old one.
        if (line->text() == row.value || line->text().isEmpty())
            return line->text().isEmpty() && row.def.id == "nm" ? row.value : line->text();
        if (!line->hasAcceptableInput())
            return row.value;
        const bool withAlpha = row.def.code == PropertyTypeCode::ColorA;
        // Colours are stored in one form: #ff0000 becomes FF0000, or FFFF0000 where the type has
        // an alpha. Without alpha, the first two of eight digits are dropped.
        return row.kind == RowKind::Color ? colorToText(colorFromText(line->text(), withAlpha), withAlpha)
                                          : withoutLineEnd(line->text());
    }

    const auto& box = static_cast<const QComboBox&>(editor);
    if (box.isEditable()) {
        const QString typed = withoutLineEnd(box.currentText());
        // The panel of that object shows its parameters by their labels, which are the hints here.
        const bool isLabel = row.def.code == PropertyTypeCode::ObjParam && box.findText(typed) < 0;
        // With an entry p3 that has the hint Speed, typing Speed stores p3. A text that is neither
        // an entry nor a hint is stored as typed.
        const int labelled = isLabel ? box.findData(typed, Qt::ToolTipRole) : -1;
        return labelled < 0 ? typed : box.itemData(labelled).toString();
    }
    // Nothing has been chosen, as in a list row or a mixed one that was just opened.
    if (box.currentIndex() < 0)
        return row.value;
    const QString chosen = box.currentData().toString();
    return row.kind == RowKind::List ? row.withEntry(chosen) : chosen;
}

/// Of a row's button: its frame, and its icon if there is one.
int widthBesideText(const PropertyRow& row, QSize iconSize) {
    constexpr int kFrame = 2;
    // With an icon of 16 pixels this is 16 + 9 + 2 = 27. Measuring and painting must share this
    // sum, or a button that was given its full width would still have its text cut.
    return (row.icon(PropertyRow::kValueColumn).isNull() ? 0 : iconSize.width()) + kRowPadding + kFrame;
}

} // namespace

PropertyDelegate::PropertyDelegate(CommonPropertyBrowser& browser)
    : QStyledItemDelegate(&browser), m_browser(browser) {}

int PropertyDelegate::buttonWidth(const PropertyRow& row, const CommonPropertyBrowser& browser) {
    // A text of 60 beside an icon gets 60 + 27 + 1 = 88 pixels; `paint` then finds room for 61, so
    // nothing is elided.
    return browser.fontMetrics().horizontalAdvance(row.text(PropertyRow::kValueColumn)) +
           widthBesideText(row, browser.iconSize()) + 1;
}

void PropertyDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const {
    const PropertyRow& row = *m_browser.rowAt(index);
    const bool isValue = index.column() == PropertyRow::kValueColumn;
    QStyleOptionViewItem cell = option;
    // No focus frame is drawn around a single cell.
    cell.state &= ~QStyle::State_HasFocus;

    if (isValue && row.kind == RowKind::Button) {
        QStyleOptionButton button;
        button.initFrom(&m_browser);
        // Replaces the state that `initFrom` took from the whole browser, such as its focus, so
        // that only a missing action or a disabled browser greys the button out.
        button.state = row.press && m_browser.isEnabled() ? QStyle::State_Enabled : QStyle::State_None;
        button.rect = option.rect.adjusted(1, 1, -1, -1);
        button.icon = row.icon(PropertyRow::kValueColumn);
        button.iconSize = option.decorationSize;
        const int room = option.rect.width() - widthBesideText(row, button.iconSize);
        button.text = option.fontMetrics.elidedText(row.text(PropertyRow::kValueColumn), Qt::ElideRight, room);
        // The base class does not paint this cell, so its background has to be filled here.
        painter->fillRect(option.rect, row.background(PropertyRow::kValueColumn));
        m_browser.style()->drawControl(QStyle::CE_PushButton, &button, painter, &m_browser);
    } else {
        QStyledItemDelegate::paint(painter, cell, index);
    }

    painter->save();
    painter->setPen(kGridColor);
    painter->drawLine(option.rect.bottomLeft(), option.rect.bottomRight());
    if (isValue)
        painter->drawLine(option.rect.topLeft(), option.rect.bottomLeft());
    painter->restore();
}

void PropertyDelegate::initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const {
    QStyledItemDelegate::initStyleOption(option, index);
    setOwnDirection(*option);
}

QSize PropertyDelegate::sizeHint(const QStyleOptionViewItem& option, const QModelIndex& index) const {
    const PropertyRow& row = *m_browser.rowAt(index);
    const int line = option.fontMetrics.height() + kRowPadding;
    // Values stay on one line; the height of a row grows only with its name.
    if (index.column() == PropertyRow::kValueColumn)
        return {row.kind == RowKind::Button ? buttonWidth(row, m_browser)
                                            : QStyledItemDelegate::sizeHint(option, index).width(),
                line};
    // The margins that Qt's styles leave beside the text of an item; without them the wrapping
    // measured here would differ from the painted one.
    const int margins = 2 * (m_browser.style()->pixelMetric(QStyle::PM_FocusFrameHMargin, nullptr, &m_browser) + 1);
    const QFontMetrics metrics(row.font(PropertyRow::kNameColumn).resolve(option.font));
    // At least one pixel, for a column narrower than its indentation and margins.
    const QRect room(0, 0, std::max(m_browser.nameRoom(row) - margins, 1), QWIDGETSIZE_MAX);
    const QSize text = metrics.boundingRect(room, Qt::TextWordWrap, row.text(PropertyRow::kNameColumn)).size();
    // With a font height of 15 a single line takes 24 pixels, and a name wrapped into two takes 30
    // + 9 = 39.
    return {text.width() + margins, std::max(text.height() + kRowPadding, line)};
}

QWidget* PropertyDelegate::createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex& index) const {
    const PropertyRow& row = *m_browser.rowAt(index);
    // Null tells the view that there is nothing to edit in this cell.
    if (index.column() != PropertyRow::kValueColumn || !row.opensEditor())
        return nullptr;
    if (row.kind == RowKind::Text || row.kind == RowKind::Color)
        return createTextEditor(row, parent);
    if (row.kind != RowKind::Number)
        return createChoiceEditor(row, parent);

    auto* editor = new NumberEditor(row.def, parent);
    // Else the value painted in the cell could show through the field.
    editor->setAutoFillBackground(true);
    connect(editor, &NumberEditor::stepped, this, [this, editor] { commit(editor); });
    return editor;
}

QLineEdit* PropertyDelegate::createTextEditor(const PropertyRow& row, QWidget* parent) const {
    auto* editor = new QLineEdit(parent);
    editor->setFrame(false);
    // By default a QLineEdit cuts its text at 32767 characters, and a longer value would be stored
    // shortened.
    editor->setMaxLength(std::numeric_limits<int>::max());
    // The catalogue's patterns are written for QRegExp, which is more lenient about ranges.
    const QRegExp pattern(row.kind == RowKind::Color ? "(#?([0-9A-Fa-f]{6}|[0-9A-Fa-f]{8}))?" : row.def.regexp);
    // A missing or broken pattern leaves the field without a validator, and it then takes any
    // text.
    if (!pattern.isEmpty() && pattern.isValid()) {
        editor->setValidator(new QRegExpValidator(pattern, editor));
        explainRefusals(*editor, row.kind == RowKind::Color ? "AARRGGBB" : localised(row.def.hint));
    }

    // The commit below may rebuild the rows, so the lambda captures the editor but not `row`. The
    // press goes to whichever row is current when the queued call runs.
    if (row.press) {
        QAction* button = editor->addAction(icon(row.pressIcon), QLineEdit::TrailingPosition);
        connect(button, &QAction::triggered, this, [this, editor] {
            commitAndClose(editor);
            // Later, because the button may open a dialog while the editor is on its way out.
            QMetaObject::invokeMethod(&m_browser, &CommonPropertyBrowser::pressCurrentRow, Qt::QueuedConnection);
        });
    }
    return editor;
}

QComboBox* PropertyDelegate::createChoiceEditor(const PropertyRow& row, QWidget* parent) const {
    auto* editor = new ChoiceBox(parent);
    // Makes the popup a plain scrolling list in every style; as a menu-like popup it would ignore
    // the limit on visible items.
    editor->setStyleSheet("QComboBox { combobox-popup: 0; }");
    editor->setMaxVisibleItems(kVisibleChoices);
    editor->setSizeAdjustPolicy(QComboBox::AdjustToMinimumContentsLengthWithIcon);
    auto* list = new QListView;
    // The view measures one entry instead of all, which keeps long lists quick to open.
    list->setUniformItemSizes(true);
    editor->setView(list);

    editor->setItemDelegate(new ChoiceDelegate(editor));

    // The longest line is found by its number of characters, so only one has to be measured. A
    // text of 500 pixels gives a list of 540, one of 700 stops at 600.
    QString longest;
    for (const PropertyChoice& choice : m_browser.choicesFor(row)) {
        // The text is for show, the value is the item's data and the hint its tooltip;
        // `editedValue` relies on these roles.
        editor->addItem(choice.text, choice.value);
        editor->setItemData(editor->count() - 1, choice.hint, Qt::ToolTipRole);
        if (const QString line = withHint(choice.text, choice.hint); line.size() > longest.size())
            longest = line;
    }
    list->setMinimumWidth(std::min(kWidestPopup, editor->fontMetrics().horizontalAdvance(longest) + kPopupMargin));

    if (row.kind == RowKind::Suggestions) {
        editor->setEditable(true);
        editor->setInsertPolicy(QComboBox::NoInsert);
        // Completion would make it hard to type a name that is the start of another.
        editor->setCompleter(nullptr);
    }
    // `activated` comes only from a choice by the user, so filling the box in `setEditorData`
    // commits nothing.
    connect(editor, qOverload<int>(&QComboBox::activated), this, [this, editor] { commitAndClose(editor); });
    return editor;
}

void PropertyDelegate::setEditorData(QWidget* editor, const QModelIndex& index) const {
    const PropertyRow& row = *m_browser.rowAt(index);
    // The view asks for this also when only the row's icon is set anew; what is being typed then stays.
    if (editor->property(kShownValue) == row.value)
        return;
    const bool opens = !editor->property(kShownValue).isValid();
    editor->setProperty(kShownValue, row.value);
    auto* number = qobject_cast<NumberEditor*>(editor);
    // After 1. is typed and committed the row holds 1, which the field still stands for. Writing 1
    // back would remove the point before the user gets to 1.5.
    if (!opens && editedValue(row, *editor) == row.value) {
        // The value has come from what is being typed, which goes on.
        if (number)
            number->remember(row.value);
    } else if (number) {
        number->setValue(row.value);
    } else if (auto* line = qobject_cast<QLineEdit*>(editor)) {
        line->setText(row.value);
    } else if (auto* box = qobject_cast<QComboBox*>(editor); box->isEditable()) {
        // The index goes first, because setting it replaces the text. A value that is not among
        // the entries gives -1, and the next line puts its text back.
        box->setCurrentIndex(box->findText(row.value));
        box->setEditText(row.value);
        box->lineEdit()->selectAll();
    } else {
        // A list starts with nothing chosen, since each pick is an entry to combine with the row's
        // value. An unknown value also shows blank, and is kept until something is picked.
        box->setCurrentIndex(row.kind == RowKind::List || row.isMixed() ? -1 : box->findData(row.value));
    }
}

void PropertyDelegate::setModelData(QWidget* editor, QAbstractItemModel*, const QModelIndex& index) const {
    PropertyRow& row = *m_browser.rowAt(index);
    const QString value = editedValue(row, *editor);
    // Objects with values of their own keep them until something is chosen for all.
    const auto* box = qobject_cast<const QComboBox*>(editor);
    // A chosen entry is passed on even when it equals the row's value; `commitValue` drops it
    // unless the row is mixed. The last branch refills a number field that was emptied although
    // its property needs a value.
    if (value != row.value || (box && box->currentIndex() >= 0))
        m_browser.commitValue(row, value);
    else if (auto* number = qobject_cast<NumberEditor*>(editor); number && number->text().isEmpty())
        number->setValue(value);
}

void PropertyDelegate::updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option,
                                            const QModelIndex&) const {
    // Leaves the grid lines at the left and the bottom of the cell uncovered.
    editor->setGeometry(option.rect.adjusted(1, 0, 0, -1));
}

void PropertyDelegate::commit(QWidget* editor) const {
    // The view answers this signal by calling `setModelData`; the editor stays open. The cast is
    // needed because Qt declares the editor functions const, but not the signals.
    emit const_cast<PropertyDelegate*>(this)->commitData(editor);
}

void PropertyDelegate::commitAndClose(QWidget* editor) const {
    // The value must be taken before the editor closes. Closing without a hint keeps the view from
    // moving on to another row.
    commit(editor);
    emit const_cast<PropertyDelegate*>(this)->closeEditor(editor);
}

} // namespace tessarine::level
