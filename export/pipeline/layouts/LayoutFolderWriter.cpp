/*
 * Writes a folder below "platforms/" for each layout to export, with its texts, layout, scripts
 * and level files. The constructor settles the targets and, for an express export, reads the
 * layouts of the previous one. saveLayouts then replaces the folders, and updateLayoutJson may
 * follow only after it, because it opens the new layout.json files and gives their screens the
 * images of the earlier ones.
 */
#include "export/pipeline/layouts/LayoutFolderWriter.h"

#include "common/environment/Log.h"
#include "common/files/qt/Entries.h"
#include "common/files/qt/QtFiles.h"
#include "export/assets/state/ExportPaths.h"
#include "export/pipeline/layouts/LuaBundler.h"
#include "export/pipeline/layouts/ProjectFiles.h"
#include "export/pipeline/layouts/SvnRevision.h"
#include "export/pipeline/run/Steps.h"
#include "export/pipeline/texts/BuildTexts.h"
#include "project/model/Messages.h"
#include "project/storage/project/ViewerFiles.h"

#include <QJsonArray>
#include <QJsonDocument>

namespace tessarine::exporting {

using level::message;
using level::Message;

namespace {

constexpr int kOneFileMode = 0;

// The export folder has to end with "/". An empty name gives the "platforms/" folder itself, which
// saveLayouts uses.
QString layoutFolder(const QString& exportFolder, const QString& name) {
    return exportFolder + "platforms/" + name;
}

QString layoutFile(const QString& exportFolder, const QString& name) {
    return layoutFolder(exportFolder, name) + "/layout.json";
}

// A file that is missing or is no JSON object gives an empty object. For a previous layout that
// means no images to take over; for a new one updateLayoutJson reports a failure.
QJsonObject readJsonObject(const QString& path) {
    return QJsonDocument::fromJson(readFile(path).valueOr({})).object();
}

/// Lets `change` edit each element that these tags lead to.
void editElements(QJsonObject& parent, QStringList tags, const std::function<void(QJsonObject&)>& change) {
    // Each call takes one tag off. With "layout", "screens", "scr" it goes through the arrays
    // "_layout", "_screens" and "_scr", and `change` gets each element of the last. The tags are
    // passed by value, so sibling elements all see the same rest.
    if (tags.isEmpty())
        return change(parent);
    const QString key = '_' + tags.takeFirst();
    QJsonArray edited;
    for (const QJsonValue& value : parent.value(key).toArray()) {
        // This is a copy, so an edit counts only once the rebuilt array is inserted into the
        // parent.
        QJsonObject element = value.toObject();
        editElements(element, tags, change);
        edited.append(element);
    }
    // Without this test a parent that lacks the key would gain an empty array.
    if (!edited.isEmpty())
        parent.insert(key, edited);
}

void editScreens(QJsonObject& root, const std::function<void(QJsonObject&)>& change) {
    editElements(root, {"layout", "screens", "scr"}, change);
}

} // namespace

// The current layout goes to a folder named by the platform, chosen layouts to folders with their
// own names.
LayoutFolderWriter::LayoutFolderWriter(ExportContext& context, const QString& previousExport) : m_context(context) {
    if (context.settings.exportCurrentLayoutOnly) {
        m_targets.push_back({context.document.currentLayout(), context.platform.pv});
    } else {
        for (const level::Layout* layout : context.layoutsToExport)
            m_targets.push_back({layout, layout->getName()});
    }
    if (previousExport.isEmpty())
        return;
    // Read this early because saveLayout deletes the target's folder, and the previous export may
    // be in the same place, as with the editor's default build.
    for (Target& target : m_targets)
        target.previousLayout = readJsonObject(layoutFile(previousExport, target.folderName));
}

bool LayoutFolderWriter::saveLayouts() {
    const QString platforms = layoutFolder(m_context.exportFolder, {});
    if (!succeeded(m_context, makeFolder(platforms), message(Message::ExportFolderNotCreated).arg(platforms)))
        return false;
    m_context.reporter.start(message(Message::SavingProject), static_cast<int>(m_targets.size()));
    // A layout that fails does not stop the others, but makes the result false. A cancel ends the
    // loop at once.
    bool allSaved = true;
    for (const Target& target : m_targets) {
        if (!m_context.reporter.proceed())
            return false;
        allSaved &= saveLayout(target);
    }
    return allSaved;
}

bool LayoutFolderWriter::saveLayout(const Target& target) {
    ExportReporter& reporter = m_context.reporter;
    const QString folder = layoutFolder(m_context.exportFolder, target.folderName);
    const QString notCreated = message(Message::ExportFolderNotCreated).arg(folder);
    // Has to come before the removal below: with a name such as ".." the path would lead out of
    // "platforms/", and another folder would be deleted.
    if (!isPlainName(target.folderName) || isVersionControl(target.folderName))
        return reporter.fail(notCreated + '\n' +
                             QObject::tr("\"%1\" cannot be the name of a folder.").arg(target.folderName));
    // Removed first, so that no files of an earlier export remain among the new ones.
    if (!succeeded(m_context, removeFolder(folder), notCreated) ||
        !succeeded(m_context, makeFolder(folder), notCreated))
        return false;

    level::BuildBases bases{kResourceBaseName};
    // Without a text location the layout is saved with no text base named, and no texts are
    // copied.
    if (m_context.resources.textLocation.isSet()) {
        bases.textBaseName = kTextBaseName;
        bases.textFolder = textsFolderName(m_context.settings);
        if (!copyTexts(m_context, folder))
            return false;
    }
    if (m_context.settings.mode != kOneFileMode)
        return reporter.fail(QObject::tr("Export mode %1 is not supported.").arg(m_context.settings.mode));
    const Status saved =
        saveExportProjectType0(m_context.document, *target.layout, folder, bases, m_context.state.resourceFileIds);
    if (!saved)
        return reporter.fail(reasonOf(saved));

    const Status bundled =
        exportLuaScripts(*target.layout, m_context.projectFolder(), folder, reporter.host().prompts());
    if (!bundled)
        return reporter.fail(reasonOf(bundled));
    if (!copyLevelFiles(m_context, *target.layout, folder))
        return false;
    if (!m_context.settings.exportCurrentLayoutOnly)
        saveSvnRevision(target.layout->fileName(), folder);
    return true;
}

// The revision is an extra: if it is unknown or cannot be written, the layout still counts as
// saved.
void LayoutFolderWriter::saveSvnRevision(const QString& layoutFile, const QString& folder) {
    const QString revision = svnRevisionOf(m_context.projectFolder() + '/' + layoutFile);
    if (revision.isEmpty())
        return;
    if (const Status written = writeFile(folder + "/revision.svn", revision.toUtf8(), Durability::Derived); !written)
        writeLog(reasonOf(written));
}

// Matches screens by id. If screen 7 was in the previous layout, the new screen 7 gets its images;
// a screen 9 that was not there keeps its own. A failure stops here, with earlier targets already
// rewritten.
bool LayoutFolderWriter::updateLayoutJson() {
    const QString imagesKey = "_images";
    for (Target& target : m_targets) {
        QHash<int, QJsonValue> previousImages;
        // If an id occurs twice, the later screen's images win. A screen without an id is stored
        // under 0.
        editScreens(target.previousLayout,
                    [&](const QJsonObject& screen) { previousImages.insert(screen["id"].toInt(), screen[imagesKey]); });
        const QString path = layoutFile(m_context.exportFolder, target.folderName);
        QJsonObject layout = readJsonObject(path);
        if (layout.isEmpty())
            return m_context.reporter.fail(message(Message::NamedFileNotOpen).arg(path));
        editScreens(layout, [&](QJsonObject& screen) {
            // A previous screen that had no images is stored with an undefined value, and
            // inserting that removes the key from the new screen.
            if (const int id = screen.value("id").toInt(); previousImages.contains(id))
                screen.insert(imagesKey, previousImages[id]);
        });
        if (!writeBuildFile(m_context, path, QJsonDocument(layout).toJson(QJsonDocument::Compact)))
            return false;
    }
    return true;
}

} // namespace tessarine::exporting
