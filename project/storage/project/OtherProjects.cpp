/*
 * Judges the project files that lie in one folder: which belong to others, which share a layout's
 * name, and whether the Viewer's copy holds somebody's work. The last is decided by isWork(),
 * first by the mark in the settings and otherwise by comparing the files that each project leads
 * to. keepWorkInViewersCopy() moves such work to a free name, and has to run before the copy is
 * overwritten. Project files are read anew on each call, and nothing is kept between calls.
 */
#include "project/storage/project/OtherProjects.h"

#include "common/environment/XmlDocuments.h"
#include "common/files/qt/NameOnDisk.h"
#include "common/files/qt/NumberedName.h"
#include "common/formats/xml/XmlText.h"
#include "project/model/Messages.h"
#include "project/storage/elements/ElementNames.h"
#include "project/storage/elements/ProjectXml.h"

#include <QDir>

#include <algorithm>

namespace tessarine::level {

namespace {

constexpr char kLayoutFile[] = "file";

// ensureChild() adds a missing element, which is why the project is not const here. This changes
// the tree in memory, not the file.
std::vector<XmlElement*> layoutsOf(XmlElement& project) {
    return project.ensureChild("layouts").children("layout");
}

bool isSplit(XmlElement& project) {
    return project.ensureChild("settings").intAttribute("type") == static_cast<int>(SaveMode::Split);
}

/// Whether a shared project has a layout of that name.
bool hasSplitLayout(XmlElement& project, const QString& name) {
    const std::vector<XmlElement*> layouts = layoutsOf(project);
    // Case is ignored because the layout's name goes into file names, and many disks take "Main"
    // and "main" for the same.
    return isSplit(project) && std::ranges::any_of(layouts, [&](const XmlElement* layout) {
               return layout->attribute(kNameProperty).compare(name, Qt::CaseInsensitive) == 0;
           });
}

// The list holds names as the disk spells them, so the project's own name is brought to that
// spelling before it is taken out. Otherwise a project opened as "game" but stored as "Game" would
// count as its own neighbour.
QStringList projectsBeside(const ProjectPaths& paths) {
    QStringList names = storedNames(paths.folder(), QString("*.") + kProjectSuffix);
    names.removeAll(QFileInfo(asNamedOnDisk(paths.projectFile())).fileName());
    return names;
}

void addScreens(const XmlElement& folder, QList<int>& ids) {
    for (const auto& row : folder.children()) {
        if (row->name() == kScreenType)
            ids << row->intAttribute(xml::kId);
        addScreens(*row, ids);
    }
}

/// The files of its layouts, or of its screens, which only a project file leads to.
QSet<QString> filesOf(const ProjectPaths& paths, XmlElement& project) {
    // A project saved in one file per layout gives those files. A split one gives a file for each
    // pair of layout and screen: two layouts with the screens 3 and 5 make four. A layout whose
    // name is not plain is left out there, since the name becomes part of a path.
    QList<int> screens;
    addScreens(project.ensureChild("folders"), screens);
    QSet<QString> files;
    for (const XmlElement* layout : layoutsOf(project)) {
        const QString name = layout->attribute(kNameProperty);
        if (const auto file = containedPath(paths.folder(), layout->attribute(kLayoutFile)); file && !isSplit(project))
            files << *file;
        for (const int id : isSplit(project) && isPlainName(name) ? screens : QList<int>())
            files << paths.splitFile(SplitKind::Screen, name, id);
    }
    return files;
}

QString firstFileOf(XmlElement& project) {
    const std::vector<XmlElement*> layouts = layoutsOf(project);
    return layouts.empty() ? QString() : layouts.front()->attribute(kLayoutFile);
}

/// Former versions have not marked the copy. Then it holds work if it has a file that no other project has.
bool isWork(const ProjectPaths& viewersCopy, XmlElement& project) {
    const XmlElement& settings = project.ensureChild("settings");
    // The mark counts only while it still names the first layout's file. If the mark says one file
    // and the first layout another, somebody has saved since, and the files decide.
    if (settings.hasAttribute(kViewersCopyMark) && settings.attribute(kViewersCopyMark) == firstFileOf(project))
        return false;
    QSet<QString> files = filesOf(viewersCopy, project);
    // Takes away whatever another project leads to. One that cannot be read takes nothing away, so
    // in doubt the copy counts as work and is kept.
    for (const QString& other : projectsBeside(viewersCopy)) {
        if (const auto root = readXmlFile(viewersCopy.file(other)))
            files -= filesOf(viewersCopy, **root);
    }
    return std::ranges::any_of(files, [](const QString& file) { return isStored(file); });
}

/// Nothing for a copy, nor for one that cannot be read.
std::unique_ptr<XmlElement> workIn(const ProjectPaths& viewersCopy) {
    auto project = readXmlFile(viewersCopy.projectFile());
    return project && isWork(viewersCopy, **project) ? *std::move(project) : nullptr;
}

} // namespace

// Call this once the first layout has got its file, as the mark repeats that name.
void markAsViewersCopy(XmlElement& project) {
    project.ensureChild("settings").setAttribute(kViewersCopyMark, firstFileOf(project));
}

QString viewersCopyOf(const ProjectPaths& paths) {
    const QString path = paths.file(kViewerProjectFileName);
    return QFileInfo::exists(path) ? asNamedOnDisk(path) : path;
}

QStringList otherProjectsBeside(const ProjectPaths& paths) {
    // workIn() comes last because it may have to read every project file in the folder.
    QStringList names = projectsBeside(paths);
    // Without the project that it was copied from, it is one itself.
    if (const ProjectPaths copy(viewersCopyOf(paths)); isStored(paths.projectFile()) && !workIn(copy))
        names.removeAll(QFileInfo(copy.projectFile()).fileName());
    return names;
}

bool hasNamesake(const ProjectPaths& paths, const QString& layoutName) {
    QStringList others = projectsBeside(paths);
    // The Viewer's copy has this project's own layouts, and would otherwise always be a namesake.
    others.removeAll(QFileInfo(viewersCopyOf(paths)).fileName());
    return std::ranges::any_of(others, [&](const QString& name) {
        const auto root = readXmlFile(paths.file(name));
        // Somebody may yet solve its merge conflict.
        return !root || hasSplitLayout(**root, layoutName);
    });
}

Status keepWorkInViewersCopy(const ProjectPaths& paths, Prompts& prompts) {
    const ProjectPaths copy(viewersCopyOf(paths));
    // Where the project itself bears the Viewer's name, there is no separate copy to rescue.
    const std::unique_ptr<XmlElement> work = copy == paths ? nullptr : workIn(copy);
    if (!work)
        return {};
    ProjectPaths kept = copy;
    // A name is free if there is neither a project file of that name nor any file that begins with
    // it and an underscore. The copy's own file exists, so the loop below runs at least once.
    const auto isTaken = [&] {
        const QStringList names{kept.baseName() + '.' + kProjectSuffix, kept.baseName() + "_*"};
        return !QDir(paths.folder()).entryList(names, QDir::Files).isEmpty();
    };
    while (isTaken())
        kept = ProjectPaths(paths.file(nextNumberedName(kept.baseName()) + '.' + kProjectSuffix));
    // The files of a split project are named after layout and screen, not after the project, so
    // they can stay where they are. Otherwise each layout gets a copy under the new project's
    // name, and its entry is pointed there. A layout without a file keeps its entry.
    for (XmlElement* layout : isSplit(*work) ? std::vector<XmlElement*>() : layoutsOf(*work)) {
        const std::optional<QString> file = containedPath(paths.folder(), layout->attribute(kLayoutFile));
        const QString name = kept.layoutFileName(layout->attribute(kNameProperty));
        if (!file || !QFileInfo(*file).isFile())
            continue;
        // The next project that is saved under the Viewer's name would replace the old file.
        if (const Status copied = copyFile(*file, paths.file(name)); !copied)
            return copied;
        layout->setAttribute(kLayoutFile, name);
    }
    // Written after the layouts, so that a failed copy leaves no project file behind that leads to
    // missing ones. The tree in memory already holds the new file names.
    if (Status written = writeFile(kept.projectFile(), toProjectXml(*work)); !written)
        return written;
    const QString notice =
        QObject::tr("The project that was saved in\n%1\nis now in %2. The Viewer needs its former name.");
    prompts.warn(message(Message::Warning), notice.arg(copy.projectFile(), QFileInfo(kept.projectFile()).fileName()));
    return {};
}

} // namespace tessarine::level
