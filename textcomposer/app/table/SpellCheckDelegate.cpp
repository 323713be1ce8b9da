/*
 * Draws table cells whose model can supply a verdict for each word, and runs the text editor that
 * opens in them. A cell without a misspelt word is left to the stock delegate; otherwise the style
 * draws the empty cell and a text layout puts the sentence on top with red ranges. An edit passes
 * from the editor's signal through commitAndCloseEditor to setModelData, which resolves markup
 * before the model gets the text. Resolving may open a dialog with its own event loop, so the cell
 * and the editor are held by handles that notice when they go.
 */
#include "textcomposer/app/table/SpellCheckDelegate.h"

#include "common/ui/PlainTexts.h"
#include "textcomposer/app/dialogs/TImageAcceptDialog.h"
#include "textcomposer/app/table/SpellCheckItem.h"
#include "textcomposer/app/table/TextEdit.h"

#include <QColorDialog>
#include <QPainter>
#include <QTextLayout>

#include <utility>

namespace tessarine::texts {

// The stock paint calls this too, so cells with and without mistakes get their direction in the
// same way.
void SpellCheckDelegate::initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const {
    QStyledItemDelegate::initStyleOption(option, index);
    setOwnDirection(*option);
}

void SpellCheckDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const {
    QVector<QTextLayout::FormatRange> misspelt;
    QTextCharFormat red;
    red.setForeground(Qt::red);
    int start = 0;
    for (const auto& [word, correct] : index.data(kVerdictsRole).value<WordAndFlagList>()) {
        if (!correct)
            misspelt.append({start, word.size(), red});
        // The text was split at single spaces, hence the extra 1. In "teh big cta" the words start
        // at 0, 4 and 8. Two spaces in a row yield an empty word, which still moves the start on
        // by one.
        start += word.size() + 1;
    }
    if (misspelt.isEmpty())
        return QStyledItemDelegate::paint(painter, option, index);

    QStyleOptionViewItem cell = option;
    initStyleOption(&cell, index);
    const QStyle& style = *option.widget->style();
    // Qt's common style insets item text by the same amount, so a sentence stays put when its last
    // mistake is corrected.
    const int margin = style.pixelMetric(QStyle::PM_FocusFrameHMargin, nullptr, option.widget) + 1;
    const QRect room = option.rect.adjusted(margin, 0, -margin, 0);
    // Taking the text out leaves the style to draw background, selection and focus without the
    // words. One character replaces another, so the offsets in misspelt still fit.
    const QString text = std::exchange(cell.text, {}).replace(QChar::LineSeparator, ' ');
    style.drawControl(QStyle::CE_ItemViewItem, &cell, painter, option.widget);

    // Only as a whole is a sentence with words of both directions put in order.
    QTextLayout layout(cell.fontMetrics.elidedText(text, Qt::ElideRight, room.width()), cell.font);
    QTextOption order(QStyle::visualAlignment(cell.direction, cell.displayAlignment));
    order.setTextDirection(cell.direction);
    layout.setTextOption(order);
    layout.setFormats(misspelt);
    layout.beginLayout();
    layout.createLine().setLineWidth(room.width());
    layout.endLayout();
    const bool selected = option.state.testFlag(QStyle::State_Selected);
    painter->save();
    painter->setPen(option.palette.color(selected ? QPalette::HighlightedText : QPalette::Text));
    layout.draw(painter, {qreal(room.x()), room.y() + (room.height() - layout.boundingRect().height()) / 2});
    painter->setPen(Qt::red);
    // A one-pixel outline reaches one pixel beyond its rectangle at the right and bottom, which
    // would spill into the neighbouring cells.
    painter->drawRect(option.rect.adjusted(0, 0, -1, -1));
    painter->restore();
}

QWidget* SpellCheckDelegate::createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex&) const {
    auto* editor = new TextEdit(parent);
    editor->setWordWrapMode(QTextOption::NoWrap);
    editor->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    editor->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    editor->document()->setDocumentMargin(1);
    connect(editor, &QTextEdit::textChanged, editor, &TextEdit::growWithText);
    connect(editor, &TextEdit::editingFinished, this, &SpellCheckDelegate::commitAndCloseEditor);
    return editor;
}

void SpellCheckDelegate::updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option,
                                              const QModelIndex&) const {
    const QRect table = editor->parentWidget()->rect();
    QRect room = option.rect;
    // A cell scrolled out to the left keeps its own rectangle. One from -200 to -101 would
    // otherwise get the left edge 0 and so a negative width.
    if (room.right() > table.left()) {
        room.setLeft(std::max(room.left(), table.left()));
        room.setRight(std::min(room.right(), table.right()));
    }
    editor->setGeometry(room);
    static_cast<TextEdit*>(editor)->growWithText();
}

void SpellCheckDelegate::setEditorData(QWidget* editor, const QModelIndex& index) const {
    // A save stores the text while the writer goes on typing, which must not move the cursor.
    auto* edit = static_cast<TextEdit*>(editor);
    if (const QString text = index.data().toString(); text != edit->text()) {
        edit->setPlainText(text);
        edit->moveCursor(QTextCursor::End);
    }
}

void SpellCheckDelegate::setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const {
    // A plain index could point to another cell, or none, if the table changes while a dialog is
    // open.
    const QPersistentModelIndex cell = index;
    QWidget* window = editor->window();
    const auto askColor = [window] { return QColorDialog::getColor(Qt::white, window); };
    const auto askResourceId = [this, window] {
        TImageAcceptDialog dialog(m_session, window);
        // A cancelled dialog counts as an empty id.
        return dialog.exec() == QDialog::Accepted ? dialog.resourceId() : QString();
    };
    const auto* edit = static_cast<TextEdit*>(editor);
    const QString text = resolveMarkup(edit->text(), askColor, askResourceId, edit->replacedText());
    model->setData(cell, text, Qt::DisplayRole);
}

void SpellCheckDelegate::commitAndCloseEditor(EndEditHint next) {
    // sender() is the editor whose signal led here, so this must not be called directly. The
    // commit can run a dialog, during which the editor may be destroyed; the pointer is then null
    // and nothing is left to close.
    const QPointer editor = qobject_cast<QWidget*>(sender());
    emit commitData(editor);
    if (editor)
        emit closeEditor(editor, next);
}

} // namespace tessarine::texts
