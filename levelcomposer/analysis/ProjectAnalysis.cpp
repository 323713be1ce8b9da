/*
 * Runs one analysis at a time on a project and keeps its outcome as text. The three public runs
 * pass their work to `perform`, which checks the layout, holds a command open, writes the
 * project's header and then calls the work. Results go to `m_report.lines`, and a shorter digest
 * to `m_headerLines`; `reportProject` resets both, so they have to be read before the next run.
 * The searches for invalid ids go through the items of every layout with `forEachItem`, and then
 * report the uses in the current one.
 */
#include "levelcomposer/analysis/ProjectAnalysis.h"

#include "levelcomposer/analysis/LayoutChecks.h"
#include "project/model/Messages.h"

#include <QDir>

namespace tessarine::level {
namespace {

QString nounOf(UsageKind kind) {
    if (kind == UsageKind::Text)
        return QStringLiteral("Text");
    return kind == UsageKind::Resource ? QStringLiteral("Resource") : QStringLiteral("Objects");
}

/// Appends the ids that none of the maps has.
template <typename... Maps>
void appendMissing(QList<int>& missing, const IdList& ids, const Maps&... maps) {
    for (int id : ids) {
        if (!(maps.contains(id) || ...))
            missing << id;
    }
}

// What lies on no screen is not among these ids. The screens' own ids are, so a reference to a
// screen is not taken for one to nothing.
QSet<int> idsOnScreens(const Layout& layout) {
    QSet<int> ids;
    for (const Screen* screen : layout.getScreens()) {
        QVector<SceneObject*> objects;
        screen->collectObjects(objects);
        ids << screen->id();
        for (const SceneObject* object : std::as_const(objects))
            ids << object->id();
    }
    return ids;
}

// A list of `Scene*` is no list of `SceneObject*`, so the pointers are converted one by one.
void appendScenes(QList<SceneObject*>& roots, const QList<Scene*>& scenes) {
    std::ranges::copy(scenes, std::back_inserter(roots));
}

} // namespace

bool ProjectAnalysis::run(const AnalysisChecks& checks) {
    return perform([&](const Layout& layout) {
        if (checks.objects) {
            // Without roots the whole run fails here, before the other checks get a turn.
            const auto roots = countedRoots(layout, checks.selectedObjectsInfo);
            if (!roots || !countObjects(m_report, layout, *roots, checks.allObjects))
                return false;
        }
        const ProjectResources& resources = m_project.storage().resources();
        const QList<Screen*> screens = m_project.document().screensInTreeOrder(layout);
        // A check that is switched off counts as passed, and the first one that is cancelled stops
        // the chain. With nothing switched on, `any()` makes the result false.
        return checks.any() && (!checks.shared || reportSharedImages(m_report, layout, resources)) &&
               (!checks.machines || checkMachines(m_report, screens, checks.firstState)) &&
               (!checks.screens || reportScreenImages(m_report, screens, resources.base));
    });
}

bool ProjectAnalysis::reportUsage(UsageKind kind, const QString& idText, SharedScenes shared) {
    return perform([&](const Layout& layout) {
        if (idText.isEmpty())
            return false;
        const int id = idText.toInt();
        // The search takes the number, while the report quotes the text as it was typed. An id
        // without uses gives an empty list, and is reported as found 0 times.
        reportReferences(kind, idText, findReferences(layout, kind, {id}, shared).value(id));
        return true;
    });
}

bool ProjectAnalysis::findInvalidIds(UsageKind kind) {
    return perform([&](const Layout& layout) {
        const QList<int> ids = kind == UsageKind::Text       ? findInvalidTextIds()
                               : kind == UsageKind::Resource ? findInvalidResourceIds()
                                                             : findInvalidObjectIds(layout);
        // `forEachItem` just stops on a cancel, and the list may then be incomplete, so it is
        // dropped here.
        if (ids.isEmpty() || m_report.progress.cancelled())
            return false;
        // The ids come from all layouts, but their uses are looked up in the current one. An id
        // that only another layout refers to is therefore listed with 0 uses.
        const QHash<int, QStringList> references = findReferences(layout, kind, ids, SharedScenes::EveryScreen);
        for (int id : ids)
            reportReferences(kind, QString::number(id), references.value(id));
        return true;
    });
}

// When it returns before `reportProject`, the lines of the previous run are still there, so the
// caller has to heed the result.
bool ProjectAnalysis::perform(const std::function<bool(const Layout&)>& work) {
    const ProjectDocument& document = m_project.document();
    const Layout* layout = document.currentLayout();
    if (!layout)
        return false;
    // Only the numbers of screens are compared. If they differ, the user gets a message and
    // nothing is analysed.
    if (document.folderTree().getScreenIDs().size() != layout->getScreens().size()) {
        showError(m_project.prompts(), message(Message::ScreenOrderNotFormed));
        return false;
    }

    // Showing progress lets timers run, and those must not refresh or close the project under the analysis.
    const Project::Command command(m_project);
    m_report.progress.start(message(Message::Analysing), 0);
    reportProject(*layout);
    // Kept in a variable so that the progress is finished after a failure too, and while the
    // command is still held.
    const bool done = work(*layout);
    m_report.progress.finish();
    return done;
}

void ProjectAnalysis::reportProject(const Layout& layout) {
    ProjectDataManager& storage = m_project.storage();
    m_report.lines.clear();
    m_report.addTitle(" Project info ");
    m_report.lines << "project: " + QDir::toNativeSeparators(storage.getProjectFilePath())
                   << "resources: " + QDir::toNativeSeparators(storage.resources().resourceBaseFile())
                   << "layout: " + layout.fileName();
    // Copied before the warning below is added, which thus appears in the full report alone.
    m_headerLines = m_report.lines;

    const QString& title = storage.context().settings.icf.appTitle;
    // A title has no blanks, so a project gets its own name without them.
    const auto comparable = [](QString name) { return name.remove(' ').toLower(); };
    // "My Game" and "mygame" count as the same name, since both become "mygame".
    if (comparable(title) != comparable(storage.getProjectName())) {
        m_report.addTitle(" Warning: ");
        m_report.lines << QStringLiteral("Name of Project %1 is not match with the app.icf AppTitle param %2 .")
                              .arg(storage.getProjectName(), title);
    }
}

// The count goes to both lists, the places themselves to the full report alone. With several
// invalid ids the header gains one such pair of lines for each.
void ProjectAnalysis::reportReferences(UsageKind kind, const QString& idText, const QStringList& references) {
    const QString subject = nounOf(kind) + " with id=" + idText;
    const QStringList summary{QStringLiteral("Found %1 ").arg(references.size()) + subject, AnalysisReport::rule()};
    m_report.lines << summary;
    m_headerLines << summary;
    if (!references.isEmpty())
        m_report.lines << subject + " is found in:" << references << AnalysisReport::rule();
}

// Without `onlySelected` the layout's own row stands for everything, and leads to all its scenes.
// A row without an item voids the whole result, while one that is no layout, screen, scene or
// object is skipped; the list may thus be present but empty.
std::optional<QList<SceneObject*>> ProjectAnalysis::countedRoots(const Layout& layout, bool onlySelected) const {
    const QModelIndexList rows =
        onlySelected ? m_project.selectedRows() : QModelIndexList{m_project.layoutModelIndex()};
    if (rows.isEmpty())
        return std::nullopt;
    QList<SceneObject*> roots;
    for (const QModelIndex& row : rows) {
        const TreeItem* item = TreeRows::itemOf(row);
        if (!item)
            return std::nullopt;
        if (item->kind() == ItemKind::Layout)
            appendScenes(roots, layout.getScenes());
        else if (item->screen())
            appendScenes(roots, item->screen()->getScenes());
        else if (item->sceneOrObject())
            roots << item->sceneOrObject();
    }
    return roots;
}

void ProjectAnalysis::forEachItem(const std::function<void(const Layout&, const PropertyOwner&)>& visit) const {
    for (const auto& layout : m_project.document().layouts()) {
        for (const PropertyOwner* item : layout->scenesAndScreens()) {
            // Asked before each visit, so a cancel ends the walk through all the layouts, not just
            // this one.
            if (!m_report.step())
                return;
            visit(*layout, *item);
        }
    }
}

QList<int> ProjectAnalysis::findInvalidTextIds() const {
    ResIds ids;
    forEachItem([&](const Layout&, const PropertyOwner& item) { getResIds(item, ids); });
    QList<int> invalid;
    appendMissing(invalid, ids.texts, m_project.storage().resources().texts.texts);
    return invalid;
}

QList<int> ProjectAnalysis::findInvalidResourceIds() const {
    const ResourceBase& base = m_project.storage().resources().base;
    ResIds ids;
    forEachItem([&](const Layout&, const PropertyOwner& item) { getResIds(item, ids); });
    QList<int> invalid;
    // As image ids may also name animations or models, one is invalid only when all three maps
    // lack it.
    appendMissing(invalid, ids.images, base.images, base.animations, base.models);
    appendMissing(invalid, ids.sounds, base.sounds);
    appendMissing(invalid, ids.videos, base.videos);
    appendMissing(invalid, ids.configs, base.configs);
    return invalid;
}

QList<int> ProjectAnalysis::findInvalidObjectIds(const Layout& current) const {
    // An object that is not synchronised may be in one layout alone, and what was deleted in the current layout stays
    // in the others until the next save.
    QHash<const Layout*, QSet<int>> known;
    for (const auto& layout : m_project.document().layouts())
        known[layout.get()] = idsOnScreens(*layout);
    IdList invalid;
    forEachItem([&](const Layout& layout, const PropertyOwner& item) {
        QList<int> referenced;
        getObjectIds(item, referenced);
        for (int id : std::as_const(referenced)) {
            // A reference is good if its own layout or the current one has the object. If layout B
            // refers to 40, the id is invalid only when both lack 40. Negative ids are not looked
            // up.
            if (id >= 0 && !known[&layout].contains(id) && !known[&current].contains(id))
                invalid.add(id);
        }
    });
    return invalid.list();
}

} // namespace tessarine::level
