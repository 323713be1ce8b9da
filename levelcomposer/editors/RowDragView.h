#pragma once

#include "common/ui/NamedRows.h"

#include <QAbstractItemView>
#include <QDrag>
#include <QDropEvent>
#include <QMimeData>
#include <QPointer>

#include <functional>

namespace tessarine::level {

/// Where dragged rows are let go.
struct DropPlace {
    /// Invalid below the last row.
    QModelIndex index;
    bool inLowerHalf = false;
};

/// A list or tree whose selected rows can be dragged within it. It only tells of a drop, and never moves or removes
/// a row itself: the rows follow the data.
template <typename View>
class RowDragView : public NamedRows<View> {
public:
    using Receiver = std::function<void(const DropPlace&)>;

    /// Until this is called nothing can be dragged.
    void allowDrags(Receiver receiver) {
        m_receiver = std::move(receiver);
        this->setDragDropMode(QAbstractItemView::DragDrop);
        this->setDefaultDropAction(Qt::MoveAction);
    }

    /// The data of a drag of the selection. It is the only data that the view takes from then on.
    [[nodiscard]] std::unique_ptr<QMimeData> beginDrag() {
        std::unique_ptr<QMimeData> dragged(this->model()->mimeData(this->selectedIndexes()));
        m_dragged = dragged.get();
        return dragged;
    }

protected:
    [[nodiscard]] virtual bool takesDropAt(const DropPlace& /*place*/) const { return true; }

    void startDrag(Qt::DropActions) override {
        if (std::unique_ptr<QMimeData> dragged = beginDrag()) {
            auto* drag = new QDrag(this);
            drag->setMimeData(dragged.release());
            drag->exec(Qt::MoveAction);
        }
    }

    void dragEnterEvent(QDragEnterEvent* event) override {
        View::dragEnterEvent(event);
        event->setAccepted(isOwn(*event));
    }

    void dragMoveEvent(QDragMoveEvent* event) override {
        View::dragMoveEvent(event);
        event->setAccepted(isOwn(*event) && takesDropAt(placeOf(*event)));
    }

    void dropEvent(QDropEvent* event) override {
        QDragLeaveEvent leave;
        View::dragLeaveEvent(&leave);
        const DropPlace place = placeOf(*event);
        event->setAccepted(isOwn(*event) && takesDropAt(place));
        if (event->isAccepted())
            m_receiver(place);
    }

private:
    [[nodiscard]] bool isOwn(const QDropEvent& event) const {
        return m_receiver && m_dragged && event.mimeData() == m_dragged;
    }

    [[nodiscard]] DropPlace placeOf(const QDropEvent& event) const {
        const QModelIndex index = this->indexAt(event.pos());
        return {index, event.pos().y() >= this->visualRect(index).center().y()};
    }

    Receiver m_receiver;
    QPointer<QMimeData> m_dragged;
};

} // namespace tessarine::level
