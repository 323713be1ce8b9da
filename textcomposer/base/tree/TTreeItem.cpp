/*
 * Works out an item's place from its parents. The remembered row is only a hint, checked against
 * the parent before use.
 */
#include "textcomposer/base/tree/TTreeItem.h"

#include "textcomposer/base/tree/TTextDirectory.h"

namespace tessarine::texts {

int TTreeItem::row() const {
    if (!m_parent)
        return 0;
    if (m_parent->child(m_row) != this) {
        for (int row = 0; row < m_parent->childCount(); ++row)
            m_parent->child(row)->m_row = row;
    }
    return m_row;
}

QString TTreeItem::path() const {
    QString path;
    // Stops at the item without a parent, whose name is left out: a record in folder A of the top
    // folder T gets "T/A/".
    for (const TTreeItem* folder = m_parent; folder && folder->m_parent; folder = folder->m_parent)
        path.prepend('/').prepend(folder->name());
    return path;
}

} // namespace tessarine::texts
