/*
 * Holds the find, analyser and dependence dialogs and the error tables as members, so that they
 * last as long as the command group and are reused from one action to the next.
 */
#pragma once

#include "levelcomposer/analysis/ui/ErrorTables.h"
#include "levelcomposer/analysis/ui/analyser/AnalyserDialog.h"
#include "levelcomposer/analysis/ui/dependences/ObjectDependenceDialog.h"
#include "levelcomposer/analysis/ui/find/FindAllDialog.h"
#include "levelcomposer/mainwindow/workbench/Workbench.h"

namespace tessarine::level {

/// The main window's searches, analyses and checks, with the dialogs and tables that they keep.
class AnalysisCommands : public QObject {
    Q_OBJECT

public:
    // Makes all its connections while being built, so creating the object is enough to bring its
    // actions to life.
    explicit AnalysisCommands(const Workbench& bench);

private:
    void connectFinding();
    void connectAnalyser();
    void connectChecks();

    void focusTree();
    void showItemWithId(const QString& id);
    void showAnalyser(const std::function<void()>& fill);
    void findLinks(UsageKind kind);
    void findObjectDependences();
    void showObjectInfoDialog();
    void checkOpenedProject();
    void checkTextObjects();

    // Only a reference, which the connected lambdas use later on, so the bench must outlive this
    // object.
    const Workbench& m_bench;
    FindAllDialog m_findDialog;
    AnalyserDialog m_analyser;
    ObjectDependenceDialog m_dependences;
    ErrorTables m_errors;
};

} // namespace tessarine::level
