/*
 * Works a project's tree through its commands, with rows named by path. `at` turns a path into an
 * index, `select` selects it and `run` starts a command on that selection. What a command asks on
 * the way is answered from state set beforehand: `create` leaves a name in `nextName` for
 * `askNewItem`, and `remove` leaves an answer in `prompts`. `outlineOf` and `mirrors` then read
 * the rows back for the test to compare.
 */
#include "tests/support/tree/TreeRig.h"

#include <QDirIterator>
#include <QMimeData>

namespace tessarine::test {

using namespace level;

TreeRig::TreeRig(const QString& userName, Types types, int historySize)
    : TestEditor(types, userName), project(prepared(historySize)) {
    project.history().log().setFolder(folder / "logs");
}

// Called while `project` is being initialised, so that the setting is written before the project's
// constructor starts. It may use only what the base classes hold, as the members of the rig are
// not all built yet.
ProjectDataManager& TreeRig::prepared(int historySize) {
    settings.editor.logHistorySize = historySize;
    return storage;
}

// Never declines, so a command that asks always gets an item, named by the last `nextName`.
std::optional<NewItem> TreeRig::askNewItem(ItemKind, const Layout&) {
    return NewItem{nextName, 480, 320};
}

QString TreeRig::createSample(SaveMode mode, int layouts) {
    // Parents come before their children, because each step looks up its parent's row with `at`.
    const QString path = createProject("Game", mode, layouts);
    create(TreeCommand::NewScreen, "", "menu");
    create(TreeCommand::NewSceneInItem, "menu", "back");
    addObjectRow("menu/back", "image", "sky");
    addObjectRow("menu/back", "image", "sun", {{"x", "10"}, {"y", "20"}});
    addObjectRow("menu/back/sun", "image", "ray", {{"x", "1.50"}});
    create(TreeCommand::NewFolder, "", "extras");
    create(TreeCommand::NewScreenInItem, "extras", "level");
    create(TreeCommand::NewSceneInItem, "extras/level", "field");
    addObjectRow("extras/level/field", "image", "tree");
    // The steps that built the sample are not part of what a test finds in the history.
    project.history().clear();
    return path;
}

QModelIndex TreeRig::at(const QString& path) {
    QModelIndex index = project.layoutModelIndex();
    for (const QString& name : path.split('/', Qt::SkipEmptyParts))
        index = model.match(model.index(0, 0, index), Qt::DisplayRole, name, 1, Qt::MatchExactly).value(0);
    // Marks the test as failed but goes on, so the caller may still get an invalid index.
    EXPECT_TRUE(index.isValid()) << path;
    return index;
}

// Needs at least one path: the first replaces the selection and the others extend it.
void TreeRig::select(const QStringList& paths) {
    project.select(at(paths.first()));
    for (const QString& path : paths.mid(1))
        project.selectionModel().select(at(path), QItemSelectionModel::Select);
}

void TreeRig::run(TreeCommand command, const QString& path) {
    select({path});
    commands.run(command);
}

void TreeRig::create(TreeCommand command, const QString& path, const QString& name) {
    nextName = name;
    run(command, path);
}

void TreeRig::addObjectRow(const QString& parent, const QString& type, const QString& name,
                           const PropertyList& values) {
    // Bypasses the commands, so nothing is asked. The values are set before the tree takes
    // ownership of the object.
    auto object = std::make_unique<SceneObject>(document.context(), document.context().createID(), type, name);
    for (const Property& pair : values)
        object->setPropertyValueSilently(pair.id, pair.value);
    EXPECT_TRUE(TreeEditor(project).addItem(DetachedItem::of(std::move(object)), {at(parent), Placement::Into}));
}

void TreeRig::paste(const QString& source, TreeCommand command, const QString& target) {
    run(TreeCommand::Copy, source);
    run(command, target);
}

void TreeRig::remove(const QStringList& paths, Answer answer) {
    select(paths);
    // Set before the command runs, since the question comes during it; answers left from earlier
    // are dropped.
    prompts.answers = {answer};
    commands.run(TreeCommand::Delete);
}

bool TreeRig::drop(const QModelIndexList& rows, const QModelIndex& parent, int row) {
    // The model hands over a new object, which the caller must delete.
    const std::unique_ptr<QMimeData> data(model.mimeData(rows));
    model.setDraggedItems(rows);
    const bool dropped = model.dropMimeData(data.get(), Qt::MoveAction, row, 0, parent);
    // Emptied again, or the next drop would still find these rows.
    model.setDraggedItems({});
    return dropped;
}

QString TreeRig::outlineOf(const QModelIndex& parent) {
    QStringList rows;
    for (int row = 0; row < model.rowCount(parent); ++row) {
        const QModelIndex index = model.index(row, 0, parent);
        rows << index.data().toString() +
                    (model.hasChildren(index) ? QString('(' + outlineOf(index) + ')') : QString());
    }
    return rows.join(' ');
}

bool TreeRig::mirrors(const TreeItem* item) {
    if (!item || !item->getPropertyOwner())
        return false;
    QList<PropertyOwner*> shown;
    for (int row = 0; row < item->childCount(); ++row) {
        // An item must know its own row, and its children must pass the same test.
        if (item->child(row)->row() != row || !mirrors(item->child(row)))
            return false;
        shown << item->child(row)->getPropertyOwner();
    }
    // The order counts too: the same owners in another order are no match.
    return shown == project.structure().childrenOf(*item->getPropertyOwner());
}

// Bare names from all subfolders, in whatever order the folder gives them.
QStringList TreeRig::lockFiles() const {
    QStringList names;
    for (QDirIterator file(storage.getProjectDir(), {"*.lock"}, QDir::Files, QDirIterator::Subdirectories);
         file.hasNext();)
        names << QFileInfo(file.next()).fileName();
    return names;
}

} // namespace tessarine::test
