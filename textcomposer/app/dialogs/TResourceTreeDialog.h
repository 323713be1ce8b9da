#pragma once

#include "textcomposer/base/exchange/ResourceBase.h"

#include <QDialog>
#include <QTreeWidget>

namespace tessarine::texts {

/// Shows the images of a resource base in their folders, for the writer to tick the folders to make records from.
class TResourceTreeDialog : public QDialog {
    Q_OBJECT

public:
    TResourceTreeDialog(const QString& resourceFile, Prompts& prompts, QWidget* parent);

    [[nodiscard]] const ResourceFolder& images() const { return m_root; }

private:
    void addFolder(ResourceFolder& folder, QTreeWidgetItem* parent);

    ResourceFolder m_root;
    QHash<const QTreeWidgetItem*, ResourceFolder*> m_folders;
};

} // namespace tessarine::texts
