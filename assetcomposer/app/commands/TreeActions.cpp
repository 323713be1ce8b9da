/*
 * Binds the commands that cut, paste, delete and convert tree items, and picks the entries of the
 * tree's context menu. Cutting only remembers the items; nothing moves until a paste succeeds,
 * which then empties the list. The list holds plain pointers into the tree, so it is cleared when
 * the project changes and trimmed when items are about to be removed. The conversions share one
 * path that takes the current folder and goes to the item that results.
 */
#include "assetcomposer/app/commands/TreeActions.h"

#include "assetcomposer/base/TResourcesContainer.h"
#include "assetcomposer/base/resources/TAnimationResource.h"
#include "common/desktop/Opening.h"
#include "common/files/qt/QtFiles.h"

#include <QListWidget>

namespace tessarine::assets {

namespace {

// True for an empty folder too; only direct children are looked at.
bool holdsOnlyImages(const TTreeItem& folder) {
    for (int row = 0; row < folder.childCount(); ++row) {
        if (folder.child(row)->type() != ItemType::Image)
            return false;
    }
    return true;
}

// A direct child of a base has level 2. A folder there that holds only images is offered both
// conversions, to a container and to an animation; at level 3 only the one to an animation is
// left, and a base itself gets neither.
std::vector<Act> menuFor(const TTreeItem& item) {
    using enum Act;
    constexpr int kBaseLevel = 1;
    const bool folder = item.type() == ItemType::Folder;
    const bool container = item.type() == ItemType::Container;
    const bool inBase = item.level() == kBaseLevel + 1;

    std::vector<Act> ids{CreateFolder, Separator, AddImages, AddAnimation, AddSounds, AddVideos, Separator};
    const auto offer = [&ids](bool applies, std::initializer_list<Act> more) {
        if (applies)
            ids.insert(ids.end(), more);
    };
    offer(folder && inBase, {ConvertDirToContainer, Separator});
    offer(container && inBase, {ConvertContainerToDir, Separator});
    offer(folder || container, {MakeAllDynamic, MakeAllNotDynamic, Separator});
    offer(folder && item.level() > kBaseLevel && holdsOnlyImages(item), {ConvertDirToAnimation, Separator});
    offer(folder || container, {OpenDirectory, Separator});
    offer(!container, {Cut});
    offer(true, {Paste, Delete, Separator});
    offer(item.type() == ItemType::Image, {ReplaceImage});
    return ids;
}

} // namespace

TreeActions::TreeActions(const Workbench& bench, EditorDataTransfer& link) : CommandGroup(bench) {
    m_actions.bind(Act::Cut, this, [this] { setCutList(m_form.tree.selectedItems()); });
    bindProjectChange(Act::Paste, [this](TProject&) { paste(); });
    bindProjectChange(Act::Delete, [this, &link](TProject& project) {
        // The tool bar's button is about what is marked where the keys are.
        const TAnimationPropertiesWidget& animation = *m_form.panels.animation;
        // The two early returns hand the command to the animation's frames or its order table, and
        // no tree item is deleted.
        if (animation.frameList().hasFocus() && !animation.selectedFrames().isEmpty())
            return m_actions[Act::DeleteAnimFiles].trigger();
        if (animation.orderTable().hasFocus() && animation.orderTable().selectionModel()->hasSelection())
            return animation.orderTable().removeSelectedRows();
        if (!deleteItems(m_form.tree.selectedItems(), link.idsInUse()))
            return;
        // Read after the deletion, since the item that was current before may be gone.
        const TTreeItem* shown = m_form.tree.currentTreeItem();
        const bool isImage = shown && shown->type() == ItemType::Image;
        logStep(project, isImage ? "if selected item is image - DisplayOneFrame(Frame)"
                                 : "if selected item is not image - DisplayOneFrame(Null)");
        logStep(project, "DeleteResource End");
    });
    bindProjectChange(Act::ConvertDirToContainer, [this](TProject&) { convert(convertDirToContainer); });
    bindProjectChange(Act::ConvertDirToAnimation, [this, &link](TProject&) {
        convert([&link](TResourcesDir& folder) { return convertDirToAnimation(folder, link.idsInUse()); });
    });
    bindProjectChange(Act::ConvertContainerToDir, [this](TProject&) {
        convert([](TResourcesDir& folder) {
            // A folder that is no container gives null and is left as it is.
            auto* container = dynamic_cast<TResourcesContainer*>(&folder);
            return container ? convertContainerToDir(*container) : nullptr;
        });
    });
    m_actions.bind(Act::OpenDirectory, this, [this] {
        if (!m_selection.currentFolder())
            return;
        // A new folder has no directory before its first file.
        QString directory = m_selection.currentFolder()->directory();
        // Goes up one step at a time to the nearest directory on disk: if p/art exists and
        // p/art/new does not, p/art is opened.
        while (!QFileInfo(directory).isDir())
            directory = QFileInfo(directory).path();
        if (const Status opened = openFolder(toPath(directory)); !opened)
            m_prompts.warn({}, reasonOf(opened));
    });

    connect(&m_form.tree, &QWidget::customContextMenuRequested, this, &TreeActions::ShowTreeCustomMenu);
    connect(&m_session, &ProjectSession::projectChanged, this, [this] { setCutList({}); });
    connect(&m_form.tree.projectModel(), &TProjectModel::aboutToRemoveItem, this, [this](const TTreeItem* removed) {
        const auto leaves = [removed](const TTreeItem* item) { return item->isWithin(*removed); };
        m_cutList.erase(std::remove_if(m_cutList.begin(), m_cutList.end(), leaves), m_cutList.end());
    });
}

void TreeActions::setCutList(const TreeItems& items) {
    m_cutList = items;
    emit cutListChanged();
}

void TreeActions::paste() {
    TTreeItem* target = m_form.tree.selectedItems().value(0);
    // Nothing is moved without a selected target, or onto an item that is itself cut. A null
    // result keeps the cut list, so the user can try another target.
    TTreeItem* last = target && !m_cutList.contains(target) ? moveItems(m_cutList, *target) : nullptr;
    if (!last)
        return;
    setCutList({});
    m_form.tree.ShowItemInView(last);
}

void TreeActions::convert(const std::function<TTreeItem*(TResourcesDir&)>& conversion) {
    // The conversion may replace the folder, so the tree goes to the item it returns and not to
    // the old one.
    if (TResourcesDir* folder = m_selection.currentFolder())
        m_form.tree.goToItem(conversion(*folder));
}

void TreeActions::ShowTreeCustomMenu(QPoint point) {
    if (const TTreeItem* item = m_form.tree.currentTreeItem(); item && m_selection.currentFolder())
        m_actions.popUp(m_form.tree, point, menuFor(*item));
}

} // namespace tessarine::assets
