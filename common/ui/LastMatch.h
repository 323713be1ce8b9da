#pragma once

#include <QPersistentModelIndex>
#include <QVariantList>

namespace tessarine {

/// What "Find next" has found last: the same search of a whole tree goes on behind it, and another one starts anew.
class LastMatch {
public:
    /// Where to go on; invalid at the beginning, and after a search that has found nothing more.
    [[nodiscard]] QModelIndex of(const QVariantList& search) const {
        return search == m_search ? QModelIndex(m_row) : QModelIndex();
    }

    void remember(const QVariantList& search, const QModelIndex& found) {
        m_search = search;
        m_row = found;
    }

private:
    QVariantList m_search;
    QPersistentModelIndex m_row;
};

} // namespace tessarine
