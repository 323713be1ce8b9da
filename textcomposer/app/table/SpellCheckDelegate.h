#pragma once

#include "textcomposer/app/session/TextsSession.h"

#include <QStyledItemDelegate>

namespace tessarine::texts {

/// Draws misspelt words in red inside a red frame, and edits cells with a `TextEdit`.
class SpellCheckDelegate : public QStyledItemDelegate {
    Q_OBJECT

public:
    SpellCheckDelegate(const TextsSession& session, QObject* parent)
        : QStyledItemDelegate(parent), m_session(session) {}

    void paint(QPainter* painter, const QStyleOptionViewItem& option, const QModelIndex& index) const override;
    QWidget* createEditor(QWidget* parent, const QStyleOptionViewItem&, const QModelIndex&) const override;
    /// Gives a sentence the room that it needs, up to the table's edge, however narrow or wide its column.
    void updateEditorGeometry(QWidget* editor, const QStyleOptionViewItem& option, const QModelIndex&) const override;
    void setEditorData(QWidget* editor, const QModelIndex& index) const override;
    void setModelData(QWidget* editor, QAbstractItemModel* model, const QModelIndex& index) const override;

protected:
    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override;

private:
    void commitAndCloseEditor(EndEditHint next);

    const TextsSession& m_session;
};

} // namespace tessarine::texts
