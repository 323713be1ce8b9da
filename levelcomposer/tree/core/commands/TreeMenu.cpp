/*
 * Picks the context menu entries for a tree row from the kind of its item, the locks and, for
 * objects, whether the debugger is shown. contextMenuOf takes the groups of menuOfKind, which has
 * a builder each for screens, scenes and objects, and adds the folding entries last. Commands are
 * only listed here; whether one is enabled is not asked.
 */
#include "levelcomposer/tree/core/commands/TreeMenu.h"

namespace tessarine::level {
namespace {

using enum TreeCommand;

MenuGroups screenMenu(const TreeItem& item) {
    if (item.isLocked())
        return {{LockScreen, NewScreenAfterItem}, {Cut, Copy}, {ExportItem}};
    return {{LockScreen, NewScreenAfterItem}, {NewSceneInItem},        {Delete}, {Cut, Copy, PasteInto, PasteLinkInto},
            {PasteAfter, PasteLinkAfter},     {ExportItem, ImportItem}};
}

MenuGroups sceneMenu(const TreeItem& item) {
    // The parent's lock is tested first and outranks the scene's own: even an unlocked scene then
    // loses NewSceneAfterItem, which would change the locked parent.
    if (item.parentItem()->isLocked())
        return {{LockScene}, {Cut, Copy}, {ExportItem}};
    if (item.isLocked())
        return {{LockScene, NewSceneAfterItem}, {Cut, Copy}, {ExportItem}};
    MenuGroups groups{{LockScene, NewSceneAfterItem},        {NewSceneObjectInItem},       {Delete},
                      {Cut, Copy, PasteInto, PasteLinkInto}, {PasteAfter, PasteLinkAfter}, {ExportItem, ImportItem}};
    // The entry joins the first group, behind NewSceneAfterItem. Locked scenes have returned
    // above, so they never offer it.
    if (item.scene() && item.scene()->isShared())
        groups.front().push_back(MakeSceneUnshared);
    return groups;
}

MenuGroups objectMenu(const TreeItem& item, bool debuggerShown) {
    if (item.isLocked())
        return {{Cut, Copy}, {ExportItem}};
    MenuGroups groups{{NewSceneObjectInItem, NewSceneObjectAfterItem},
                      {Delete},
                      {Cut, Copy, PasteInto, PasteAfter},
                      {ExportItem, ImportItem},
                      {SetSourcePosition}};
    if (debuggerShown)
        groups.push_back({ToggleBreakpoints, RequestDebugData, HighlightObject});
    return groups;
}

MenuGroups menuOfKind(const TreeItem& item, bool debuggerShown) {
    switch (item.kind()) {
    case ItemKind::Layout:
        return {{LockAll, UnlockAll}, {NewFolderInItem}, {NewScreenInItem}, {ExportScreens, ImportScreens}};
    case ItemKind::Folder:
        return {{NewFolderAfterItem, NewScreenInItem, NewScreenAfterItem},
                {Delete},
                {Cut, Copy, PasteInto, PasteAfter},
                {ImportItem}};
    case ItemKind::Screen:
        return screenMenu(item);
    case ItemKind::Scene:
        return sceneMenu(item);
    // Every kind without a case of its own gets the object menu, and so would a kind added to
    // ItemKind later.
    default:
        return objectMenu(item, debuggerShown);
    }
}

} // namespace

MenuGroups contextMenuOf(const TreeItem& item, bool debuggerShown) {
    MenuGroups groups = menuOfKind(item, debuggerShown);
    if (item.childCount() > 0)
        groups.push_back({Collapse, Expand});
    return groups;
}

} // namespace tessarine::level
