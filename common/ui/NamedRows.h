#pragma once

#include <QMouseEvent>
#include <QTreeView>

namespace tessarine {

/// A list or tree of names. Tab ends a name as Return does: Qt would open the next one, which the next word would
/// replace. And a press that selects nothing, as on an arrow, neither drags nor selects when the hand slips.
template <typename View>
class NamedRows : public View {
public:
    using View::View;

protected:
    /// For a press that the view keeps to itself.
    void ignoreMoves() { m_followsMoves = false; }

    void closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) override {
        const bool goesOn =
            hint == QAbstractItemDelegate::EditNextItem || hint == QAbstractItemDelegate::EditPreviousItem;
        View::closeEditor(editor, goesOn ? QAbstractItemDelegate::SubmitModelCache : hint);
    }

    void mousePressEvent(QMouseEvent* event) override {
        const QModelIndex index = this->indexAt(event->pos());
        const bool wasOpen = isOpen(index);
        View::mousePressEvent(event);
        m_followsMoves =
            isOpen(index) == wasOpen && this->selectionModel() && this->selectionModel()->isSelected(index);
    }

    void mouseMoveEvent(QMouseEvent* event) override {
        if (m_followsMoves || event->buttons() == Qt::NoButton)
            View::mouseMoveEvent(event);
    }

private:
    [[nodiscard]] bool isOpen(const QModelIndex& index) const {
        if constexpr (std::is_base_of_v<QTreeView, View>)
            return this->isExpanded(index);
        else
            return false;
    }

    bool m_followsMoves = false;
};

} // namespace tessarine
