/*
 * Remembers one row of the project tree and pastes it as a moved item, as a link to a shared scene
 * or as a copy with new ids. remember sets the row and the cut flag; fits holds the conditions
 * common to all pastes, to which canPaste and canPasteLink add their own. A cut is passed to the
 * editor as a move and a link as an added item. A copy goes through pasteCopy, which takes locks,
 * reserves ids, copies in the current layout and then in the others, and only then adds the
 * result. makeSceneUnshared combines such a copy with a deletion of the original row.
 */
#include "levelcomposer/tree/core/commands/TreeClipboard.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "levelcomposer/tree/core/commands/ItemCopies.h"
#include "project/model/scans/ReferenceScans.h"

namespace tessarine::level {
namespace {

/// Logs the start and the end of a paste in multi-user work.
class PasteLog {
public:
    // A scene pasted into an item logs "MainWindow::pasteSceneItemIntoItemMultiUserMode start".
    // Outside multi-user work the name stays empty, which silences both messages.
    PasteLog(const Project& project, const QString& subject, Placement placement) {
        if (project.isMultiUser())
            m_name = QString("MainWindow::paste%1Item%2ItemMultiUserMode ")
                         .arg(subject, placement == Placement::Into ? "Into" : "After");
        write("start");
    }
    // Written by the destructor so that each early return of a paste is logged as ended, too.
    ~PasteLog() { write("end"); }

private:
    void write(const QString& word) const {
        if (!m_name.isEmpty())
            writeLog(kStepLogLevel, m_name + word);
    }

    QString m_name;
};

QString logNameOf(ItemKind kind) {
    switch (kind) {
    case ItemKind::Folder:
        return "Folder";
    case ItemKind::Screen:
        return "Screen";
    case ItemKind::Scene:
        return "Scene";
    default:
        return "SceneObject";
    }
}

// True when the scene refers to the source or to something below it. The ids are put into a set
// first, so that each object costs one lookup.
bool refersInto(const Scene& scene, SceneObject& source) {
    QList<int> referenced;
    getObjectIds(scene, referenced);
    const QSet<int> ids(referenced.begin(), referenced.end());
    QVector<SceneObject*> copied;
    source.collectObjects(copied);
    return std::ranges::any_of(copied, [&](const SceneObject* object) { return ids.contains(object->id()); });
}

// One layout is enough, since a link may exist only in that layout's version of the scene. Both
// the scene and the source must be found in the same layout.
bool refersIntoInAnyLayout(const Scene& scene, const SceneObject& source) {
    return std::ranges::any_of(scene.context().document().layouts(), [&](const auto& layout) {
        // An undo may not have reached it yet.
        layout->restoreState();
        const Scene* user = layout->getSceneById(scene.id());
        SceneObject* copied = layout->findTwin(source);
        return user && copied && refersInto(*user, *copied);
    });
}

} // namespace

void TreeClipboard::remember(bool cut) {
    if (m_project.selectedItems().size() > 1) {
        // What was copied before must not take their place.
        m_copied = QModelIndex();
        emit m_project.stateChanged();
        return m_project.prompts().warn(
            message(Message::Warning),
            QObject::tr("Several items can be dragged or deleted together, but only one can be copied at a time."));
    }
    const QModelIndex index = m_project.currentIndex();
    // The top row has no parent and cannot be remembered. On this return an earlier remembered row
    // stays as it was.
    if (m_project.isUpdating() || !m_project.singleItem() || !index.parent().isValid())
        return;
    m_copied = index;
    m_cutMode = cut;
    if (!m_project.isReadMode())
        m_project.document().setModified();
    emit m_project.stateChanged();
}

bool TreeClipboard::fits(Placement placement) const {
    const TreeItem* copied = TreeRows::itemOf(m_copied);
    const TreeItem* current = m_project.singleItem();
    if (!copied || !copied->getPropertyOwner() || !current || copied->isAncestorOf(*current))
        return false;
    // An item may go after itself, which gives a copy beside the original, but not into itself.
    // The test above rules out places below it.
    return (placement == Placement::After || copied != current) &&
           TreeTarget(m_project.currentIndex(), placement).isOpenTo(copied->kind());
}

bool TreeClipboard::canPaste(Placement placement) const {
    if (!fits(placement))
        return false;
    const PropertyOwner* from = TreeRows::ownerOf(m_copied.parent());
    const PropertyOwner* to = TreeTarget(m_project.currentIndex(), placement).place().parent;
    // A copy leaves its original alone, so only a real cut needs an unlocked item and a permitted
    // move. In multi-user work isCut is false, and a cut row is judged as a copy.
    return !isCut() || (from && !TreeRows::itemOf(m_copied)->isLocked() &&
                        m_project.structure().canMove(*TreeRows::ownerOf(m_copied), *from, *to));
}

bool TreeClipboard::canPasteLink(Placement placement) const {
    // Asks for m_cutMode and not isCut, so a row remembered by a cut is not offered as a link even
    // in multi-user work.
    return fits(placement) && !m_cutMode && TreeRows::itemOf(m_copied)->scene() &&
           m_project.structure().canInsert(*TreeRows::ownerOf(m_copied),
                                           *TreeTarget(m_project.currentIndex(), placement).place().parent);
}

bool TreeClipboard::refusesPaste() {
    if (m_project.isUpdating())
        m_copied = QModelIndex();
    return !m_project.acceptsCommands();
}

void TreeClipboard::pasteTreeItem(Placement placement) {
    if (refusesPaste() || !canPaste(placement))
        return;
    if (!isCut()) {
        // Encloses the log of pasteCopy, so a copy in multi-user work writes two nested pairs of
        // start and end.
        const PasteLog log(m_project, "Tree", placement);
        const auto* object = qobject_cast<const SceneObject*>(TreeRows::ownerOf(m_copied));
        // Only the item itself is refused here. Whatever a larger copy has to go without is
        // gathered in leftOut and reported after the paste.
        if (object && object->isSingle())
            return showError(m_project.prompts(), message(Message::SingleObjectExists) + QString::number(object->id()));
        QStringList leftOut;
        if (pasteCopy(m_copied, m_project.currentIndex(), placement, leftOut))
            reportLeftOut(m_project.prompts(), leftOut);
        return;
    }
    // Forgotten before the move, so that one cut can be pasted only once.
    const QModelIndex source = std::exchange(m_copied, QModelIndex());
    const TreeTarget target(m_project.currentIndex(), placement);
    m_cutMode = false;
    m_editor.moveItems({source}, target.parent(), target.place().row, HistoryAction::CutPasteInTree);
}

void TreeClipboard::pasteSharedTreeItem(Placement placement) {
    if (refusesPaste() || !canPasteLink(placement))
        return;
    Scene& scene = *TreeRows::itemOf(m_copied)->scene();
    DetachedItem link = DetachedItem::link(scene);
    // One that a colleague has deleted would come back as it was, with objects that may now be elsewhere.
    if (!m_project.isMultiUser() ||
        m_project.storage().refresher().updateScene(*m_project.document().currentLayout(), scene))
        m_editor.addItem(std::move(link), {m_project.currentIndex(), placement});
}

bool TreeClipboard::pasteCopy(const QPersistentModelIndex& source, const QModelIndex& at, Placement placement,
                              QStringList& leftOut, const Screen* left) {
    const PasteLog log(m_project, logNameOf(TreeRows::itemOf(source)->kind()), placement);
    const TreeTarget target(at, placement);
    Layout& layout = *m_project.document().currentLayout();
    TreeTransaction transaction(m_project);
    // Taking the lock may read changes of colleagues, so the source row and the target's parent
    // are tested only after it.
    if (!transaction.lockChildrenOf(target.parent()) || !source.isValid() || !target.place().parent)
        return false;
    Repointing repointing{scenesToRepoint(*TreeRows::itemOf(source), *TreeRows::itemOf(target.parent()), left)};
    // These scenes will be changed along with the paste, so all of them are locked before anything
    // is copied.
    for (Scene* scene : std::as_const(repointing.scenes)) {
        if (!transaction.lockScene(layout, *scene))
            return false;
    }

    const PropertyOwner* original = TreeRows::ownerOf(source);
    // Looked up and tested again, because the locks above may have changed the tree. In multi-user
    // work the ids for the copies in all layouts are reserved in one go, before the first is used.
    if (!original || !target.place().parent ||
        (m_project.isMultiUser() && !m_project.storage().session().reserveIds(countCopiedIds(*original))))
        return false;
    // The original may have moved since the layouts were last synchronised. In multi-user work that is done at once.
    if (!m_project.isMultiUser())
        m_project.document().syncLayouts();
    CopyIds ids;
    DetachedItem copy = copyItem(*original, layout, ids);
    if (copy.item && !copyInOtherLayouts(*original, copy, *target.place().parent, ids.copiedIdMap))
        return false;
    // Concerns the current layout alone; copyObject has already placed the copies in the others.
    // The casts rely on the kind just tested, whose parent is a SceneObject.
    if (copy.item && original->kind() == ItemKind::Object)
        keepGlobalPosition(static_cast<SceneObject&>(*copy.item), static_cast<const SceneObject&>(*original),
                           static_cast<SceneObject&>(*target.place().parent));
    // Taken after copyInOtherLayouts, so that links to objects which only another layout has are
    // redirected, too.
    repointing.copiedIds = ids.copiedIdMap;
    leftOut = ids.leftOut;
    return m_editor.addItem(std::move(copy), target, repointing);
}

QList<QPointer<Scene>> TreeClipboard::scenesToRepoint(const TreeItem& source, const TreeItem& parent,
                                                      const Screen* left) const {
    const Screen* screen = parent.holdingScreen();
    // The neighbours of a pasted object take to it only in multi-user work.
    if (!screen || !(source.scene() || m_project.isMultiUser()))
        return {};
    const Scene& home = *source.getPropertyOwner()->holdingScene();
    // On a screen that shows both, or anywhere if a global one shows the original.
    const auto stillMeetsOriginal = [&](Scene* scene) {
        // Say the original is on screens 1 and 2 and its copy goes to screen 3. A neighbour that
        // is only on 3 no longer meets the original and may be repointed; one that is also on 1
        // keeps its links. The screen in `left` does not count, as the original is about to leave
        // it.
        return std::ranges::any_of(home.getParentScreens(), [&](const Screen* shown) {
            return shown != left && (shown->getGlobalType() > 0 || shown->getScenes().contains(scene));
        });
    };
    QList<QPointer<Scene>> scenes;
    for (Scene* scene : screen->getScenes()) {
        // The search through all layouts comes last because it costs the most. Scenes locked by
        // the user keep their links to the original.
        if (!stillMeetsOriginal(scene) && !isUserLocked(*scene) &&
            refersIntoInAnyLayout(*scene, *source.sceneOrObject()))
            scenes << scene;
    }
    return scenes;
}

void TreeClipboard::makeSceneUnshared() {
    // Persistent, because the copy is inserted beside this row before the row is deleted.
    const QPersistentModelIndex index = m_project.currentIndex();
    const Scene* scene = index.isValid() ? TreeRows::itemOf(index)->scene() : nullptr;
    if (!m_project.acceptsCommands() || !scene || !scene->isShared())
        return;
    QStringList leftOut;
    {
        // All that the deletion locks is locked before the copy is made.
        TreeTransaction transaction(m_project);
        // A colleague may have taken it off the other screens, and references to it go by its ids.
        if (!transaction.lockChildrenOf(index) || !TreeRows::itemOf(index)->scene()->isShared() ||
            !pasteCopy(index, index, Placement::After, leftOut, TreeRows::itemOf(index)->holdingScreen()))
            return;
        // Takes the scene off this screen only, and only after the copy is in place, so a failed
        // paste leaves the screen as it was.
        m_editor.deleteItem(index);
    }
    // Outside the block, so that the transaction has ended before the user is shown a message.
    reportLeftOut(m_project.prompts(), leftOut);
}

} // namespace tessarine::level
