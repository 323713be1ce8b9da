#pragma once

#include "common/ui/NamedRows.h"
#include "textcomposer/app/session/TextsSession.h"

namespace tessarine::texts {

/// The folders and records of the open base. Its current item is the session's.
class TTreeView : public NamedRows<QTreeView> {
    Q_OBJECT

public:
    TTreeView(TextsSession& session, QWidget* parent);

    /// Makes the item current, shows it and gives the tree the keyboard.
    void reveal(const QModelIndex& index);

protected:
    void startDrag(Qt::DropActions actions) override;
    void currentChanged(const QModelIndex& current, const QModelIndex& previous) override;
    void focusOutEvent(QFocusEvent* event) override;

private:
    void showBase();
    /// By their paths.
    [[nodiscard]] QHash<QString, QModelIndex> folders() const;
    void followLock();

    TextsSession& m_session;
};

} // namespace tessarine::texts
