#include "common/ui/OpenEditor.h"

#include <QAbstractItemView>
#include <QPointer>

namespace tessarine {

void commitOpenEditor(QAbstractItemView& view, AfterCommit after) {
    const QPointer<QWidget> editor = view.indexWidget(view.currentIndex());
    if (!editor)
        return;
    const QPointer<QAbstractItemDelegate> delegate = view.itemDelegate();
    emit delegate->commitData(editor);
    // The new value may have replaced the view's rows, or closed the view itself.
    if (after == AfterCommit::CloseEditor && delegate && editor)
        emit delegate->closeEditor(editor);
}

} // namespace tessarine
