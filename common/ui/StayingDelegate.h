#pragma once

#include <QFocusEvent>
#include <QStyledItemDelegate>

namespace tessarine {

/// Leaves a cell open while its writer looks into another window: what he types after that goes on in the text.
class StayingDelegate : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

protected:
    bool eventFilter(QObject* editor, QEvent* event) override {
        const bool leavesWindow = event->type() == QEvent::FocusOut &&
                                  static_cast<QFocusEvent*>(event)->reason() == Qt::ActiveWindowFocusReason;
        return !leavesWindow && QStyledItemDelegate::eventFilter(editor, event);
    }
};

} // namespace tessarine
