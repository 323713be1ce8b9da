#include "project/storage/project/ObjectFiles.h"

#include "common/files/qt/SameContent.h"
#include "project/model/Messages.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/storage/project/ViewerFiles.h"

#include <QDirIterator>
#include <QFileInfo>

#include <algorithm>

namespace tessarine::level {

namespace {

constexpr char kScriptFolder[] = "/script";

QStringList settingsFiles() {
    QStringList names{"app.icf"};
    for (const char* name : kOptionalGameFiles)
        names << name;
    return names;
}

/// Whether both folders have the file, and not the same.
bool haveOtherContent(const QString& toFolder, const QString& fromFolder, const QString& name) {
    const std::optional<QString> source = containedPath(fromFolder, name);
    const std::optional<QString> target = containedPath(toFolder, name);
    return source && target && QFileInfo::exists(*source) && QFileInfo::exists(*target) &&
           !haveSameContent(*source, *target);
}

/// Visits the folder within the project, and the name there, of each file that the object and its children name.
template <typename Visit>
void visitFiles(const SceneObject& object, const Visit& visit) {
    walkOwnValues(object, [&](const WalkedValue& walked) {
        if (walked.def.code == PropertyTypeCode::Script)
            visit(kScriptFolder, walked.value + ".lua");
        else if (walked.def.code == PropertyTypeCode::File || walked.def.code == PropertyTypeCode::HidCfg)
            visit(QString(), walked.value);
    });
    for (const auto& child : object.childObjects())
        visitFiles(*child, visit);
}

} // namespace

Status copyProjectFile(const QString& name, const QString& toFolder, const QString& fromFolder, IfExists ifExists) {
    const std::optional<QString> source = containedPath(fromFolder, name);
    const std::optional<QString> target = containedPath(toFolder, name);
    const QString notCopied = message(Message::FileNotCopied).arg(fromFolder + '/' + name, toFolder + '/' + name);
    if (!source || !target)
        return failure(notCopied);
    if (QFileInfo::exists(*target) && (ifExists == IfExists::Skip || QFileInfo(*source) == QFileInfo(*target)))
        return {};
    Status copied = makeFolder(QFileInfo(*target).path());
    if (copied)
        copied = copyFile(*source, *target, ifExists, Durability::Derived);
    return copied ? copied : failure(notCopied + '\n' + reasonOf(copied));
}

QStringList copyObjectFiles(const SceneObject& object, const QString& toFolder, const QString& fromFolder,
                            IfExists ifExists, const NameCheck& mayCopy) {
    QStringList failures;
    visitFiles(object, [&](const QString& folder, const QString& name) {
        const bool isScript = !folder.isEmpty();
        if (mayCopy && !isScript && !mayCopy(name))
            failures << message(Message::FileNotCopied).arg(fromFolder + '/' + name, toFolder + '/' + name);
        else if (const Status copied = copyProjectFile(name, toFolder + folder, fromFolder + folder, ifExists); !copied)
            failures << reasonOf(copied);
    });
    return failures;
}

QStringList differingObjectFiles(const SceneObject& object, const QString& toFolder, const QString& fromFolder) {
    QStringList names;
    visitFiles(object, [&](const QString& folder, const QString& name) {
        if (haveOtherContent(toFolder + folder, fromFolder + folder, name))
            names << (folder + '/' + name).mid(1);
    });
    return names;
}

QStringList copyGameFiles(const ProjectDocument& document, const QString& toFolder, const QString& fromFolder,
                          IfExists ifExists) {
    QStringList failures;
    const auto note = [&](const Status& copied) {
        if (!copied)
            failures << reasonOf(copied);
    };
    for (const QString& name : settingsFiles()) {
        if (QFileInfo::exists(fromFolder + '/' + name))
            note(copyProjectFile(name, toFolder, fromFolder, ifExists));
    }
    // A script may load others, which no object names.
    note(copyFolder(fromFolder + kScriptFolder, toFolder + kScriptFolder, ifExists));
    for (const auto& layout : document.layouts()) {
        for (const Scene* scene : layout->getScenes())
            failures << copyObjectFiles(*scene, toFolder, fromFolder, ifExists);
    }
    failures.removeDuplicates();
    return failures;
}

QStringList differingGameFiles(const ProjectDocument& document, const QString& toFolder, const QString& fromFolder) {
    QStringList names = settingsFiles();
    for (QDirIterator script(fromFolder + kScriptFolder, QDir::Files, QDirIterator::Subdirectories); script.hasNext();)
        names << script.next().mid(fromFolder.size() + 1);
    names.erase(std::remove_if(names.begin(), names.end(),
                               [&](const QString& name) { return !haveOtherContent(toFolder, fromFolder, name); }),
                names.end());
    for (const auto& layout : document.layouts()) {
        for (const Scene* scene : layout->getScenes())
            names << differingObjectFiles(*scene, toFolder, fromFolder);
    }
    names.removeDuplicates();
    return names;
}

} // namespace tessarine::level
