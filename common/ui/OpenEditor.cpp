#include "common/ui/OpenEditor.h"

#include <QAbstractItemView>
#include <QAbstractSpinBox>
#include <QLineEdit>
#include <QPointer>

namespace tessarine {

namespace {

constexpr char kLeftText[] = "leftText";

} // namespace

void commitOpenEditor(QAbstractItemView& view, AfterCommit after) {
    const QPointer<QWidget> editor = view.indexWidget(view.currentIndex());
    if (!editor)
        return;
    const QPointer<QAbstractItemDelegate> delegate = view.itemDelegate();
    const QPointer<QLineEdit> line = qobject_cast<QLineEdit*>(editor);
    const QString typed = line ? line->text() : QString();
    const int cursor = line ? line->cursorPosition() : 0;
    emit delegate->commitData(editor);
    // Qt's own delegate sets the text anew, and without the blank after which the next word is to come.
    if (line && line->text() != typed && line->text() == typed.trimmed())
        line->setText(typed);
    if (line && line->cursorPosition() != cursor)
        line->setCursorPosition(cursor);
    if (after == AfterCommit::KeepEditor && editor)
        noteLeftOpen(*editor);
    // The new value may have replaced the view's rows, or closed the view itself.
    if (after == AfterCommit::CloseEditor && delegate && editor)
        emit delegate->closeEditor(editor);
}

void noteLeftOpen(QObject& editor) {
    if (qobject_cast<QAbstractSpinBox*>(&editor))
        editor.setProperty(kLeftText, editor.property("text"));
}

bool isLeftNumber(QObject& editor) {
    const QVariant left = editor.property(kLeftText);
    editor.setProperty(kLeftText, {});
    return left.isValid() && left == editor.property("text");
}

} // namespace tessarine
