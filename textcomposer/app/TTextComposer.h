#pragma once

#include "textcomposer/app/ExchangeCommands.h"
#include "textcomposer/app/RecordCommands.h"
#include "textcomposer/app/Settings.h"
#include "textcomposer/app/WindowLayout.h"
#include "textcomposer/app/session/EditorDataTransfer.h"

#include <QMainWindow>
#include <QTimer>

namespace tessarine::texts {

class TFindItemDialog;

/// The main window: the tree, the record table and the image viewer over one session, and the actions on them.
class TTextComposer : public QMainWindow {
    Q_OBJECT

public:
    TTextComposer(const Services& services, EditorOptions options);
    ~TTextComposer() override;

    /// Opens the file or, without one, the base that was open last.
    void openAtStart(const QString& file);

    [[nodiscard]] TextsSession& session() { return m_session; }
    [[nodiscard]] RecordCommands& records() { return m_records; }

signals:
    /// Another program has asked this one to quit, and nothing is left to save.
    void stopped();

protected:
    void closeEvent(QCloseEvent* event) override;
    bool event(QEvent* event) override;
    bool eventFilter(QObject* target, QEvent* event) override;

private:
    /// When an action can be used.
    enum class Needs { Nothing, EditableBase, NoResourceFile, NoCategoriesFile, Project };

    struct ActionSpec {
        const char* name;
        QString text;
        QString toolTip;
        const char* icon;
        Needs needs;
        std::function<void()> run;
        QKeySequence shortcut;
    };

    [[nodiscard]] std::vector<ActionSpec> projectActions();
    [[nodiscard]] std::vector<ActionSpec> editActions();
    [[nodiscard]] std::vector<ActionSpec> otherActions();
    void createActions();
    void createMenus();
    void createDocks();
    [[nodiscard]] QAction* action(const QString& name) const { return findChild<QAction*>(name); }
    /// An empty name stands for a separator.
    void fill(QWidget* menuOrBar, const QStringList& actionNames);
    [[nodiscard]] bool isAvailable(Needs needs) const;
    void updateActions();
    void addRecord(void (RecordCommands::*add)());

    void readOutsideChanges();
    void showTreeMenu(const QPoint& position);
    void showOptions();
    void autosave();
    void updateAutosaveTimer();

    EditorOptions m_options;
    TextsSession m_session;
    EditorDataTransfer m_transfer;
    TTreeView* m_tree;
    RecordCommands m_records;
    ExchangeCommands m_exchange;
    TFindItemDialog* m_findDialog;
    QTimer m_autosaveTimer;
    QTimer m_autosaveRetry;
    /// Runs while somebody types, and a little longer.
    QTimer m_typing;
    QList<QPair<QAction*, Needs>> m_conditions;
    WindowLayout m_layout{*this};
};

} // namespace tessarine::texts
