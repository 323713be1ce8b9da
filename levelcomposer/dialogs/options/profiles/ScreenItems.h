/*
 * Makes list rows for screens and keeps the screen's id in the row's data, so that a row leads
 * back to its screen without its name.
 */
#pragma once

// List rows that stand for screens.

#include "common/ui/Icons.h"
#include "project/model/items/Screen.h"

#include <QListWidget>

namespace tessarine::level {

inline constexpr int kScreenIdRole = Qt::UserRole + 1;

inline QListWidgetItem& addScreenItem(QListWidget& list, const Screen& screen) {
    // Passing the list adds the row to it and hands over ownership.
    auto* item = new QListWidgetItem(icon(screen.iconName()), screen.getName(), &list);
    item->setData(kScreenIdRole, screen.id());
    return *item;
}

[[nodiscard]] inline int screenIdOf(const QListWidgetItem& item) {
    return item.data(kScreenIdRole).toInt();
}

} // namespace tessarine::level
