/*
 * Exports a small project with files on disk and reads the result back, to check that each
 * resource is still found and holds what it should. AssetStage, a base of the Assets fixture,
 * holds the project: tests add records to base, put them on screens with show(), choose settings
 * and export. exportBuild() makes a full build with conversion and packing, update() repeats the
 * in-place export to the folder "out", and both return a Build that looks files up through the
 * written index. Since base and settings outlive an export, tests change them between two runs and
 * compare the results.
 */
#include "tests/support/exporting/AssetStage.h"

#include "common/environment/Folders.h"
#include "common/environment/Scripts.h"
#include "common/formats/ResourcePack.h"
#include "common/formats/models/ModelTables.h"
#include "common/formats/xml/XmlText.h"
#include "export/assets/resources/PictureSizes.h"
#include "export/assets/resources/ResourceSteps.h"
#include "export/assets/reuse/IncrementalCache.h"
#include "export/assets/reuse/PreviousExport.h"
#include "export/assets/selection/ResourceSelection.h"
#include "export/assets/state/ExportPaths.h"

#include <QScopeGuard>
#include <QTransform>
#include <quazip5/JlCompress.h>

namespace tessarine::test {
namespace {

using namespace exporting;
using testing::ElementsAre;
using testing::HasSubstr;

/// A build as a game reads it: through its resource base alone.
struct Build {
    explicit Build(const QString& root)
        : folder(root + "/common/imgs"), index(readExportBase(getResourceBasePath(folder)).valueOr({})) {}

    // Looks in the pack's res.dat first and falls back to the loose file of the recorded name, so
    // tests need not know whether a resource was packed. If neither is there the bytes are empty.
    [[nodiscard]] QByteArray bytes(int fid) const {
        const PreviousExport::File file = index.files.value(fid);
        const QString pack = packFolder(folder, file.pack);
        auto container = ResourcePackReader::open(toPath(pack + "/res.dat"));
        if (const auto packed = container ? container->read(fid) : std::nullopt)
            return QByteArray::fromStdString(*packed);
        return readFile(pack + '/' + file.dir + file.name).valueOr({});
    }
    // Tries the images, then the animations under the same id; frame counts for animations only.
    // An unknown id or frame gives a default record.
    [[nodiscard]] level::ImageResourceInfo record(int id, int frame = 0) const {
        return index.records.images.value(id, index.records.animations.value(id).frames.value(frame));
    }
    [[nodiscard]] QString fileOf(int id, int frame = 0) const { return index.files.value(record(id, frame).fid).name; }
    [[nodiscard]] QImage texture(int id, int frame = 0) const { return QImage::fromData(bytes(record(id, frame).fid)); }
    // Cuts the picture out of its page and turns it back. With r set the page holds it with width
    // and height swapped: 60x10 lies there as 10x60, so the cut takes ch by cw. The common format
    // at the end makes it comparable with source().
    [[nodiscard]] QImage picture(int id, int frame = 0) const {
        const level::ImageResourceInfo at = record(id, frame);
        const QImage cut = texture(id, frame).copy(at.tx, at.ty, at.r ? at.ch : at.cw, at.r ? at.cw : at.ch);
        return cut.transformed(QTransform().rotate(-at.r)).convertToFormat(QImage::Format_ARGB32);
    }
    [[nodiscard]] std::string text() const { return readFile(getResourceBasePath(folder)).valueOr({}).toStdString(); }
    [[nodiscard]] QStringList entries() const { return QDir(folder).entryList(QDir::Files); }

    QString folder;
    PreviousExport index;
};

class Assets : public testing::Test, public AssetStage {
protected:
    Build exportBuild(const QString& name = "out") {
        EXPECT_TRUE(exportResources(name) && convertAndPack()) << problems();
        return Build(convertedFolder());
    }
    // Writes to "out" each time, so a second call meets what the first one left. convertAndPack()
    // does not run, hence the Build is read straight from that folder.
    Build update() {
        EXPECT_TRUE(exportResources("out", RunKind::AssetComposer)) << problems();
        return Build(editor.folder / "out");
    }
    // Walks the ids in the written index, so it tells that what is there is right; whether all are
    // there is for the test to count.
    void expectEveryPicture(const Build& build) {
        for (const int id : build.index.records.images.keys())
            EXPECT_TRUE(build.picture(id) == source(id)) << "image " << id;
        for (const int id : build.index.records.animations.keys()) {
            for (int frame = 0; frame < base.animations[id].frames.size(); ++frame)
                EXPECT_TRUE(build.picture(id, frame) == source(id, frame)) << "animation " << id << " frame " << frame;
        }
    }
    // The particle image is plain text and no real PNG. It is exported like any other file and
    // compared by its bytes.
    int addParticles() {
        const int id = addFile(base.particles, "fx/fire.ptc");
        writeSource(base.particles[id].particleImage, "fx/fire.png", "fx/fire.png");
        return id;
    }
    [[nodiscard]] QString sourcePath(const QString& name) { return editor.storage.resources().filePath(name); }
};

TEST_F(Assets, EveryPictureIsFoundAgainWhateverTheSettings) {
    // ui gathers its pictures on a page of its own, loose keeps them as single files, and late is
    // loose and dynamic.
    base.containers = {{.name = "ui", .textureSize = 128},
                       {.name = "loose", .useTexture = false},
                       {.name = "late", .useTexture = false, .dynamic = true}};
    const int own = addImage("a/own.png", {60, 10}, 2), twice = addImage("a/twice.png", {20, 9}, 1);
    const int grouped = addImage("a/grouped.png", {9, 9}), contained = addImage("ui/button.png", {30, 20}, 1);
    const int loose = addImage("loose/sky.png", {33, 7}, 1), common = addImage("a/common.png", {12, 40});
    const int walk = addAnimation("a/walk", {10, 50}, 3), single = addAnimation("a/single", {6, 6}, 2);
    const int top = addAnimation("top", {6, 6}, 2), late = addAnimation("late/rain", {7, 5}, 2);
    base.images[grouped].tm = 4;
    base.animations[single].tm = base.animations[top].tm = 0;
    level::Screen& first = show({own, twice, grouped, contained, loose, walk, single, top, late});
    level::Screen& second = show({twice});
    // The scene with common belongs to two screens, so its page bears the id of the scene. twice
    // stands in scenes of two screens and gets a file of its own instead.
    level::Scene& shared = *show({common}).getScenes().first();
    second.addScene(shared);

    for (const int variant : {0, 1, 2, 3, 4}) {
        SCOPED_TRACE(variant);
        // The bits of variant choose the settings: 0 is plain, 1 release, 2 packed, 3 both, and 4
        // packed with the dynamic resources left outside.
        settings.releaseMode = variant & 1;
        settings.packResources = variant & 6;
        settings.packDynamicResources = variant != 4;
        const Build build = exportBuild(QString("out%1").arg(variant));
        ASSERT_EQ(build.index.records.images.size() + build.index.records.animations.size(), 11);
        expectEveryPicture(build);
        EXPECT_EQ(build.fileOf(own), QString("%1_0000.png").arg(first.id()));
        EXPECT_EQ(build.fileOf(walk, 2), build.fileOf(own));
        EXPECT_EQ(build.fileOf(common), QString("%1_0000.png").arg(shared.id()));
        EXPECT_EQ(build.fileOf(grouped), "tm4_0000.png");
        EXPECT_EQ(build.fileOf(contained), "ui_0000.png");
        EXPECT_TRUE(build.fileOf(loose).endsWith("loose_sky.png"));
        EXPECT_EQ(build.fileOf(twice), settings.releaseMode ? "3_twice.png" : "twice.png");
        // twice lies on no page and grows from 20x9 to the next powers of two.
        EXPECT_EQ(build.texture(twice).size(), QSize(32, 16));
        EXPECT_EQ(build.text().find('\n') == std::string::npos, settings.releaseMode);
        if (settings.releaseMode && settings.packResources) {
            EXPECT_THAT(build.entries(), ElementsAre("imgs.vova", "res.dat"));
        }
    }
}

TEST_F(Assets, AnEnlargedJpegKeepsItsColoursUpToTheEdge) {
    QImage photo(33, 17, QImage::Format_RGB32);
    photo.fill(qRgb(200, 40, 40));
    const QString path = editor.folder / "photo.jpg";
    ASSERT_TRUE(photo.save(path, "jpg", 100) && setImageSizePower2(path, false));
    // The photo ends at column 32 and row 16, so this last pixel shares its 8x8 JPEG block with
    // the added area. A sudden change of colour there would bleed into it, which the tolerance of
    // 4 rules out.
    const QImage enlarged(path);
    EXPECT_EQ(enlarged.size(), QSize(64, 32));
    EXPECT_NEAR(qRed(enlarged.pixel(32, 16)), 200, 4);
    EXPECT_NEAR(qGreen(enlarged.pixel(32, 16)), 40, 4);
}

TEST_F(Assets, EveryKindOfFileHasASlotOfItsOwn) {
    const int image = addImage("a/hit.png", {8, 8});
    base.images[image].hasMask = true;
    ASSERT_TRUE(writeFile(sourcePath("a/hit.msk"), "a/hit.msk"));
    show({image});
    addFile(base.sounds, "s/click.ogg");
    base.sounds[addFile(base.sounds, "s/theme.ogg")].dyn = true;
    for (const char* video : {"v/intro.ogv", "v/outro.mp4", "v/CREDITS.OGV"})
        addFile(base.videos, video);
    addFile(base.configs, "c/rules.json");
    addParticles();
    settings.platformTypeId = 3;
    settings.packDynamicResources = false;

    const Build build = exportBuild();
    QByteArrayList contents;
    // fid 2 is the page with the image, as checked below; the other files follow from 3 to 12,
    // grouped by kind.
    for (int fid = 3; fid <= build.index.files.lastKey(); ++fid)
        contents << build.bytes(fid);
    EXPECT_THAT(contents, ElementsAre("a/hit.msk", "s/click.ogg", "s/theme.ogg", "v/intro.ogv", "v/outro.mp4",
                                      "v/CREDITS.OGV", "fonts/main.ttf", "fx/fire.ptc", "fx/fire.png", "c/rules.json"));
    EXPECT_THAT(build.text(), HasSubstr(R"(max_int_fid="12")"));
    EXPECT_THAT(build.text(), HasSubstr(R"(hid="3")"));
    // The number in front is the id of the record, not its fid: theme.ogg has id 4 and fid 5. Of
    // the videos just intro.ogv went into res.dat.
    EXPECT_THAT(build.entries(), ElementsAre("4_" + level::getFileMd5(sourcePath("s/theme.ogg")) + ".ogg",
                                             "6_outro.tvmmp4", "7_CREDITS.OGV", "imgs.vova", "res.dat"));
    EXPECT_THAT(context->state.resourceFileIds[image], ElementsAre(2));
    for (const char* file : {"s/click.ogg", "v/intro.ogv"})
        EXPECT_THAT(problems().toStdString(), HasSubstr(std::string(file) + ": damaged"));
}

TEST_F(Assets, AnAnimationKeepsItsShownFramesOnOnePageWhenAsked) {
    const int big = addImage("a/big.png", {64, 40}), spark = addAnimation("a/spark", {60, 20}, 5);
    // Frame 9 does not exist and drops out with its duration. Frames 0 and 2 remain and become 0
    // and 1, so 2,0,2 turns into 1,0,1; the repeated frame keeps the 10 of its first showing.
    base.animations[spark].framesOrder = "2, 0,2,9";
    base.animations[spark].framesDuration = "10,20,30,40";
    base.animations[spark].alwaysOne = true;
    show({big, spark});
    // Beside the 64x40 picture there is room for one 60x20 frame, not for both shown ones, so they
    // move to another page together.
    settings.textureSize = {64, 64};
    const Build build = exportBuild();
    EXPECT_THAT(build.text(), HasSubstr(R"(frames_order="1,0,1" frames_duration="10,20,10")"));
    EXPECT_TRUE(build.picture(spark, 1) == source(spark, 2));
    EXPECT_EQ(build.fileOf(spark, 0), build.fileOf(spark, 1));
    EXPECT_NE(build.fileOf(spark), build.fileOf(big));

    // Without an order all five frames count: 5 x 1200 = 6000 pixels against the 4096 of a page.
    base.animations[spark].framesOrder.clear();
    EXPECT_FALSE(exportResources("tooMany"));
    EXPECT_THAT(problems().toStdString(), HasSubstr("do not fit on one texture"));
}

TEST_F(Assets, CropsAndScalesPicturesWithTheirShapes) {
    const int image = addImage("a/wide.png", {60, 30});
    level::ImageResourceInfo& record = base.images[image];
    const QImage whole = source(image);
    std::tie(record.tx, record.ty, record.cw, record.ch, record.px) = std::tuple(7, 2, 40, 20, 9);
    record.shapes = {{level::ShapeInfo::Kind::Rectangle, "9"}, {level::ShapeInfo::Kind::Vertices, "10,20,30,40"}};
    show({image, addImage("a/tall.png", {40, 64})});
    settings.textureSize = {128, 64};
    EXPECT_TRUE(exportBuild().picture(image) == whole.copy(7, 2, 40, 20));

    settings.scaleX = settings.scaleY = 0.5F;
    const level::ImageResourceInfo halved = exportBuild("half").record(image);
    // Fractions are cut off: px goes from 9 to 4, and so does the value of the first shape; the
    // vertices are halved one by one.
    EXPECT_THAT((QList{halved.cw, halved.ch, halved.px}), ElementsAre(20, 10, 4));
    ASSERT_EQ(halved.shapes.size(), 2);
    EXPECT_EQ(halved.shapes[0].value + ' ' + halved.shapes[1].value, "4 5,10,15,20");
}

TEST_F(Assets, PagesGrowWithWhatMustLieOnOneUnlessTheirSizeWasAskedFor) {
    const int wide = addImage("a/wide.png", {2100, 4}), small = addImage("a/small.png", {8, 8});
    // Five frames of 700x700 have less area than a 2048x2048 page, but only two fit side by side
    // and so four on the page.
    const int whole = addAnimation("a/whole", {700, 700}, 5);
    base.animations[whole].alwaysOne = true;
    show({wide});
    show({small});
    show({whole});
    expectEveryPicture(exportBuild());
    settings.textureSize = {2048, 2048};
    EXPECT_FALSE(exportResources("asked"));
    EXPECT_THAT(problems().toStdString(), HasSubstr("2100x4 and size of the texture = 2048x2048"));
}

TEST_F(Assets, APictureThatASmallerOneReplacedShowsNothingOfItsNeighbour) {
    const int shrunk = addImage("a/shrunk.png", {40, 30});
    show({shrunk, addImage("a/neighbour.png", {40, 30})});
    const QImage smaller = patternPicture({20, 10}, 1);
    ASSERT_TRUE(smaller.save(sourcePath("a/shrunk.png")));
    // The record still says 40x30 while the file is now 20x10. Taking the old size would cut into
    // the neighbour on the same page.
    EXPECT_TRUE(exportBuild().picture(shrunk) == smaller);
}

TEST_F(Assets, NamesThePicturesWhoseNewSizeAssetComposerHasYetToSee) {
    const int noted = addImage("a/noted.png", {40, 30}), old = addImage("a/old.png", {40, 30});
    const int grown = addImage("a/grown.png", {40, 30}), walk = addAnimation("a/walk", {40, 30}, 2);
    const auto read = [](level::ImageResourceInfo& record, const char* sizes) {
        record.readXml(*parseXml(QByteArray("<img src='") + record.src.toUtf8() + "' dir='" + record.dir.toUtf8() +
                                 "' bs='2' " + sizes + "/>"));
    };
    // With the border of 2 on both sides, 36x26 makes 40x30, the true size of the file, so it is
    // not named although sw and sh say 99.
    read(base.images[noted], "tx='2' ty='2' cw='36' ch='26' sw='99' sh='99'");
    // No full size is recorded here, so there is nothing that the file contradicts. The next
    // record says 20x20 in fw and fh and is named.
    read(base.images[old], "tx='9' ty='9' cw='9' ch='9'");
    read(base.images[grown], "tx='9' ty='9' cw='9' ch='9' fw='20' fh='20'");
    base.animations[walk].readXml(*parseXml("<animation nm='walk' dir='a/' sw='99' sh='99'>"
                                            "<img src='0.png' cw='40' ch='30'/><img src='1.png' cw='40' ch='30'/>"
                                            "</animation>"));
    ASSERT_TRUE(patternPicture({50, 30}, 1).save(sourcePath("a/walk/1.png")));
    // As after a checkout, no file's time tells anything.
    ASSERT_TRUE(writeFile(editor.storage.resources().resourceBaseFile(), "<root/>"));
    show({noted, old, grown, walk});
    EXPECT_TRUE(exportResources());
    EXPECT_THAT(problems().toStdString(), testing::AllOf(HasSubstr("a/grown.png"), HasSubstr("a/walk/1.png")));
    EXPECT_THAT(problems().toStdString(), testing::Not(testing::ContainsRegex("noted.png|old.png|0.png")));
}

TEST_F(Assets, AnIconWithAnEndlessBorderStillFitsOnAPage) {
    const int icon = addImage("a/icon.png", {8, 8});
    // Taken at its word this border would make the icon 8 + 2 x 4000 = 8008 pixels wide.
    base.images[icon].bs = 4000;
    show({icon});
    EXPECT_TRUE(exportBuild().picture(icon) == source(icon));
}

TEST_F(Assets, BadInputIsNamed) {
    struct Case {
        std::function<void(AssetStage&)> spoil;
        const char* words;
    };
    // The first id that a fresh stage hands out, as the messages with id=2 show. Each case builds
    // a stage of its own, so damage done by one does not reach the next.
    static constexpr int kImage = 2;
    const auto path = [](AssetStage& stage) { return stage.editor.storage.resources().filePath("a/b.png"); };
    const Case cases[] = {
        {[&](AssetStage& stage) { QFile::remove(path(stage)); }, "Image file (id=2) not found."},
        {[&](AssetStage& stage) { QFile::resize(path(stage), 60); }, "a/b.png"},
        {[&](AssetStage& stage) { QImage(16384, 4097, QImage::Format_Mono).save(path(stage)); },
         "a/b.png is too large: 16384 x 4097"},
        {[](AssetStage& stage) { stage.base.images[kImage].dir = "../../"; }, "../../b.png"},
        {[](AssetStage& stage) {
             stage.settings.textureSize = {16, 16};
         },
         "Selecting() failed for screen"},
        {[](AssetStage& stage) {
             stage.settings.textureSize = {16, 64};
         },
         "image id=2, dir=a/, src=b.png\nscreen:"},
        {[](AssetStage& stage) { stage.base.images.remove(0); }, "There is no system img"},
        {[](AssetStage& stage) { stage.base.sounds[9].src = "gone.ogg"; }, "Sound file (id=9) not found."},
        {[](AssetStage& stage) { stage.show({77}); }, "Image resource (id=77) not found!\nscreen:screen(id="},
        {[&](AssetStage& stage) {
             stage.base.images[kImage].hasMask = true;
             // Opening for writing creates an empty mask, and the file must be open for its time
             // to be set. A day back makes it older than the picture.
             QFile mask(getMaskFileName(path(stage)));
             mask.open(QIODevice::WriteOnly);
             mask.setFileTime(QDateTime::currentDateTime().addDays(-1), QFileDevice::FileModificationTime);
         },
         "Mask was created before source file!"}};
    for (const auto& [spoil, words] : cases) {
        AssetStage stage;
        stage.show({stage.addImage("a/b.png", {40, 40})});
        spoil(stage);
        EXPECT_FALSE(stage.exportResources()) << words;
        EXPECT_THAT(stage.problems().toStdString(), HasSubstr(words));
        EXPECT_THAT(stage.editor.folder.read("out/exportLog.txt").toStdString(), HasSubstr(words));
    }
}

TEST_F(Assets, NoPictureLeavesTheBuildByItsName) {
    base.containers = {{.name = "box", .useTexture = false}};
    const int climbing = addImage("gifts/own.png", {8, 8}), beside = addImage("box/1/2/3/4/5/beside.png", {8, 8});
    base.images[climbing].dir = "box/1/2/3/4/5/";
    // Six steps up from the six folders lead back to gifts/own.png, an existing source. Used as a
    // name for the output, the same path would lead out of the build folder.
    base.images[climbing].src = "../../../../../../gifts/own.png";
    show({climbing, beside});
    static_cast<void>(exportResources());
    EXPECT_FALSE(editor.folder.exists("gifts/own.png"));
}

TEST_F(Assets, AnOlderMaskThatStillFitsItsPictureIsExported) {
    // The second picture has margins that its record leaves out.
    const std::tuple<QString, QRect, QByteArray> cases[] = {{"a/b", {1, 1, 6, 6}, "\xff\xff\xff\xff\xf0"},
                                                            {"a/c", {2, 0, 4, 5}, "\xff\xff\xf0"}};
    QList<int> ids;
    // A mask has one bit for each visible pixel, with no padding between rows: 6x6 is 36 bits in 5
    // bytes, 4x5 is 20 bits in 3. Rows rounded up to whole bytes would take 6 and 5.
    for (const auto& [name, visible, bytes] : cases) {
        ids << addImage(name + ".png", {8, 8}, 1);
        level::ImageResourceInfo& record = base.images[ids.back()];
        record.hasMask = true;
        visible.getRect(&record.tx, &record.ty, &record.cw, &record.ch);
        QFile mask(editor.storage.resources().filePath(name + ".msk"));
        ASSERT_TRUE(mask.open(QIODevice::WriteOnly));
        mask.write(bytes);
        // Written out first, since a later write on closing would set the time to now again.
        mask.flush();
        mask.setFileTime(QDateTime::currentDateTime().addDays(-1), QFileDevice::FileModificationTime);
    }
    show(ids);
    EXPECT_TRUE(exportResources()) << problems();
}

TEST_F(Assets, SkippedWarningsAreLoggedAndACancelEndsTheExportQuietly) {
    show({77});
    host.skipping = true;
    EXPECT_TRUE(exportResources());
    EXPECT_TRUE(editor.folder.read("out/exportLog.txt").startsWith("error: WARNING Error message: Image resource"));
    host.skipping = false;
    // The counter runs on from the first export, so the limit is set relative to the steps already
    // taken.
    host.steps.cancelAfter = host.steps.steps + 2;
    EXPECT_FALSE(exportResources("cancelled"));
    EXPECT_EQ(problems(), "");
}

TEST_F(Assets, ListsIdsThatNameOneFile) {
    // Names that differ only in case count as one file. The two expected lists start at id 2 and
    // at id 3 and go on with the later ids.
    const QList<int> ids{addImage("a/x.png", {4, 4}), addImage("a/X.png", {4, 4}), addImage("a/x.png", {4, 4})};
    show(ids);
    EXPECT_FALSE(exportResources());
    EXPECT_THAT(host.duplicates, ElementsAre("2, 3, 4", "3, 4"));
}

TEST_F(Assets, LevelFilesTakeTheirResourcesOutAndTileSetsBringTheirsIn) {
    const int inLevel = addImage("a/level.png", {4, 4}), tile = addImage("a/tile.png", {4, 4});
    // levels.json leads to one.json, whose list takes image 2 out of the selection, and map.json
    // brings in image 3 for its tile set. The missing file, the unknown id 99 and the -1 do no
    // harm.
    editor.addObject(*show({inLevel}).getScenes().first(), "image", "levels")
        .setProperties({{"configFile", "missing.json;levels.json"}, {"file_name", "map.json"}});
    editor.folder.write("Game/levels.json", R"({"levels": [{"file": "one.json", "pack": 1}]})");
    editor.folder.write("Game/one.json", R"({"res": {"images": [2, 99]}})");
    editor.folder.write("Game/map.json", R"({"tilesets": [{"imageid": 3}, {"imageid": -1}]})");
    ASSERT_TRUE(exportResources() && removeLevelResources(*context)) << problems();
    EXPECT_THAT(context->state.selection.images.list(), ElementsAre(tile, kSystemImageId));
    EXPECT_THAT(editor.folder.read("out/packingLog.txt").toStdString(), HasSubstr("id=3 not processed!"));
}

TEST_F(Assets, AScreenPackGetsItsOwnContainerWhichIsZippedOrSlicedOnceListed) {
    const int main = addImage("a/main.png", {8, 8}), extra = addImage("a/extra.png", {8, 8});
    const int both = addImage("a/both.png", {8, 8}), film = addAnimation("a/film", {8, 8}, 2);
    base.animations[film].tm = 0;
    show({main, both});
    // both is also on a screen without a pack and therefore stays in pack 0; extra and film go to
    // pack 3.
    show({extra, both, film}).setPackId(3);
    const Build build = exportBuild();
    expectEveryPicture(build);
    EXPECT_THAT(
        (QList{build.record(main).pack, build.record(both).pack, build.record(extra).pack, build.record(film).pack}),
        ElementsAre(0, 0, 3, 3));
    // Taken from the first build and expected again in the second, where the url turns the
    // container into a zip named after it. This holds as long as equal input packs to equal bytes.
    const QString digest = level::getFileMd5(build.folder + "3/res.dat");

    base.packs[3].url = "extra";
    const Build zipped = exportBuild("zipped");
    EXPECT_EQ(zipped.index.records.packs[3], (level::PackInfo{"imgs3/res_" + digest + ".zip", digest}));
    EXPECT_THAT(JlCompress::getFileList(zipped.folder + "3/res_" + digest + ".zip"),
                ElementsAre("res_" + digest + ".dat"));
    EXPECT_EQ(QDir(zipped.folder + '3').entryList(QDir::Files).size(), 1);

    base.packs = {{0, {"main"}}};
    writeSource(base.fonts.first(), "fonts/main.ttf", QByteArray(2'500'000, 'f'));
    // A limit of 1 cuts the container with its 2,500,000 bytes of font into three slices.
    settings.datMaxSize = 1;
    ASSERT_TRUE(exportResources("sliced"));
    // The system is changed after the export and before the packing, so the two steps are called
    // one by one here and not through exportBuild().
    context->platform.os = "Web";
    ASSERT_TRUE(convertAndPack());
    const Build sliced(convertedFolder());
    EXPECT_THAT(sliced.entries(), ElementsAre("imgs.vova", "res_0.dat", "res_1.dat", "res_2.dat"));
    EXPECT_THAT(sliced.text(), HasSubstr(R"(url="main" partsNum="3" p="0")"));
}

TEST_F(Assets, AModelFollowsItsTextureOntoThePage) {
    base.containers = {{.name = "3d", .textureSize = 256}};
    const int model = addImage("3d/skin.png", {64, 128});
    base.models[model].texture = base.images.take(model);
    base.models[model].dir = "3d/";
    show({model, addImage("3d/large.png", {192, 128})});
    ASSERT_TRUE(makeFolder(editor.folder / "out/common"));
    auto database = openViewerDatabase(toPath(editor.folder / "out/common"));
    // The corner at 1, 1 is the far end of the texture. After the export it has to mean the same
    // point on the page, tx + 64 and ty + 128 divided by the page size, and the fid 99 has to give
    // way to that of the page.
    ASSERT_TRUE(database->execute("INSERT INTO Model VALUES(1, 2, '', 0, 0, 0); INSERT INTO Mesh VALUES(1, 1, '', 1);"
                                  "INSERT INTO Surface VALUES(1, 1, 99, '', 0); INSERT INTO UVs VALUES(1, 1, 1);"
                                  "INSERT INTO SurfaceUVs VALUES(1, 1, 1)"));
    ASSERT_TRUE(exportResources()) << problems();
    const Build build(editor.folder / "out");
    const level::ImageResourceInfo texture = build.index.records.models[model].texture;
    const QSize page = QImage::fromData(build.bytes(texture.fid)).size();
    auto row = database->prepare("SELECT FID, X, Y FROM Surface, UVs");
    ASSERT_TRUE(row->next());
    EXPECT_EQ(row->integer(0), texture.fid);
    EXPECT_EQ(QPointF(row->real(1) * page.width(), row->real(2) * page.height()),
              QPointF(texture.tx + 64, texture.ty + 128));
}

TEST_F(Assets, AnUpdateInPlaceKeepsWhatFitsAndReplacesTheRest) {
    const int kept = addImage("a/kept.png", {8, 30}, 1), edited = addImage("a/edited.png", {8, 8});
    const int neighbour = addAnimation("a/neighbour", {8, 8}, 2), run = addAnimation("a/run", {30, 8}, 2);
    base.images[kept].hasMask = true;
    ASSERT_TRUE(writeFile(sourcePath("a/kept.msk"), "mask"));
    show({kept, run});
    show({edited, neighbour});
    const int sound = addFile(base.sounds, "s/click.ogg");
    addFile(base.configs, "c/rules.json");
    addParticles();
    const Build first = update();
    const QStringList names = first.entries();
    const QString keptPage = first.folder + '/' + first.fileOf(kept);
    // A date that no run would set shows later whether the page was written again.
    const QDateTime longAgo(QDate(2001, 1, 1), QTime(1, 1));
    QFile page(keptPage);
    ASSERT_TRUE(page.open(QIODevice::ReadWrite) && page.setFileTime(longAgo, QFileDevice::FileModificationTime));
    page.close();
    EXPECT_EQ(update().entries(), names);

    // The changed record gets a new page and the removed sound loses its file: one file fewer,
    // while the page of kept still bears the old date.
    base.images[edited].cw = 5;
    base.images[edited].timestamp = "later";
    base.sounds.remove(sound);
    const Build third = update();
    expectEveryPicture(third);
    EXPECT_EQ(QFileInfo(keptPage).lastModified(), longAgo);
    EXPECT_EQ(third.entries().size(), names.size() - 1);
}

TEST_F(Assets, AnUpdateInPlaceSeesChangesThatNoRecordTellsOf) {
    const int painted = addImage("a/painted.png", {8, 8}), boxed = addImage("box/boxed.png", {8, 8});
    show({painted, boxed});
    const int sound = addFile(base.sounds, "s/click.ogg");
    static_cast<void>(update());

    ASSERT_TRUE(patternPicture({8, 8}, 1).save(sourcePath("a/painted.png")));
    ASSERT_TRUE(writeFile(sourcePath("s/click.ogg"), "louder"));
    base.containers = {{.name = "box", .useTexture = false, .timestamp = "later"}};
    const Build build = update();
    EXPECT_TRUE(build.picture(painted) == patternPicture({8, 8}, 1));
    EXPECT_EQ(build.bytes(build.index.records.sounds[sound].fid), "louder");
    EXPECT_TRUE(build.fileOf(boxed).endsWith("box_boxed.png"));
}

TEST_F(Assets, AnUpdateInPlaceLeavesAFileToEachOfItsRecords) {
    const int packed = addImage("a/twice.png", {8, 8}), single = addImage("a/twice.png", {8, 8});
    base.images[single].tm = 0;
    show({packed, single});
    const Build build = update();
    for (const int id : {packed, single})
        EXPECT_TRUE(build.picture(id) == source(single)) << id;
}

TEST_F(Assets, AnUpdateInPlaceThatHasNothingToDoChangesNothing) {
    const int plain = addImage("a/plain.png", {8, 8}), dynamic = addImage("a/dynamic.png", {8, 8});
    base.images[dynamic].dyn = true;
    // The empty screen borrows the scene, so it belongs to two screens and one image in it is
    // dynamic. The second run must still give the same index to the letter.
    show({}).addScene(*show({plain, dynamic}).getScenes().first());
    const std::string index = update().text();
    EXPECT_THAT(index, HasSubstr(R"(dyn="1")"));
    EXPECT_EQ(update().text(), index);
}

TEST_F(Assets, AnUpdateInPlaceGetsOverAFailedRunAndABrokenIndex) {
    const int single = addImage("a/single.png", {8, 8}), packed = addImage("a/packed.png", {8, 8});
    base.images[single].tm = 0;
    show({single, packed});
    addFile(base.sounds, "s/click.ogg");
    const QStringList names = update().entries();

    base.images[packed].timestamp = "later";
    ASSERT_TRUE(QFile::rename(sourcePath("a/packed.png"), sourcePath("hidden")));
    ASSERT_FALSE(exportResources("out", RunKind::AssetComposer));
    ASSERT_TRUE(QFile::rename(sourcePath("hidden"), sourcePath("a/packed.png")));
    EXPECT_EQ(update().entries(), names);

    editor.folder.write("out/common/imgs/imgs.vova",
                        "<resources><images>\n<img id='5'/>\n<img id='5'/></images></resources>");
    const Build mended = update();
    EXPECT_THAT(problems().toStdString(), HasSubstr("\nLine: 3, Column: "));
    EXPECT_EQ(mended.entries(), names);
    expectEveryPicture(mended);
}

TEST_F(Assets, ANewFileNeverTakesTheNameOfOneThatWasCarriedOver) {
    base.maxIntId = 10;
    addFile(base.sounds, "a/s.ogg");
    static_cast<void>(update());
    // Later sounds can now have lower ids than the first one, and their names imitate what a
    // number in front of s.ogg would give. Each file holds its own name, so one that was
    // overwritten by another shows in the bytes.
    base.maxIntId = 0;
    for (const QString& name : {QString("b/s.ogg"), QString("1_s.ogg"), QString("2_s.ogg")}) {
        addFile(base.sounds, name);
        const Build build = update();
        for (const int id : base.sounds.keys())
            EXPECT_EQ(build.bytes(build.index.records.sounds[id].fid), base.sounds[id].fileName().toUtf8()) << name;
    }
}

TEST_F(Assets, TheCursorOfAScreenIsExportedAndLoadedWithIt) {
    const int arrow = addImage("a/arrow.png", {8, 8});
    level::Screen& screen = show({});
    screen.changeProperty("curs", QString::number(arrow));
    EXPECT_TRUE(exportBuild().picture(arrow) == source(arrow));
    // The closing quote belongs to the text: the cursor is the only image listed.
    EXPECT_TRUE(level::splitFileText(screen).contains(QString("<images ids=\"%1\"").arg(arrow).toUtf8()));
}

TEST_F(Assets, AnIncrementalExportEncodesOnlyThePagesThatChanged) {
    const int image = addImage("a/same.png", {16, 16});
    base.images[image].tm = 1;
    show({image});
    settings.platformTypeId = 8;
    settings.textureQuality = settings.textureOptimization = 1;
    settings.convertToPvr = settings.incrementalExport = true;
    settings.packResources = false;
    settings.helperPath = editor.folder / "cache";
    settings.checkedLayoutNames = QStringList{"L1"};
    const Build first = exportBuild("first");
    const QString cache = editor.folder / "cache/" + getExportCacheFolder(*context);
    saveIncrementalExportCopy(*context, convertedFolder());

    // A new tm renames the page from tm1 to tm2 with the same pixels. The saved copy is found all
    // the same, so the log has one line, for the page of new.png.
    base.images[image].tm = 2;
    show({addImage("a/new.png", {16, 16})});
    const Build second = exportBuild("second");
    EXPECT_EQ(second.fileOf(image), "tm2_0000.bc3");
    EXPECT_EQ(second.bytes(second.record(image).fid), first.bytes(first.record(image).fid));
    EXPECT_EQ(editor.folder.read("second/pack_textures_Log.txt").count('\n'), 1);

    settings.incrementalExport = false;
    exportBuild("third");
    EXPECT_FALSE(QDir(cache + "compressed/common").exists());

    EXPECT_TRUE(getExportCacheFolder(*context).startsWith("Game.Game#"));
    context->projectFile = QDir::rootPath() + "Farm/Game.ridova";
    EXPECT_TRUE(getExportCacheFolder(*context).startsWith("Game.Farm/"));
    // An Editor run names its folder after the platform and the checked layouts in place of the
    // project's folder.
    context->kind = RunKind::Editor;
    EXPECT_EQ(getExportCacheFolder(*context), "Game/" + context->platform.nm + "/L1/");
}

TEST_F(Assets, AnIncrementalExportTakesNoPageThatWasConvertedAnotherWay) {
    if (*kProgramSuffix)
        GTEST_SKIP() << "The encoder is a script for another system.";
    const int image = addImage("a/same.png", {16, 16});
    base.images[image].tm = 1;
    show({image});
    const QString encoder = "tools/imgCompress/tools/jpegxr/jpegxr";
    // Copies its first argument to its third, so no real encoder is needed. What matters is
    // whether the script ran, not what it wrote.
    editor.folder.write(encoder, "#!/bin/sh\ncp \"$1\" \"$3\"\n");
    QFile::setPermissions(editor.folder / encoder, QFile::ReadOwner | QFile::ExeOwner);
    // Remembers the shipped folder before the next line replaces it and restores it however the
    // test ends, so that tests run later find the real tools.
    const auto restoreTools = qScopeGuard([shipped = toolsDir().chopped(1)] { setToolsDir(shipped); });
    setToolsDir(editor.folder / "tools");
    // Every quality gives ".jxr" here.
    settings.platformTypeId = platform::kFlash;
    settings.incrementalExport = true;
    settings.packResources = false;
    settings.helperPath = editor.folder / "cache";
    settings.checkedLayoutNames = QStringList{"L1"};
    // Saves the copy after each export for the next call to draw on. The log names the page only
    // if it was encoded.
    const auto encodesThePage = [&](const QString& name, int quality) {
        settings.textureQuality = quality;
        exportBuild(name);
        saveIncrementalExportCopy(*context, convertedFolder());
        return editor.folder.read(name + "/pack_textures_Log.txt").contains("tm1_0000");
    };
    EXPECT_TRUE(encodesThePage("first", kLowQuality));
    EXPECT_FALSE(encodesThePage("again", kLowQuality));
    // The page has the same file name at either quality, so the name cannot tell them apart; the
    // other quality must still encode again.
    EXPECT_TRUE(encodesThePage("better", kBestQuality));
}

TEST_F(Assets, NamesThePicturesThatTheViewerForWindowsDoesNotRead) {
    base.containers = {
        {.name = "ui", .textureSize = 128, .optimization = kOptimizeForSpeed},
        {.name = "late", .useTexture = false, .optimization = kOptimizeForSpeed, .dynamic = true},
        {.name = "small", .textureSize = 128},
    };
    show({addImage("ui/button.png", {8, 8}), addAnimation("late/rain", {8, 8}, 2), addImage("small/dot.png", {8, 8}),
          addImage("a/own.png", {8, 8})});
    settings.convertToPvr = true;
    settings.platformTypeId = platform::kLinux;
    exportBuild("linux");
    EXPECT_FALSE(problems().contains("ui/")) << problems();
    settings.platformTypeId = platform::kWindows;
    exportBuild("windows");
    // Of the four resources only those in containers with kOptimizeForSpeed are named, the
    // animation by its first frame alone.
    EXPECT_TRUE(problems().endsWith(":\nui/button.png\nlate/rain/0.png")) << problems();
}

TEST_F(Assets, CleaningTheCommonFolderKeepsTheGamesConfigurationAndFonts) {
    const QtTemporaryFolder folder;
    for (const char* name : {"common/App.icf", "common/res/main.ttf", "common/imgs/a.png", "common/.old"})
        folder.write(name, "x");
    EXPECT_TRUE(cleanCommonFolder(folder.path() + '/'));
    EXPECT_THAT(folder.files(), testing::UnorderedElementsAre("common/App.icf", "common/res/main.ttf"));
}

} // namespace
} // namespace tessarine::test
