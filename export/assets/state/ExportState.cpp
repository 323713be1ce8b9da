/*
 * Carries a batch of new names through the file table and the records of the build, so that both
 * go on naming the same files. The table's rows come first, then the kind picks the records to
 * walk. Each name is looked up once by its old value, so {a: b, b: c} turns a into b and not into
 * c; a name without an entry stays as it is.
 */
#include "export/assets/state/ExportState.h"

#include "export/assets/state/ExportPaths.h"

namespace tessarine::exporting {

namespace {

using Names = QHash<QString, QString>;

void setFileName(level::BaseResourceInfo& record, const QString& name) {
    record.dir = folderPart(name);
    record.src = namePart(name);
}

void rename(level::BaseResourceInfo& record, const Names& newNames) {
    setFileName(record, newNames.value(record.fileName(), record.fileName()));
}

/// Once a frame leaves the animation's folder, each frame names its file by itself.
void renameFrames(level::AnimationResourceInfo& animation, const Names& newNames) {
    QStringList names;
    bool leavesFolder = animation.name.isEmpty();
    for (const level::ImageResourceInfo& frame : std::as_const(animation.frames)) {
        const QString name = animation.frameFileName(frame);
        names << newNames.value(name, name);
        leavesFolder = leavesFolder || folderPart(names.last()) != folderPart(name);
    }
    // Waits until all frames have been looked at, since a single one that moves changes how the
    // others are written. If x/1.png stays and x/2.png becomes y/2.png, both frames get a folder
    // of their own, and the animation's folder and name are cleared.
    for (int i = 0; i < names.size(); ++i) {
        if (leavesFolder)
            setFileName(animation.frames[i], names[i]);
        else
            animation.frames[i].src = namePart(names[i]);
    }
    if (leavesFolder)
        animation.dir = animation.name = QString();
}

void renameTextures(level::ResourceBase& base, const Names& newNames) {
    for (level::ImageResourceInfo& image : base.images)
        rename(image, newNames);
    for (level::AnimationResourceInfo& animation : base.animations)
        renameFrames(animation, newNames);
    for (level::ModelResourceInfo& model : base.models) {
        // Kept from before the rename: the model's own folder is set only when the texture's
        // folder changes.
        const QString dir = model.texture.dir;
        rename(model.texture, newNames);
        if (model.texture.dir != dir)
            model.dir = model.texture.dir;
    }
}

} // namespace

void ExportState::renameFiles(FileKind kind, const Names& newNames) {
    for (int row = 0; row < files.count(kind); ++row) {
        if (const auto found = newNames.constFind(files.at(kind, row).name); found != newNames.cend())
            files.rename(kind, row, *found);
    }
    const auto renameAll = [&](auto& records) {
        for (auto& record : records)
            rename(record, newNames);
    };
    switch (kind) {
    case FileKind::Texture:
        return renameTextures(exported, newNames);
    case FileKind::Sound:
        return renameAll(exported.sounds);
    case FileKind::Video:
        return renameAll(exported.videos);
    case FileKind::Font:
        return renameAll(exported.fonts);
    case FileKind::ParticleConfig:
        return renameAll(exported.particles);
    case FileKind::ParticleImage:
        for (level::MagicPaticlesResourceInfo& particles : exported.particles)
            rename(particles.particleImage, newNames);
        return;
    case FileKind::Config:
        return renameAll(exported.configs);
    // No record is touched for these; their new names stand in the table alone.
    case FileKind::Mask:
    case FileKind::Alpha:
    case FileKind::Asset:
        return;
    }
}

} // namespace tessarine::exporting
