/*
 * Lists the files that belong to a record and condenses their state into a stamp such as
 * "17_0a1b2c3d": the record's timestamp, then the start of a digest. The list must come from the
 * overload for the record's real type, because changeStamp sees only the common base class.
 */
#include "project/storage/resources/ChangeStamp.h"

#include <QCryptographicHash>
#include <QFileInfo>

namespace tessarine::level {

QStringList fileNamesOf(const BaseResourceInfo& record) {
    return {record.fileName()};
}

QStringList fileNamesOf(const AnimationResourceInfo& animation) {
    QStringList names;
    for (const ImageResourceInfo& frame : animation.frames)
        names << animation.frameFileName(frame);
    return names;
}

QStringList fileNamesOf(const ModelResourceInfo& model) {
    return {model.texture.fileName()};
}

QStringList fileNamesOf(const MagicPaticlesResourceInfo& particles) {
    return {particles.fileName(), particles.particleImage.fileName()};
}

QString changeStamp(const ProjectResources& resources, const BaseResourceInfo& record, const QStringList& fileNames) {
    constexpr int kDigestLength = 8;
    QStringList state;
    for (const QString& name : fileNames) {
        // A missing file does not fail but enters the digest with size 0.
        const QFileInfo file(resources.filePath(name));
        state << QString::number(file.size()) << QString::number(file.lastModified().toMSecsSinceEpoch());
    }
    for (const ContainerInfo& container : resources.base.containers) {
        // The slash keeps a container "ui" from matching a resource in "ui2/".
        if (record.dir.startsWith(container.name + '/'))
            state << container.name << container.timestamp;
    }
    const QByteArray digest = QCryptographicHash::hash(state.join('\n').toUtf8(), QCryptographicHash::Md5).toHex();
    return record.timestamp + '_' + digest.left(kDigestLength);
}

} // namespace tessarine::level
