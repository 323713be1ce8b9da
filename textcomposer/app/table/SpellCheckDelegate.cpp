#include "textcomposer/app/table/SpellCheckDelegate.h"

#include "textcomposer/app/dialogs/TImageAcceptDialog.h"
#include "textcomposer/app/table/SpellCheckItem.h"
#include "textcomposer/app/table/TextEdit.h"

#include <QColorDialog>
#include <QPainter>

namespace tessarine::texts {

void SpellCheckDelegate::paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const {
    const auto verdicts = index.data(kVerdictsRole).value<WordAndFlagList>();
    const bool allCorrect = std::ranges::all_of(verdicts, &QPair<QString, bool>::second);
    const bool fromRight = index.data().toString().isRightToLeft();
    // A right-to-left sentence may hold words of both directions, which only Qt puts in order.
    if (verdicts.isEmpty() || (allCorrect && fromRight))
        return QStyledItemDelegate::paint(painter, option, index);

    const bool selected = option.state.testFlag(QStyle::State_Selected);
    painter->save();
    if (selected)
        painter->fillRect(option.rect, option.palette.highlight());
    const QColor normal = option.palette.color(selected ? QPalette::HighlightedText : QPalette::Text);
    const Qt::Alignment alignment = fromRight ? Qt::AlignRight | Qt::AlignVCenter : option.displayAlignment;
    QRect free = option.rect;
    for (const auto& [word, correct] : verdicts) {
        if (!free.isValid())
            break;
        const QString text = fromRight ? word + ' ' : ' ' + word;
        painter->setPen(correct ? normal : QColor(Qt::red));
        painter->drawText(free, static_cast<int>(alignment) | Qt::TextSingleLine,
                          option.fontMetrics.elidedText(text, Qt::ElideRight, free.width()));
        const int width = option.fontMetrics.horizontalAdvance(text);
        free.adjust(fromRight ? 0 : width, 0, fromRight ? -width : 0, 0);
    }
    if (!allCorrect) {
        painter->setPen(Qt::red);
        painter->drawRect(option.rect.adjusted(0, 0, -1, -1));
    }
    painter->restore();
}

QWidget* SpellCheckDelegate::createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex&) const {
    auto* editor = new TextEdit(parent);
    editor->setWordWrapMode(QTextOption::NoWrap);
    editor->setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    editor->setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
    editor->document()->setDocumentMargin(1);
    connect(editor, &TextEdit::editingFinished, this, &SpellCheckDelegate::commitAndCloseEditor);
    return editor;
}

void SpellCheckDelegate::updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option,
                                              const QModelIndex&) const {
    QRect room = option.rect;
    room.setRight(std::max(room.right(), editor->parentWidget()->rect().right()));
    editor->setGeometry(room);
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
    const QPersistentModelIndex cell = index;
    QWidget* window = editor->window();
    const auto askColor = [window] { return QColorDialog::getColor(Qt::white, window); };
    const auto askResourceId = [this, window] {
        TImageAcceptDialog dialog(m_session, window);
        return dialog.exec() == QDialog::Accepted ? dialog.resourceId() : QString();
    };
    const QString text = resolveMarkup(static_cast<TextEdit*>(editor)->text(), askColor, askResourceId);
    model->setData(cell, text, Qt::DisplayRole);
}

void SpellCheckDelegate::commitAndCloseEditor() {
    const QPointer editor = qobject_cast<QWidget*>(sender());
    emit commitData(editor);
    if (editor)
        emit closeEditor(editor);
}

} // namespace tessarine::texts
