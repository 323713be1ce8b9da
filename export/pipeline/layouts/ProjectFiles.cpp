/*
 * Finds the files that a layout's objects name, copies them unchanged and gathers the problems
 * into one warning of each kind. copyLevelFiles takes its list from levelFilesOf, copies each file
 * with copyBuildFile and then looks at the source for wrong capitals, absence or damage. An absent
 * file leads to a warning at most, while a file that exists and cannot be copied is a failure that
 * ends the copying. The viewer database is copied apart from these, by copyModelsDatabase.
 */
#include "export/pipeline/layouts/ProjectFiles.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "common/files/qt/QtFiles.h"
#include "common/files/qt/SameContent.h"
#include "common/formats/models/ModelTables.h"
#include "export/assets/selection/ResourceSelection.h"
#include "export/assets/state/FileDamage.h"
#include "export/assets/state/MissingFiles.h"
#include "export/pipeline/packs/AdditionalPacks.h"
#include "export/pipeline/run/Steps.h"
#include "project/model/Messages.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/storage/project/LevelConfigs.h"
#include "project/storage/resources/ModelsFolder.h"

#include <QDir>

namespace tessarine::exporting {

using level::PropertyTypeCode;

namespace {

/// A file that an object names, itself or in its level configuration.
struct NamedFile {
    QString name;
    // The first object that named the file, by which a warning tells the user where to look. It
    // points into the layout, which must outlive the list.
    const level::SceneObject* user;
};

/// Each name once.
class NamedFiles {
public:
    // The first user of a name is kept and later ones are ignored. The list keeps the order of
    // discovery, which the set could not.
    void add(const QString& name, const level::SceneObject* user) {
        if (!m_known.contains(name))
            m_files.push_back({name, user});
        m_known << name;
    }
    [[nodiscard]] const std::vector<NamedFile>& list() const { return m_files; }

private:
    std::vector<NamedFile> m_files;
    QSet<QString> m_known;
};

/// Without the levels of the packs that are named.
std::vector<NamedFile> namedFiles(const level::Layout& layout, const QString& projectFolder, bool withLevels,
                                  const QStringList& packs) {
    NamedFiles files;
    // Gathered apart and read after the walk, so that a configuration shared by many objects is
    // read once.
    NamedFiles configs;
    for (const level::SceneObject* object : layout.allObjects()) {
        level::walkValues(*object, false, [&](const level::WalkedValue& walked) {
            if (level::namesFile(walked))
                files.add(walked.value, object);
            else if (walked.def.code == PropertyTypeCode::HidCfg && withLevels)
                std::ranges::for_each(level::configFilesIn(walked.value),
                                      [&](const QString& name) { configs.add(name, object); });
        });
    }
    for (const auto& [config, user] : configs.list()) {
        // The configuration itself is copied even when the packs take all of its levels.
        files.add(config, user);
        for (const level::LevelEntry& entry : level::readLevelConfig(projectFolder, config)) {
            // Entries hold a pack's number and the list holds names, so 3 is compared as "pack_3".
            // An empty list leaves no level out.
            if (!packs.contains(packName(entry.pack)))
                files.add(entry.file, user);
        }
    }
    return files.list();
}

std::vector<NamedFile> levelFilesOf(const ExportContext& context, const level::Layout& layout) {
    // An editor run takes all levels. In other runs, additional packs leave out the configurations
    // along with their levels; where hasAdditionalPacks is false, just the levels of the checked
    // packs are left out.
    const bool everyLevel = context.kind == RunKind::Editor;
    return namedFiles(layout, context.projectFolder(), everyLevel || !hasAdditionalPacks(context.settings),
                      everyLevel ? QStringList() : context.settings.checkedPackNames);
}

/// Compares names with what is in a folder, whose listings it keeps.
class NamesOnDisk {
public:
    explicit NamesOnDisk(const QString& folder) : m_folder(folder) {}

    /// The name that the disk has for a file when that differs in its capitals alone. Windows would open it all the
    /// same.
    [[nodiscard]] QString otherSpelling(QString name) {
        // Follows the path one part at a time, using the disk's spelling for the next listing. If
        // the disk has "Data/Map.cfg", the name "data\Map.cfg" gives "Data/Map.cfg", while
        // "Data/Map.cfg" itself gives an empty text.
        name = QDir::cleanPath(name.replace('\\', '/'));
        QString found;
        for (const QString& part : name.split('/')) {
            // This refers into the hash, and the next insertion may move it, so it must not be
            // used beyond this round.
            const QStringList& entries = entriesOf(found);
            const auto other = std::ranges::find_if(
                entries, [&](const QString& entry) { return entry.compare(part, Qt::CaseInsensitive) == 0; });
            // No spelling fits, so the file is absent rather than misspelt, which is left to
            // isMissing.
            if (other == entries.end())
                return {};
            // The exact spelling wins, since a disk that tells capitals apart may hold both.
            found += (found.isEmpty() ? "" : "/") + (entries.contains(part) ? part : *other);
        }
        return found == name ? QString() : found;
    }

private:
    const QStringList& entriesOf(const QString& folder) {
        const auto known = m_entries.constFind(folder);
        if (known != m_entries.constEnd())
            return *known;
        // A folder is listed once, so files that appear in it later are not noticed by this
        // object.
        return *m_entries.insert(folder,
                                 QDir(m_folder + '/' + folder).entryList(QDir::AllEntries | QDir::NoDotAndDotDot));
    }

    QString m_folder;
    QHash<QString, QStringList> m_entries;
};

// A name for which containedPath gives no path counts as missing. After a false there is a path,
// and the callers below rely on that when they dereference it unchecked.
bool isMissing(const QString& folder, const QString& name) {
    const std::optional<QString> path = containedPath(folder, name);
    return !path || !QFileInfo::exists(*path);
}

} // namespace

bool copyBuildFile(ExportReporter& reporter, const QString& name, const QString& fromFolder,
                   const QStringList& toFolders) {
    // A missing file counts as success, so callers have to warn of it themselves. The first folder
    // that fails keeps the later ones from being tried.
    return isMissing(fromFolder, name) || std::ranges::all_of(toFolders, [&](const QString& folder) {
               const Status copied = level::copyProjectFile(name, folder, fromFolder);
               return copied || reporter.fail(reasonOf(copied));
           });
}

void warnOfUnusable(ExportReporter& reporter, const QString& folder, const QStringList& names) {
    QStringList missing;
    QStringList damaged;
    for (const QString& name : names) {
        // The absent file must be ruled out first, because damageOf needs the path that
        // containedPath then surely has.
        if (isMissing(folder, name))
            missing << folder + '/' + name;
        else if (const QString damage = damageOf(*containedPath(folder, name)); !damage.isEmpty())
            damaged << folder + '/' + name + ": " + damage;
    }
    warnOfMissing(reporter, missing);
    warnOfDamaged(reporter, damaged);
}

bool copyLevelFiles(ExportContext& context, const level::Layout& layout, const QString& targetFolder) {
    // Listed before the first copy, so these are the build's own files and not those that the loop
    // below adds.
    const QStringList ownFiles = QDir(targetFolder).entryList(QDir::Files);
    const QString folder = context.projectFolder();
    NamesOnDisk onDisk(folder);
    QStringList missing;
    QStringList misspelt;
    QStringList damaged;
    // Stops at the first failure, but the warnings gathered until then are still given below.
    const bool copied = std::ranges::all_of(levelFilesOf(context, layout), [&](const NamedFile& file) {
        const QString name = QDir::cleanPath(file.name);
        // The names listed have no folder part, so only a file bound for the top of the target can
        // clash. One with the same content does no harm and is let through.
        if (ownFiles.contains(name) && !haveSameContent(folder + '/' + name, targetFolder + '/' + name))
            return context.reporter.fail(
                QObject::tr(
                    "The build has a file of its own with the name of %1. Rename the one that your objects use.")
                    .arg(name));
        const QString place = "\n    " + placeOf(*file.user);
        if (!copyBuildFile(context.reporter, file.name, folder, {targetFolder}))
            return false;
        // Asked before isMissing, because a disk that ignores capitals would find the file and the
        // wrong spelling would go unnoticed.
        if (const QString found = onDisk.otherSpelling(file.name); !found.isEmpty())
            misspelt << QObject::tr("%1 for %2").arg(file.name, folder + '/' + found) + place;
        else if (isMissing(folder, file.name))
            missing << folder + '/' + file.name + place;
        else if (const QString damage = damageOf(*containedPath(folder, file.name)); !damage.isEmpty())
            damaged << folder + '/' + file.name + ": " + damage + place;
        return true;
    });
    warnOfMissing(context.reporter, missing);
    if (!misspelt.isEmpty())
        context.reporter.warn(
            QObject::tr("The disk has these files with other capitals in their names, so the game may "
                        "lack them:") +
            '\n' + misspelt.join('\n'));
    warnOfDamaged(context.reporter, damaged);
    return copied;
}

bool copyModelsDatabase(ExportContext& context) {
    const QString from = level::modelsFolder(context.resources);
    // The parent of the resource folder: "out/res/.." becomes "out".
    const QString to = QDir::cleanPath(context.exportResourceDir + "/..");
    // Not used by name again, but it has to live until the copy below is done. Its own failure is
    // not looked at, as the status of the copy decides.
    const Result<sql::Database> held = sql::holdForCopy(toPath(from) / kViewerDatabaseName);
    const Status copied = level::copyProjectFile(kViewerDatabaseName, to, from);
    if (copied) {
        // SQLite leaves an empty file where nothing was stored.
        if (QFileInfo(from + '/' + kViewerDatabaseName).size() > 0)
            warnOfUnusable(context.reporter, from, {kViewerDatabaseName});
        return true;
    }
    writeLog(kFailureLogLevel, QString("ProjectDataManager::copyModelsDatabase can't copy file %1/%3 to %2/%3")
                                   .arg(from, to, kViewerDatabaseName));
    // If the file is there, the copy really failed. If not, the project simply has no database,
    // which is no failure.
    if (QDir(from).exists(kViewerDatabaseName))
        return context.reporter.fail(reasonOf(copied));
    // Without it, nobody sees the models.
    if (!context.state.exported.models.isEmpty())
        warnOfMissing(context.reporter, {from + '/' + kViewerDatabaseName});
    return true;
}

} // namespace tessarine::exporting
