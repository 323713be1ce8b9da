/*
 * Reads single files of a project from disk and checks them before other code relies on them. A
 * project file is parsed whole and handed on only with its required elements and a known save
 * mode, so the accessors of `ProjectFile` can dereference those elements unchecked. A split file
 * must also match the kind and id it was asked for. `ScenesOnDisk` gathers the scene ids from a
 * layout's screen files and, when in doubt, counts each scene as shown.
 */
#include "project/storage/project/ProjectFile.h"

#include "common/environment/XmlDocuments.h"
#include "common/files/LinkGuard.h"
#include "project/model/ValueCodec.h"
#include "project/storage/Warnings.h"
#include "project/storage/elements/ElementNames.h"
#include "project/storage/elements/ElementReader.h"
#include "project/storage/project/OtherProjects.h"

#include <QDir>

#include <algorithm>

namespace tessarine::level {

namespace {

/// The first element that a project file must have and `root` lacks; else empty.
QString missingElement(const XmlElement& root) {
    for (const char* name : {"settings", "layouts", "folders"}) {
        if (!root.child(name))
            return name;
    }
    // The loop has already found "settings", so it can be dereferenced here.
    return root.child("settings")->child("resource") ? QString() : "resource";
}

} // namespace

std::optional<ProjectFile> ProjectFile::read(const QString& path, Prompts& prompts) {
    if (!checkFileExists(path, prompts))
        return std::nullopt;
    confineLinks(toPath(QFileInfo(path).path()));
    FileVersion version;
    const Result<QByteArray> text = readFile(path, version);
    if (!succeeded(text, prompts, Message::ProjectFileNotOpen, path))
        return std::nullopt;

    XmlError error;
    ProjectFile file{ProjectPaths(path), *text, parseXml(*text, &error), version};
    if (!file.root) {
        warnInvalidXml(path, error, prompts);
        return std::nullopt;
    }
    if (const QString name = missingElement(*file.root); !name.isEmpty()) {
        reportMissingPart(prompts, path, name);
        return std::nullopt;
    }
    // A cast accepts any number, so the mode is compared with the two known ones afterwards. The
    // number itself is kept for the message.
    const int type = file.settings().intAttribute("type");
    file.saveMode = static_cast<SaveMode>(type);
    if (file.saveMode != SaveMode::OneFile && file.saveMode != SaveMode::Split) {
        reportError(prompts, message(Message::InvalidProjectType).arg(type) + '\n' + path);
        return std::nullopt;
    }
    return file;
}

SplitFile SplitFile::read(const ProjectPaths& paths, SplitKind kind, const QString& layoutName, int id,
                          Prompts& prompts) {
    const QString path = paths.splitFile(kind, layoutName, id);
    SplitFile file;
    if (!checkFileExists(path, prompts))
        return file;
    if (const Result<QByteArray> text = readFile(path, file.version))
        file.root = parseXmlOrWarn(path, *text, prompts);
    else
        warnFileNotOpen(path, prompts);
    // The content must agree with the file name: a "7.screen" whose root says id 5 is refused, and
    // so is one without an id, which reads as `kNoId`. Callers need to test the root alone.
    if (file.root &&
        (file.root->name() != ProjectPaths::wordFor(kind) || file.root->intAttribute(xml::kId, kNoId) != id)) {
        reportInvalidFile(prompts, path);
        file.root = nullptr;
    }
    return file;
}

QDateTime fileTimeOf(const QString& path) {
    return QFileInfo(path).lastModified();
}

ScenesOnDisk::ScenesOnDisk(const ProjectPaths& paths, const QString& layoutName,
                           const std::optional<QList<int>>& screenIds) {
    // Another project of the folder that has the layout too may need any scene.
    m_unreadable = hasNamesake(paths, layoutName);
    const QString folder = paths.splitFolder(SplitKind::Screen, layoutName);
    for (const QString& name : storedNames(folder, "*.screen")) {
        // The file name alone decides here, so the files of other screens are not even opened.
        if (screenIds && !screenIds->contains(QFileInfo(name).completeBaseName().toInt()))
            continue;
        const QString path = folder + '/' + name;
        // Nothing is reported to the user; a failure just sets `m_unreadable`, after which
        // `areShown` says yes to any id.
        const auto root = readXmlFile(path);
        // One that has just been deleted shows nothing.
        m_unreadable |= !root && QFileInfo::exists(path);
        for (const int id : root ? ElementReader::sceneIdsOf(**root) : QList<int>())
            m_ids << id;
    }
}

} // namespace tessarine::level
