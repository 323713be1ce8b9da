#include "project/storage/project/ObjectFiles.h"

#include "project/model/Messages.h"
#include "project/model/scans/PropertyWalk.h"

#include <QFileInfo>

namespace tessarine::level {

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
                            IfExists ifExists) {
    QStringList failures;
    walkOwnValues(object, [&](const WalkedValue& walked) {
        Status copied;
        if (walked.def.code == PropertyTypeCode::Script)
            copied = copyProjectFile(walked.value + ".lua", toFolder + "/script", fromFolder + "/script", ifExists);
        else if (walked.def.code == PropertyTypeCode::File || walked.def.code == PropertyTypeCode::HidCfg)
            copied = copyProjectFile(walked.value, toFolder, fromFolder, ifExists);
        if (!copied)
            failures << reasonOf(copied);
    });
    for (const auto& child : object.childObjects())
        failures << copyObjectFiles(*child, toFolder, fromFolder, ifExists);
    return failures;
}

QStringList copyGameFiles(const ProjectDocument& document, const QString& toFolder, const QString& fromFolder) {
    QStringList failures;
    // A script may load others, which no object names.
    if (const Status copied = copyFolder(fromFolder + "/script", toFolder + "/script", IfExists::Skip); !copied)
        failures << reasonOf(copied);
    for (const auto& layout : document.layouts()) {
        for (const Scene* scene : layout->getScenes())
            failures << copyObjectFiles(*scene, toFolder, fromFolder, IfExists::Skip);
    }
    failures.removeDuplicates();
    return failures;
}

} // namespace tessarine::level
