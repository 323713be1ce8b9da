/*
 * Builds a project from generated resources and runs the asset export over it, one step after
 * another. The adders write source files into the project's resource folder and note them in
 * `base`, and exportResources hands a copy of that base to a new context, so records added later
 * count from the next run on. convertAndPack and convertedFolder work on the context of the last
 * run and need exportResources to come first. Pictures follow from id, frame and size alone, so
 * source() can compute the expected pixels again without reading a file.
 */
#include "tests/support/exporting/AssetStage.h"

#include "export/assets/atlases/AtlasBuilder.h"
#include "export/assets/output/ResDatWriter.h"
#include "export/assets/output/ResourceIndexWriter.h"
#include "export/assets/output/TextureConversion.h"
#include "export/assets/placement/FilePlacer.h"
#include "export/assets/placement/ScreenPacks.h"
#include "export/assets/resources/ResourceSteps.h"
#include "export/assets/reuse/IncrementalCache.h"
#include "export/assets/reuse/PreviousExport.h"
#include "export/assets/selection/ResourceSelection.h"
#include "export/assets/state/ExportPaths.h"

#include <QBuffer>

namespace tessarine::test {

using namespace exporting;

namespace {

// Frame 2 of id 3 gives 3 * 16 + 2 = 50. Seeds stay distinct only for frames below 16: frame 16 of
// id 3 would give 64, the same as frame 0 of id 4.
int seedOf(int id, int frame) {
    return id * 16 + frame;
}

} // namespace

// Red tells the column, green the row and blue the seed: pixel (2, 3) with seed 16 is (8, 12,
// 112). qRgb keeps eight bits of each, so the pattern repeats after 64 pixels in either direction.
QImage patternPicture(QSize size, int seed) {
    QImage picture(size, QImage::Format_ARGB32);
    for (int y = 0; y < size.height(); ++y) {
        for (int x = 0; x < size.width(); ++x)
            picture.setPixel(x, y, qRgb(x * 4, y * 4, seed * 7));
    }
    return picture;
}

AssetStage::AssetStage() {
    editor.createProject();
    base.images[kSystemImageId] = writePicture("sysmessages/systemImg.png", {5, 3}, 0);
    addFile(base.fonts, "fonts/main.ttf");
}

void AssetStage::writeSource(level::BaseResourceInfo& record, const QString& name, const QByteArray& bytes) const {
    record.dir = folderPart(name);
    record.src = namePart(name);
    // baseName() ends at the first dot, so "ball.big.png" is recorded as "ball".
    record.name = QFileInfo(name).baseName();
    record.timestamp = "first";
    const QString path = editor.storage.resources().filePath(name);
    // A failure here fails the test but does not stop it. The file is tried only when its folder
    // is there.
    EXPECT_TRUE(makeFolder(folderPart(path)) && writeFile(path, bytes, Durability::Derived));
}

level::ImageResourceInfo AssetStage::writePicture(const QString& name, QSize size, int seed) const {
    QBuffer encoded;
    patternPicture(size, seed).save(&encoded, "png");
    level::ImageResourceInfo picture;
    writeSource(picture, name, encoded.data());
    // source() builds the expected picture from this size, so it must be that of the written file.
    picture.cw = size.width();
    picture.ch = size.height();
    return picture;
}

int AssetStage::addImage(const QString& name, QSize size, int border) {
    // Images, animations and files draw from this one counter. An id therefore belongs to one kind
    // only, which lets source() tell an image from an animation.
    const int id = ++base.maxIntId;
    base.images[id] = writePicture(name, size, seedOf(id, 0));
    base.images[id].bs = border;
    return id;
}

int AssetStage::addAnimation(const QString& name, QSize size, int frames) {
    const int id = ++base.maxIntId;
    level::AnimationResourceInfo& animation = base.animations[id];
    animation.dir = folderPart(name);
    animation.name = namePart(name);
    QStringList order;
    // Each frame is a file in a folder named as the animation. Three frames give "0.png" to
    // "2.png" and the order "0,1,2".
    for (int frame = 0; frame < frames; ++frame) {
        animation.frames << writePicture(QString("%1/%2.png").arg(name).arg(frame), size, seedOf(id, frame));
        order << QString::number(frame);
    }
    animation.framesOrder = order.join(',');
    return id;
}

level::Screen& AssetStage::show(const QList<int>& ids) {
    level::Screen& screen = editor.addScreen("screen");
    level::Scene& scene = editor.addScene(screen, "scene");
    for (const int id : ids)
        editor.addObject(scene, "image", "picture").setPropertyValueSilently("res", QString::number(id));
    return screen;
}

// For an animation, `frame` must be an index into its frames.
QImage AssetStage::source(int id, int frame) const {
    const level::ImageResourceInfo picture =
        base.images.contains(id) ? base.images[id] : base.animations[id].frames[frame];
    return patternPicture({picture.cw, picture.ch}, seedOf(id, frame));
}

bool AssetStage::exportResources(const QString& name, RunKind kind) {
    context.reset(new ExportContext{editor.document, reporter, tools, kind, settings});
    ExportContext& run = *context;
    // The result is dereferenced at once, so the settings must name a platform that the editor
    // knows.
    run.platform = *editor.settings.platforms.platformById(settings.platformTypeId);
    run.projectFile = editor.storage.getProjectFilePath();
    run.resources = editor.storage.resources();
    run.resources.base = base;
    run.layoutsToExport = {&editor.layout()};
    run.exportFolder = editor.folder / name + '/';
    run.exportResourceDir = run.exportFolder + "common/imgs";
    EXPECT_TRUE(makeFolder(run.exportResourceDir));
    reporter.openLogs(run.exportFolder);

    if (!prepareScreenPackFolders(run) || !findResourcesToExport(run))
        return false;
    ExportSelection& selection = run.state.selection;
    // The scenes that show() makes refer to these kinds nowhere, so they are selected by hand. The
    // first pair spells out its type, and the bare braces after it take theirs from it.
    for (const auto& [list, ids] : {std::pair{&selection.sounds, base.sounds.keys()},
                                    {&selection.videos, base.videos.keys()},
                                    {&selection.configs, base.configs.keys()},
                                    {&selection.particles, base.particles.keys()}}) {
        for (const int id : ids)
            list->add(id);
    }
    if (kind == RunKind::AssetComposer && !deleteUnneededAtlasses(run, loadPreviousExportBase(run)))
        return false;
    // The chain stops at the first step that fails, so the resource base is saved only when all
    // before it went well.
    return initResourcesForExport(run) && exportImages(run) && exportHitMasks(run) && exportSounds(run) &&
           exportConfigs(run) && exportVideos(run) && exportFonts(run) && exportParticles(run) &&
           (kind == RunKind::AssetComposer || checkResourceReferenceDuplicates(run)) &&
           createTextureAtlasses(run, false) && packScreens(run) && moveAtlasses(run) && saveResourceBase(run);
}

bool AssetStage::convertAndPack() {
    ExportContext& run = *context;
    const QString folder = getIncrementalResourceFolder(run);
    // Packing is left out without counting as a failure when the settings do not ask for it. The
    // base is written last, after conversion and packing have succeeded.
    return copyFolder(run.exportFolder, convertedFolder()) &&
           copyResourcesFromIncrementalExport(run, convertedFolder()) && transformTextures(run, folder) &&
           (!settings.packResources || packAllResourcesRelease(run, folder)) &&
           saveResourceBaseTo(run, getResourceBasePath(folder));
}

QString AssetStage::convertedFolder() const {
    return getIncrementalExportFolder(*context);
}

} // namespace tessarine::test
