#include "textcomposer/app/table/TextEdit.h"

#include "common/ui/Icons.h"
#include "common/ui/PlainTexts.h"

#include <QKeyEvent>
#include <QMenu>
#include <QMimeData>

#include <cmath>

namespace tessarine::texts {

namespace {

constexpr char kColorPlaceholder[] = "$c0xFF[color input]";
constexpr char kIdPlaceholder[] = "$c0xFF[id input]";

} // namespace

TextEdit::TextEdit(QWidget* parent) : QTextEdit(parent) {
    // It reaches over other cells, which a click that it leaves unused would choose.
    setAttribute(Qt::WA_NoMousePropagation);
    setContextMenuPolicy(Qt::CustomContextMenu);
    connect(this, &QWidget::customContextMenuRequested, this, &TextEdit::showContextMenu);
}

QString TextEdit::text() const {
    return document()->toRawText().replace(QChar::ParagraphSeparator, '\n');
}

void TextEdit::growWithText() {
    const int frame = width() - viewport()->width() + cursorWidth();
    const int needed = static_cast<int>(std::ceil(document()->idealWidth())) + frame;
    const int room = parentWidget() ? parentWidget()->rect().right() + 1 - x() : needed;
    if (width() < needed)
        resize(std::max(width(), std::min(needed, room)), height());
}

void TextEdit::keyPressEvent(QKeyEvent* event) {
    // Qt leaves these to an editor that could take them into its text.
    switch (event->key()) {
    case Qt::Key_Return:
    case Qt::Key_Enter:
        return emit editingFinished();
    case Qt::Key_Tab:
        return emit editingFinished(QAbstractItemDelegate::EditNextItem);
    case Qt::Key_Backtab:
        return emit editingFinished(QAbstractItemDelegate::EditPreviousItem);
    case Qt::Key_F2:
        // After Tab the whole text is selected, and the next letter would replace it.
        return moveCursor(QTextCursor::End);
    default:
        QTextEdit::keyPressEvent(event);
    }
}

void TextEdit::wheelEvent(QWheelEvent* event) {
    QTextEdit::wheelEvent(event);
    if (!event->isAccepted())
        QCoreApplication::sendEvent(parentWidget(), event);
}

void TextEdit::insertFromMimeData(const QMimeData* source) {
    if (source->hasText())
        // Office programs copy the line breaks of Shift+Enter as one of these, which no game knows.
        insertPlainText(withoutLineEnd(source->text().replace('\v', '\n').replace(QChar::LineSeparator, '\n')));
    else
        QTextEdit::insertFromMimeData(source);
}

void TextEdit::showContextMenu(const QPoint& position) {
    QMenu* menu = createStandardContextMenu();
    menu->setAttribute(Qt::WA_DeleteOnClose);
    menu->addSeparator();
    // Queued, because each ends the edit, and the menu goes with the editor.
    connect(menu->addAction(icon("palette"), tr("show color editor")), &QAction::triggered, this,
            &TextEdit::updateTextColor, Qt::QueuedConnection);
    connect(menu->addAction(icon("image"), tr("add res id")), &QAction::triggered, this, &TextEdit::updateImgID,
            Qt::QueuedConnection);
    menu->popup(mapToGlobal(position));
}

void TextEdit::updateTextColor() {
    QTextCursor cursor = textCursor();
    cursor.setPosition(cursor.selectionStart());
    cursor.insertText(kColorPlaceholder);
    emit editingFinished();
}

void TextEdit::updateImgID() {
    m_replacedText = textCursor().selectedText().replace(QChar::ParagraphSeparator, '\n');
    insertPlainText(kIdPlaceholder);
    emit editingFinished();
}

QString resolveMarkup(QString text, const std::function<QColor()>& askColor,
                      const std::function<QString()>& askResourceId, const QString& replaced) {
    if (text.contains(kColorPlaceholder)) {
        const QColor color = askColor();
        text.replace(kColorPlaceholder, color.isValid() ? "$c0xFF" + color.name().mid(1).toUpper() : QString());
    }
    if (text.contains(kIdPlaceholder)) {
        const QString id = askResourceId();
        text.replace(kIdPlaceholder, id.isEmpty() ? replaced : "$id" + id);
    }
    return text;
}

} // namespace tessarine::texts
