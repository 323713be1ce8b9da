#pragma once

#include "levelcomposer/analysis/AnalysisChecks.h"
#include "levelcomposer/analysis/AnalysisReport.h"
#include "levelcomposer/tree/core/Project.h"
#include "project/model/scans/ReferenceReports.h"

namespace tessarine::level {

/// Makes reports on the current layout, in lines of text. It changes nothing.
/// Each of the three runs starts afresh, and gives whether there is something to show.
class ProjectAnalysis {
public:
    ProjectAnalysis(Project& project, Progress& progress) : m_project(project), m_report{progress} {}

    /// False also when it was cancelled.
    bool run(const AnalysisChecks& checks);
    /// Where the id is used. A text that is no number stands for 0.
    bool reportUsage(UsageKind kind, const QString& idText, SharedScenes shared);
    /// The ids that any layout refers to although nothing has them, and where the current layout uses them.
    bool findInvalidIds(UsageKind kind);

    [[nodiscard]] const QStringList& infoLines() const { return m_report.lines; }
    /// The project's files, and the number of uses of each id that was looked up.
    [[nodiscard]] const QStringList& headerLines() const { return m_headerLines; }

private:
    bool perform(const std::function<bool(const Layout&)>& work);
    void reportProject(const Layout& layout);
    void reportReferences(UsageKind kind, const QString& idText, const QStringList& references);
    /// Nothing when nothing is selected.
    [[nodiscard]] std::optional<QList<SceneObject*>> countedRoots(const Layout& layout, bool onlySelected) const;

    /// The scenes and screens of every layout, until the user cancels.
    void forEachItem(const std::function<void(const Layout&, const PropertyOwner&)>& visit) const;
    [[nodiscard]] QList<int> findInvalidTextIds() const;
    [[nodiscard]] QList<int> findInvalidResourceIds() const;
    [[nodiscard]] QList<int> findInvalidObjectIds(const Layout& current) const;

    Project& m_project;
    AnalysisReport m_report;
    QStringList m_headerLines;
};

} // namespace tessarine::level
