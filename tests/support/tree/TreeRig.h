#pragma once

#include "levelcomposer/tree/core/commands/TreeCommands.h"
#include "tests/support/project/TestEditor.h"

namespace tessarine::test {

/// An editor with its project controller and tree commands. Rows are named by their path, as "menu/back/sky"; the
/// empty path is the layout.
class TreeRig : public TestEditor, private level::ItemQuestions {
public:
    explicit TreeRig(const QString& userName = "Ann", Types types = Types::Sample, int historySize = 50);

    /// Creates a project with the rows "menu(back(sky sun(ray))) extras(level(field(tree)))", where "extras" is a
    /// folder, and an empty history. Gives the path of its file.
    QString createSample(level::SaveMode mode = level::SaveMode::OneFile, int layouts = 1);

    [[nodiscard]] QModelIndex at(const QString& path);
    [[nodiscard]] level::SceneObject& objectAt(const QString& path) {
        return *level::TreeRows::itemOf(at(path))->sceneOrObject();
    }
    /// Adds the rows to an emptied selection, one by one.
    void select(const QStringList& paths);
    void run(level::TreeCommand command, const QString& path);
    /// Runs a command that asks for a name.
    void create(level::TreeCommand command, const QString& path, const QString& name);
    void addObjectRow(const QString& parent, const QString& type, const QString& name,
                      const level::PropertyList& values = {});
    void paste(const QString& source, level::TreeCommand command, const QString& target);
    void remove(const QStringList& paths, Answer answer = Answer::Yes);
    /// A row of -1 drops onto the parent.
    bool drop(const QModelIndexList& rows, const QModelIndex& parent, int row = -1);

    /// The rows below one, as in `createSample`.
    [[nodiscard]] QString outline(const QString& path = {}) { return outlineOf(at(path)); }
    [[nodiscard]] QString outlineOf(const QModelIndex& parent);
    /// Whether the rows are exactly the items of the layout.
    [[nodiscard]] bool rowsMirrorItems() { return mirrors(model.layoutItem()); }
    [[nodiscard]] QStringList lockFiles() const;

    level::Project project;
    level::TreeModel& model = project.treeModel();
    level::TreeCommands commands{project, *this};
    QString nextName = "item";

private:
    std::optional<level::NewItem> askNewItem(level::ItemKind, const level::Layout&) override;
    level::ProjectDataManager& prepared(int historySize);
    [[nodiscard]] bool mirrors(const level::TreeItem* item);
};

} // namespace tessarine::test
