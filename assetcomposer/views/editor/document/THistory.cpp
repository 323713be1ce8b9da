/*
 * Keeps whole states on two stacks, so a step back or forth only moves an item and hands out a
 * copy. The back of the done stack is the state on show. The caller keeps the loaded state and
 * falls back on it when undo() returns nothing.
 */
#include "assetcomposer/views/editor/document/THistory.h"

#include <QDebug>

namespace tessarine::assets {

void THistory::push(THistoryItem item) {
    if (item.kind == THistoryItem::Kind::Erase)
        qInfo() << "incoming erase ::::    " << item.data.toStringList();
    m_done.push_back(std::move(item));
    m_undone.clear();
}

std::optional<THistoryItem> THistory::undo() {
    if (m_done.empty()) {
        qInfo("THistory::undo() :: history is empty!");
        return std::nullopt;
    }
    m_undone.push_back(std::move(m_done.back()));
    m_done.pop_back();
    // After steps A and B, the first undo returns A; the second returns nothing, yet A can still
    // be redone.
    if (m_done.empty()) {
        qInfo("THistory::undo() :: last history element moved to redoHistory!");
        return std::nullopt;
    }
    return m_done.back();
}

std::optional<THistoryItem> THistory::redo() {
    if (m_undone.empty()) {
        qInfo("THistory::redo() :: redoHistory is empty!");
        return std::nullopt;
    }
    m_done.push_back(std::move(m_undone.back()));
    m_undone.pop_back();
    return m_done.back();
}

void THistory::clear() {
    m_done.clear();
    m_undone.clear();
}

} // namespace tessarine::assets
