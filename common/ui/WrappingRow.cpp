#include "common/ui/WrappingRow.h"

#include <algorithm>

namespace tessarine {

namespace {

int heightOf(const std::vector<QLayoutItem*>& row) {
    int height = 0;
    for (const QLayoutItem* item : row)
        height = std::max(height, item->sizeHint().height());
    return height;
}

} // namespace

WrappingRow::~WrappingRow() = default;

void WrappingRow::addLayout(QLayout* layout) {
    addChildLayout(layout);
    addItem(layout);
}

QLayoutItem* WrappingRow::itemAt(int index) const {
    return index >= 0 && index < count() ? m_items[index].get() : nullptr;
}

QLayoutItem* WrappingRow::takeAt(int index) {
    if (!itemAt(index))
        return nullptr;
    QLayoutItem* item = m_items[index].release();
    m_items.erase(m_items.begin() + index);
    return item;
}

int WrappingRow::heightForWidth(int width) const {
    const std::vector<Row> rows = rowsFor(width - withMargins({}).width());
    int height = std::max(0, static_cast<int>(rows.size()) - 1) * spacing();
    for (const Row& row : rows)
        height += heightOf(row);
    return withMargins({0, height}).height();
}

QSize WrappingRow::minimumSize() const {
    QSize size;
    for (const auto& item : m_items)
        size = size.expandedTo(item->minimumSize());
    return withMargins(size);
}

QSize WrappingRow::sizeHint() const {
    QSize size(0, 0);
    for (const auto& item : m_items) {
        if (!item->isEmpty())
            size = {size.width() + (size.isEmpty() ? 0 : spacing()) + item->sizeHint().width(),
                    std::max(size.height(), item->sizeHint().height())};
    }
    return withMargins(size);
}

void WrappingRow::setGeometry(const QRect& place) {
    QLayout::setGeometry(place);
    const QRect room = place.marginsRemoved(contentsMargins());
    QPoint corner = room.topLeft();
    for (const Row& row : rowsFor(room.width())) {
        const int height = heightOf(row);
        for (QLayoutItem* item : row) {
            item->setGeometry({corner, QSize(std::min(item->sizeHint().width(), room.width()), height)});
            corner.rx() += item->sizeHint().width() + spacing();
        }
        corner = {room.left(), corner.y() + height + spacing()};
    }
}

std::vector<WrappingRow::Row> WrappingRow::rowsFor(int width) const {
    std::vector<Row> rows;
    int used = 0;
    for (const auto& item : m_items) {
        if (item->isEmpty())
            continue;
        const int wanted = item->sizeHint().width();
        if (rows.empty() || used + spacing() + wanted > width) {
            rows.emplace_back();
            used = wanted;
        } else {
            used += spacing() + wanted;
        }
        rows.back().push_back(item.get());
    }
    return rows;
}

QSize WrappingRow::withMargins(QSize content) const {
    const QMargins margins = contentsMargins();
    return content + QSize(margins.left() + margins.right(), margins.top() + margins.bottom());
}

} // namespace tessarine
