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

std::vector<XmlElement*> layoutsOf(XmlElement& project) {
    return project.ensureChild("layouts").children("layout");
}

bool isSplit(XmlElement& project) {
    return project.ensureChild("settings").intAttribute("type") == static_cast<int>(SaveMode::Split);
}

/// Whether a shared project has a layout of that name.
bool hasSplitLayout(XmlElement& project, const QString& name) {
    const std::vector<XmlElement*> layouts = layoutsOf(project);
    return isSplit(project) && std::ranges::any_of(layouts, [&](const XmlElement* layout) {
               return layout->attribute(kNameProperty).compare(name, Qt::CaseInsensitive) == 0;
           });
}

QStringList projectsBeside(const ProjectPaths& paths) {
    QStringList names = storedNames(paths.folder(), QString("*.") + kProjectSuffix);
    names.removeAll(QFileInfo(asNamedOnDisk(paths.projectFile())).fileName());
    return names;
}

/// A copy has the layouts of the project that it was made from. A save in it gives them files of its own name, or else
/// folders that no other project has.
bool isWork(const ProjectPaths& viewersCopy, XmlElement& project) {
    QStringList splitLayouts;
    for (const XmlElement* layout : layoutsOf(project)) {
        const QString name = layout->attribute(kNameProperty);
        const QString file = layout->attribute(kLayoutFile);
        if (!isSplit(project) && file == viewersCopy.layoutFileName(name) && isStored(viewersCopy.file(file)))
            return true;
        if (isSplit(project) && isPlainName(name) &&
            QFileInfo::exists(viewersCopy.splitFolder(SplitKind::Screen, name)))
            splitLayouts << name;
    }
    const auto sharesLayout = [&](const QString& other) {
        const auto root = readXmlFile(viewersCopy.file(other));
        return !root ||
               std::ranges::any_of(splitLayouts, [&](const QString& name) { return hasSplitLayout(**root, name); });
    };
    return !splitLayouts.isEmpty() && std::ranges::none_of(projectsBeside(viewersCopy), sharesLayout);
}

/// Nothing for a copy, nor for one that cannot be read.
std::unique_ptr<XmlElement> workIn(const ProjectPaths& viewersCopy) {
    auto project = readXmlFile(viewersCopy.projectFile());
    return project && isWork(viewersCopy, **project) ? *std::move(project) : nullptr;
}

} // namespace

QString viewersCopyOf(const ProjectPaths& paths) {
    const QString path = paths.file(kViewerProjectFileName);
    return QFileInfo::exists(path) ? asNamedOnDisk(path) : path;
}

QStringList otherProjectsBeside(const ProjectPaths& paths) {
    QStringList names = projectsBeside(paths);
    // Without the project that it was copied from, it is one itself.
    if (const ProjectPaths copy(viewersCopyOf(paths)); isStored(paths.projectFile()) && !workIn(copy))
        names.removeAll(QFileInfo(copy.projectFile()).fileName());
    return names;
}

bool hasNamesake(const ProjectPaths& paths, const QString& layoutName) {
    QStringList others = projectsBeside(paths);
    others.removeAll(QFileInfo(viewersCopyOf(paths)).fileName());
    return std::ranges::any_of(others, [&](const QString& name) {
        const auto root = readXmlFile(paths.file(name));
        // Somebody may yet solve its merge conflict.
        return !root || hasSplitLayout(**root, layoutName);
    });
}

Status keepWorkInViewersCopy(const ProjectPaths& paths, Prompts& prompts) {
    const ProjectPaths copy(viewersCopyOf(paths));
    const std::unique_ptr<XmlElement> work = copy == paths ? nullptr : workIn(copy);
    if (!work)
        return {};
    ProjectPaths kept = copy;
    const auto isTaken = [&] {
        const QStringList names{kept.baseName() + '.' + kProjectSuffix, kept.baseName() + "_*"};
        return !QDir(paths.folder()).entryList(names, QDir::Files).isEmpty();
    };
    while (isTaken())
        kept = ProjectPaths(paths.file(nextNumberedName(kept.baseName()) + '.' + kProjectSuffix));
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
    if (Status written = writeFile(kept.projectFile(), toProjectXml(*work)); !written)
        return written;
    const QString notice =
        QObject::tr("The project that was saved in\n%1\nis now in %2. The Viewer needs its former name.");
    prompts.warn(message(Message::Warning), notice.arg(copy.projectFile(), QFileInfo(kept.projectFile()).fileName()));
    return {};
}

} // namespace tessarine::level
