#pragma once

#include "levelcomposer/editors/BlockPage.h"
#include "levelcomposer/editors/tasks/ProjectTreeViewTask.h"

class QMenu;
class QPlainTextEdit;

namespace tessarine::level {

class CreateTaskDialog;

/// A tab of a task organizer: the tree of the tasks of one kind, the selected task spread over seven browsers, and the
/// organizer's comment.
class ObjectTaskorganizerPageWidget : public BlockPage {
    Q_OBJECT

public:
    ObjectTaskorganizerPageWidget(const Binding& binding, const QString& kind);

    void release() override;
    [[nodiscard]] int levelCount() const override { return 2; }
    void setKind(int /*level*/, const QString& kind) override { m_nestedKind = kind; }
    [[nodiscard]] bool hasSelection(int level) const override;
    [[nodiscard]] bool hasFixedRows() const override { return false; }
    void addBlock(int level) override;
    void deleteBlock(int level) override;

    /// Adds the entries that apply to the current item.
    void fillContextMenu(QMenu& menu);
    void copyToClipboard();
    void pasteFromClipboard();

private:
    void follow(const SpecialChange& change) override;

    [[nodiscard]] QWidget* createBrowsers(const char* name, const QString& title, const QString& prefix,
                                          const QStringList& filters);
    void connectTree();
    void connectComment();
    [[nodiscard]] TaskList tasks() const { return {*specialData(), m_kind}; }
    [[nodiscard]] int currentTask() const { return ProjectTreeViewTask::taskOf(m_tree->currentItem()); }
    void select(QTreeWidgetItem* item);
    void showCurrentTask();
    void rename(QTreeWidgetItem& item);
    void dropCurrentTask(const DropPlace& place);
    void addFolder();
    void exportTasks();
    void importTasks();

    QString m_kind;
    QString m_nestedKind;
    ProjectTreeViewTask* m_tree;
    QPlainTextEdit* m_comment;
    CreateTaskDialog* m_folderDialog;
    QList<ExtendedPropertyBrowser*> m_browsers;
};

} // namespace tessarine::level
