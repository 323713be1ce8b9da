/*
 * Reads a resource file into a folder tree, mirrors it in a tree widget and writes each tick back
 * to the folder it belongs to. images() then returns the whole tree with the ticks in it. If the
 * file can't be read, the tree is built from an empty list of frames.
 */
#include "textcomposer/app/dialogs/TResourceTreeDialog.h"

#include "common/ui/Controls.h"
#include "common/ui/Icons.h"

namespace tessarine::texts {

TResourceTreeDialog::TResourceTreeDialog(const QString& resourceFile, Prompts& prompts, QWidget* parent)
    : QDialog(parent, Qt::Dialog | Qt::WindowStaysOnTopHint),
      m_root(resourceTree(readFrames(resourceFile, prompts).value_or(std::vector<TFrame>()))) {
    constexpr QSize kSize(440, 300);
    setWindowTitle(tr("Tree of resources"));
    auto* tree = new QTreeWidget(this);
    tree->setHeaderHidden(true);
    addFolder(m_root, tree->invisibleRootItem());
    tree->topLevelItem(0)->setExpanded(true);
    // Connected after the tree is filled, so the initial unticked states don't run it. Image rows
    // aren't in m_folders and yield null.
    connect(tree, &QTreeWidget::itemChanged, this, [this](const QTreeWidgetItem* item) {
        if (ResourceFolder* folder = m_folders.value(item))
            folder->checked = item->checkState(0) == Qt::Checked;
    });

    setLayout(column({tree, okCancelButtons(*this)}));
    resize(kSize);
}

void TResourceTreeDialog::addFolder(ResourceFolder& folder, QTreeWidgetItem* parent) {
    auto* item = new QTreeWidgetItem(parent, {folder.name});
    item->setIcon(0, icon("folder"));
    item->setCheckState(0, Qt::Unchecked);
    // Points into m_root, so its folders must not be moved, added or removed while the dialog
    // lives.
    m_folders[item] = &folder;
    for (ResourceFolder& inner : folder.folders)
        addFolder(inner, item);
    for (const TFrame& image : folder.images)
        (new QTreeWidgetItem(item, {image.name}))->setIcon(0, icon("image"));
}

} // namespace tessarine::texts
