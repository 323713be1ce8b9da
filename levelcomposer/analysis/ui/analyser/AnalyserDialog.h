#pragma once

#include "common/environment/FileChooser.h"
#include "levelcomposer/analysis/ProjectAnalysis.h"
#include "levelcomposer/analysis/ui/analyser/AnalyserLines.h"
#include "levelcomposer/analysis/ui/analyser/AnalysisChecksPage.h"
#include "levelcomposer/analysis/ui/analyser/IdLookupPage.h"

#include <QDialog>

namespace tessarine::level {

/// Starts analyses of the project and shows their lines, keeps them as logs and compares them with earlier ones.
class AnalyserDialog : public QDialog {
    Q_OBJECT

public:
    AnalyserDialog(Project& project, FileChooser& files, QWidget* parent);

    /// Drops the results of a project in another folder.
    void updateForProject();
    /// Comes to the front, at its remembered place when it was closed.
    void showDialog();

    /// These two ask before they replace what is shown, and leave it when they come to nothing.
    void analyse(bool AnalysisChecks::*check);
    /// Looks up the first of the ids.
    void findUsages(UsageKind kind, const QList<int>& ids);

    /// Shows lines that no analysis made, until the user closes the dialog. They can be saved.
    void execReport(const QString& title, const QStringList& lines);

signals:
    /// The user has double-clicked a line about one use of an id, or the heading of all its uses.
    void objectChosen(const QString& objectId);
    void idChosen(tessarine::level::UsageKind kind, int id);

private:
    struct Results {
        QStringList lines;
        QStringList header;
    };
    using Run = std::function<bool(ProjectAnalysis&)>;

    void addLookupPage(UsageKind kind, const char* title);
    [[nodiscard]] QWidget* createButtons();
    [[nodiscard]] EditorOptions& options() const { return m_project.storage().context().settings.editor; }
    void storeGeometry();
    void applyStoredGeometry();
    void storeChecks() const;

    /// Empty when there is nothing to show.
    [[nodiscard]] Results perform(const Run& run);
    [[nodiscard]] Results lookUp(const IdLookupPage& page);
    [[nodiscard]] Results recalculate();
    [[nodiscard]] bool confirm(const QString& text, const QString& question) const;
    [[nodiscard]] bool mayClearResults() const;
    void showResults(const Results& results);
    void followLine(const QString& line);

    void saveLog();
    [[nodiscard]] std::optional<AnalyserLog> chooseLog();
    void openLog();
    void showCurrent();
    void compareWithLog();
    /// True when the check boxes were changed.
    bool applyLogFlags(const QString& logFlags);

    Project& m_project;
    FileChooser& m_files;
    FormTexts m_texts{*this, staticMetaObject.className()};
    QTabWidget* m_tabs;
    AnalysisChecksPage* m_checks;
    std::map<UsageKind, IdLookupPage*> m_lookups;
    AnalyserLines* m_lines;
    QPushButton* m_currentButton = nullptr;

    QString m_logFileFilter;
    QString m_projectFolder;
    /// Of the last analysis that the check boxes chose.
    QString m_flags;
    QStringList m_results;
    /// The results that were put aside for a saved log.
    QStringList m_savedResults;
};

} // namespace tessarine::level
