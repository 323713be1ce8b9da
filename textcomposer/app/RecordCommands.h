#pragma once

#include "common/ui/TAskNameDialog.h"
#include "textcomposer/app/TTreeView.h"
#include "textcomposer/app/session/EditorDataTransfer.h"

#include <QCoreApplication>

namespace tessarine::texts {

/// Adds, deletes and finds records and folders. Without an open base the commands do nothing.
class RecordCommands {
    Q_DECLARE_TR_FUNCTIONS(RecordCommands)

public:
    RecordCommands(TextsSession& session, EditorDataTransfer& link, TTreeView& tree)
        : m_session(session), m_link(link), m_tree(tree) {}

    void addTextRecord();
    void addUrlRecord();
    void createDirectory();
    /// Deletes what is selected, but for what the base protects.
    void deleteRecord();
    /// Selects the record with that id. A negative id does nothing.
    void findText(int id);

private:
    void addRecord(ItemKind kind, const QString& title, const QString& plea);
    /// Empty when cancelled.
    [[nodiscard]] QString askName(const TAskNameDialog::Check& check = {});
    /// Names what goes, and first what the game uses. Only the question about a single record that is known to be
    /// unused can be silenced.
    [[nodiscard]] bool confirmDeletion(const QModelIndexList& doomed, const UsedIds& used);

    TextsSession& m_session;
    EditorDataTransfer& m_link;
    TTreeView& m_tree;
};

} // namespace tessarine::texts
