#include "tests/support/qt/QtTesting.h"

#include "common/formats/models/ModelTables.h"
#include "common/formats/xml/XmlText.h"
#include "levelcomposer/exchange/EffectImport.h"
#include "levelcomposer/exchange/ObjWriter.h"
#include "levelcomposer/exchange/ResourceBaseUpdater.h"
#include "levelcomposer/exchange/TaskExchange.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/project/TestEditor.h"

#include <QImage>

namespace tessarine::level {

namespace {

struct ResourceFiles : testing::Test, test::TestEditor {
    ResourceFiles() : TestEditor(Types::Sample) {
        createProject();
        effect = addObject(addScene(addScreen("screen"), "scene"), "effect", "fire").specialData();
    }

    void useBase(const QByteArray& text) {
        ASSERT_TRUE(writeFile(resources.resourceBaseFile(), text));
        ASSERT_TRUE(resources.loadResourceBase(prompts, ProjectResources::Reload::Always));
    }
    [[nodiscard]] std::unique_ptr<XmlElement> storedBase() const { return *readXmlFile(resources.resourceBaseFile()); }
    void writePicture(const QString& name, QSize size, Qt::GlobalColor colour = Qt::red) const {
        QImage picture(size, QImage::Format_ARGB32);
        picture.fill(colour);
        ASSERT_TRUE(picture.save(package.write(name, {})));
    }
    int importImage(const QByteArray& element) {
        return importImageResource(resources, package.path(), *parseXml(element), prompts);
    }

    ProjectResources& resources = storage.resources();
    SpecialData* effect;
    test::QtTemporaryFolder package;
};

TEST_F(ResourceFiles, TheBaseIsUpdatedInPlaceAndItsFilesAreNumberedInOneRun) {
    useBase(R"(<resources max_int_id="9" own="kept" valid_export="1"><images>
        <img id="1" dir="z/" src="b.png" hasmask="1" timestamp="t" px="1"><shapes><shape r="1,2,3,4"/></shapes></img>
        <img id="2" dir="z/" src="b.png" dyn="1"/></images>
        <animations><animation id="3" dir="a/" nm="walk"><img src="1.png"/></animation></animations>
        <sounds><snd id="4" src="s.ogg"/><snd id="5" src="s.ogg"/></sounds><fonts><fnt id="6" src="f.ttf" fntid="2"/></fonts>
        <magicparticles><mparticle id="7"><mpcfg src="p.ptc"/></mparticle></magicparticles>
        <configs><cfg id="8" src="c.json"/></configs></resources>)");
    resources.base.images[1].px = 40;
    const KnownFile before = KnownFile::of(resources.resourceBaseFile());
    ASSERT_TRUE(saveVova(storage, before));
    const QByteArray once = toXml(*storedBase());
    EXPECT_FALSE(saveVova(storage, before)) << "somebody else may have written it";
    ASSERT_TRUE(saveVova(storage, KnownFile::of(before.path)));

    const auto root = storedBase();
    EXPECT_EQ(toXml(*root), once);
    EXPECT_EQ(root->attribute("own"), "kept");
    EXPECT_EQ(root->attribute("valid_export"), "0");
    EXPECT_FALSE(resources.base.validExport);
    EXPECT_EQ(root->attribute("max_int_fid"), "7");
    const XmlElement& image = *root->child("images")->child("img");
    EXPECT_EQ((QStringList{image.attribute("px"), image.attribute("timestamp"), image.attribute("fid"),
                           image.attribute("hid")}),
              (QStringList{"40", "t", "2", "3"}));
    EXPECT_EQ(image.child("shapes")->children().size(), 1U);
    const auto atlases = root->child("files")->child("atlases")->children("atl");
    ASSERT_EQ(atlases.size(), 2U);
    EXPECT_EQ(atlases[0]->attribute("dir"), "a/walk/");
    EXPECT_FALSE(atlases[1]->hasAttribute("dyn"));
    for (const XmlElement* sound : root->child("sounds")->children("snd"))
        EXPECT_EQ(sound->attribute("fid"), "4");
    EXPECT_EQ(root->child("configs")->child("cfg")->attribute("fid"), "7");
}

TEST_F(ResourceFiles, AnImageIsReusedOrCopiedUnderAFreeName) {
    const int known = addImage("pic_7", {10, 10});
    ASSERT_TRUE(copyFile(resources.shownImagePath(known), package / "pic_7.png"));
    EXPECT_EQ(importImage(R"(<img id="500" src="pic_7.png"/>)"), known);
    EXPECT_EQ(importImage(QString(R"(<img id="%1" src="pic_7.png"/>)").arg(known).toUtf8()), known);

    writePicture("pic_7.png", {30, 10});
    package.write("pic_7.msk", "mask");
    const int added = importImage(R"(<img id="500" src="pic_7.png" cw="30" hasmask="1"/>)");
    EXPECT_EQ(added, known + 1);
    EXPECT_EQ(resources.base.images[added].src, "pic_8.png");
    EXPECT_TRUE(QFileInfo::exists(resources.filePath("pic_8.msk")));
    EXPECT_EQ(prompts.texts().filter("not copied"), QStringList());

    const auto before = folder.files();
    for (const char* hostile : {R"(<img dir="../" src="x.png"/>)", R"(<img src="../../x.png"/>)"})
        EXPECT_EQ(importImage(hostile), -1) << hostile;
    EXPECT_EQ(prompts.texts().filter("Image file not copied.").size(), 2);
    EXPECT_EQ(folder.files(), before);
}

TEST_F(ResourceFiles, AnotherPictureOfTheSameLengthIsNotTakenForTheKnownOne) {
    writePicture("spark.png", {4, 4});
    const qint64 length = QFileInfo(package / "spark.png").size();
    const int red = importImage(R"(<img src="spark.png"/>)");
    writePicture("spark.png", {4, 4}, Qt::blue);
    ASSERT_EQ(QFileInfo(package / "spark.png").size(), length);
    EXPECT_NE(importImage(R"(<img src="spark.png"/>)"), red);
}

TEST_F(ResourceFiles, AnEffectBringsItsPicturesOrFails) {
    writePicture("imgs/spark.png", {4, 4});
    const QString base =
        package.write("imgs/imgs.vova", R"(<resources><images><img id="300" src="spark.png"/></images></resources>)");
    const QString item = package.write(
        "item.expobj", R"(<e><objects><emitter count="300"><particle res="300"/></emitter></objects></e>)");
    {
        // The picture fits, the base does not.
        const test::FullDisk full(static_cast<std::uint64_t>(QFileInfo(package / "imgs/spark.png").size()));
        EXPECT_FALSE(importEffect(storage, *effect, item, base));
    }
    EXPECT_TRUE(prompts.said(resources.resourceBaseFile()));

    const auto blocks = importEffect(storage, *effect, item, base);
    ASSERT_TRUE(blocks && blocks->size() == 1);
    EXPECT_EQ(blocks->front().pairs.value("count"), "300");
    EXPECT_EQ(blocks->front().children.at(0).pairs.value("res"), storedBase()->attribute("max_int_id"));

    writePicture("imgs/late.png", {5, 5});
    package.write("imgs/imgs.vova", R"(<resources><images><img id="301" src="late.png"/></images></resources>)");
    package.write("item.expobj", R"(<e><objects><emitter novel="1"/></objects></e>)");
    EXPECT_FALSE(importEffect(storage, *effect, item, base));
    EXPECT_TRUE(prompts.said("absent properties:\nnovel"));
    EXPECT_FALSE(QFileInfo::exists(resources.filePath("late.png")));
}

TEST_F(ResourceFiles, SpecialBlocksComeBackFromATaskFileAsTheyWere) {
    SpecialBlock block = effect->createBlock({}, "emitter");
    ASSERT_TRUE(block.pairs.setValue("note", "a < b & \"c\""));
    ASSERT_TRUE(exportTask(storage, *effect, {block, block}, package.path()));
    const auto imported = importTasks(storage, *effect, "emitter", package / "item.expobj");
    ASSERT_TRUE(imported);
    EXPECT_EQ(imported->tasks, (std::vector{block, block}));

    EXPECT_FALSE(exportTask(storage, *effect, {block}, package / "item.expobj"));
    EXPECT_TRUE(prompts.said("item.expobj/item.expobj"));
}

TEST_F(ResourceFiles, AModelIsWrittenAroundItsPivotWithReversedFaces) {
    auto database = openViewerDatabase(toPath(package.path()));
    ASSERT_TRUE(database->execute(R"(
        INSERT INTO Model VALUES(1, 42, 'm', 10, 20, 30); INSERT INTO Mesh VALUES(1, 1, 'm', 1);
        INSERT INTO Surface VALUES(1, 1, 0, '', 0); INSERT INTO Verts VALUES(1, 1, 2, 3); INSERT INTO UVs VALUES(1, 0.5, 0.25);
        INSERT INTO Tris VALUES(1, 1, 0, 1,0,1,0, 1,0,1,0, 1,0,1,0);
        INSERT INTO Quads VALUES(1, 1, 0, 1,0,1,0, 1,0,1,0, 1,0,1,0, 1,0,1,0);)"));
    ASSERT_TRUE(exportModelObj(*database, 42, package / "out", package.write("skin.png", "skin"), "box"));

    EXPECT_EQ(package.read("out/box.obj"),
              QByteArray("#tessarinecreator_pivot 10 20 30\n\nmtllib box.mtl\n\n" +
                         QByteArray("v 11 27 22\n").repeated(7) + '\n' + QByteArray("vt 0.5 0.75\n").repeated(7) +
                         "\ng exportObj\n\nusemtl exportObj\n\nf 1/1 4/4 3/3 2/2\n\nf 5/5 7/7 6/6\n\n"));
    EXPECT_EQ(package.read("out/box.mtl"), "newmtl exportObj\n\tmap_Kd skin.png\n");
    EXPECT_EQ(package.read("out/skin.png"), "skin");
}

} // namespace

} // namespace tessarine::level
