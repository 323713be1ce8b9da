/*
 * Drives the commands that bring files into a project: adder for single kinds of files, folders
 * and tile maps, and importResources() for an XML list of resources. A test puts sources into art,
 * queues the user's answers in prompts.answers, runs a command and compares the stored files, the
 * elements and the texts shown. Answers are used up in the order of the questions, so that order
 * is part of what is checked, and a question with no answer queued ends in refusal. Shown prompts
 * pile up until a test clears them, so later counts include earlier ones.
 */
#include "assetcomposer/base/commands/ResourceImport.h"
#include "assetcomposer/base/commands/TreeCommands.h"
#include "common/files/qt/NumberedName.h"
#include "tests/support/assets/AssetProject.h"
#include "tests/support/files/FolderLink.h"
#include "tests/support/files/FullDisk.h"

#include <QBuffer>

namespace tessarine::assets {
namespace {

using test::attributesOf;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

struct Adding : testing::Test, test::AssetProject {};

TEST_F(Adding, StoresLowerCaseNamesAndRefusesTheProjectsOwnFiles) {
    adder.addImages(base(), {picture("Set/Hero.PNG")});
    EXPECT_EQ(lastDir, QFileInfo(folder / "art/Set").canonicalFilePath());
    // The project's own file and é.png are refused, and b.png still gets in: one bad file does not
    // end the call.
    adder.addImages(*base().addFolder("more"), {folder / "project/main/hero.png", picture("é.png"), picture("b.png")});
    EXPECT_TRUE(prompts.said("из папок проекта"));
    EXPECT_TRUE(prompts.said("has not been added!"));
    EXPECT_THAT(baseFiles(), ElementsAre("hero.png", "more/b.png"));
}

TEST_F(Adding, AsksOnceAboutAFolderWhoseNameIsNotLatin) {
    prompts.answers = {Answer::Ok, Answer::Ok};
    // The question is about the folder арт, so its second file and the one in its subfolder come
    // along without another. A file whose own name is not Latin asks again in the next call.
    adder.addImages(base(), {picture("арт/a.png"), picture("арт/b.png"), picture("арт/in/c.png")});
    EXPECT_THAT(prompts.texts(), SizeIs(1));
    adder.addImages(base(), {picture("арт/д.png")});
    EXPECT_THAT(prompts.texts(), SizeIs(2));
    EXPECT_EQ(base().childCount(), 4);
}

TEST_F(Adding, AsksBeforeItReplaces) {
    adder.addImages(base(), {picture("a.jpg"), picture("b.png"), picture("c.png")});
    adder.addSounds(base(), {artFile("s.ogg", "old")});
    // Yes is for a, Ignore for b and Cancel for c, after which d.png is not tried. Cancel ends
    // that one call, so the last Yes is left for the sound.
    prompts.answers = {Answer::Yes, Answer::Ignore, Answer::Cancel, Answer::Yes};
    const QSize larger(9, 9);
    adder.addImages(base(),
                    {picture("a.png", larger), picture("b.png", larger), picture("c.png", larger), picture("d.png")});
    adder.addSounds(base(), {artFile("s.ogg", "new")});

    QStringList images;
    for (const TImageResource* image : base().all<TImageResource>())
        images << attributesOf(image->node(), "id src cw");
    // a.png took the place of a.jpg under the same id, because images clash by their name without
    // the extension.
    EXPECT_THAT(images, ElementsAre("id=1 src=a.png cw=9", "id=2 src=b.png cw=4", "id=3 src=c.png cw=4"));
    EXPECT_EQ(folder.read("project/main/s.ogg"), "new");
    EXPECT_EQ(base().childCount(), 4);
}

TEST_F(Adding, ANewVersionKeepsTheMarginsOfAPictureThatHasThemUnlessTheUserChoosesOtherwise) {
    const struct {
        std::optional<bool> crop;
        const char* place;
    } versions[] = {
        {false, "cw=20 px=10"}, {{}, "cw=20 px=10"}, {true, "cw=8 px=6"}, {{}, "cw=8 px=6"}, {false, "cw=20 px=10"},
    };
    // An empty crop repeats what the stored picture has. The pivot stays at 10 on the canvas, so
    // cutting 4 pixels from the left makes it 10 - 4 = 6, and bringing the margins back makes it
    // 10 again.
    for (const auto& version : versions) {
        // The first round replaces nothing and asks nothing, so its answer is left over; assigning
        // the list anew drops it.
        prompts.answers = {Answer::Yes};
        adder.addImages(base(), {picture("walls.png", {20, 20}, {4, 4, 8, 8})},
                        [&] { return ImageParameters{.crop = version.crop}; });
        EXPECT_EQ(attributesOf(find<TImageResource>("walls")->node(), "cw px"), version.place) << &version - versions;
    }
}

TEST_F(Adding, OneAnswerReplacesAllTheOthersToo) {
    const auto deliver = [this](const QString& from, QSize size) {
        QStringList files;
        for (const char* name : {"a.png", "b.png", "c.png"})
            files << picture(from + name, size);
        adder.addImages(base(), files);
    };
    deliver("old/", {4, 4});
    // Ignore settles a.png alone. YesToAll at b.png covers c.png as well, which makes two
    // questions for three clashes.
    prompts.answers = {Answer::Ignore, Answer::YesToAll};
    deliver("new/", {9, 9});
    QStringList widths;
    for (const TImageResource* image : base().all<TImageResource>())
        widths << image->node().attribute("cw");
    EXPECT_THAT(widths, ElementsAre("4", "9", "9"));
    EXPECT_EQ(prompts.shown.size(), 2U);

    adder.addImages(base(), {picture("a.png")});
    EXPECT_FALSE(prompts.shown.back().answers.testFlag(Answer::YesToAll)) << "there are no others";
}

TEST_F(Adding, NamesSoundsVideosAndFontsThatAGameCannotUse) {
    // The codec named in the Ogg header decides, not the extension. The octal escape ends after
    // three digits, whereas a hexadecimal one would take the F of FLAC as part of the number.
    adder.addSounds(base(), {artFile("a.ogg", "OggS \1vorbis"), artFile("b.ogg", "OggS \177FLAC"), artFile("c.mp3")});
    adder.addVideos(base(), {artFile("d.ogv", "OggS \200theora"), artFile("e.ogv"), artFile("f.wmv")});
    adder.addFonts(base(), {artFile("g.ttf", "OTTO"), artFile("h.ttf")});
    EXPECT_THAT(prompts.texts(), ElementsAre("A game cannot use what these files hold:\nb.ogg\nc.mp3",
                                             "A game cannot use what these files hold:\ne.ogv",
                                             "A game cannot use what these files hold:\nh.ttf"));
    // The messages are warnings: 3 sounds, 3 videos and 2 fonts are added all the same.
    EXPECT_EQ(base().childCount(), 8);
}

TEST_F(Adding, NeverOverwritesAFileOfAnotherKindOfResource) {
    adder.addMagicParticles(base(), artFile("fire.ptc"), picture("spark.png"));
    const QByteArray texture = folder.read("project/main/spark.png");
    // These three calls would write to a file that the effect uses, and each is turned down with a
    // message.
    EXPECT_EQ(adder.addImages(base(), {picture("spark.png", {9, 9})}), nullptr);
    EXPECT_EQ(adder.addConfig(base(), artFile("fire.ptc", "other")), nullptr);
    EXPECT_EQ(adder.addMagicParticles(base(), artFile("fire.ptc"), {}), nullptr);
    EXPECT_EQ(prompts.shown.size(), 3);
    // This is a different file, and the spark.png beside it belongs to an effect and not to an
    // image, so there is nothing to replace.
    EXPECT_TRUE(adder.addImages(base(), {picture("spark.jpg")}));
    EXPECT_EQ(folder.read("project/main/spark.png"), texture);
}

TEST_F(Adding, ReplacesWhatNoResourceOfTheFolderUsesOnlyWhenTheUserSaysSo) {
    TResourcesDir* ui = base().addFolder("ui");
    ui->addImage(picture("a.png"));
    ui->addSound(artFile("s.ogg", "theirs"));
    folder.write("project/main/ui/b.jpg", "by hand");
    TRootBase* second = project->addBase("second");
    // Both ui folders are now one directory on disk. The second base has no resource in it, so a
    // clash there shows on disk alone and not in that base's own tree.
    const test::FolderLink link(toPath(folder / "project/main/ui"), toPath(folder / "project/second/ui"));
    TResourcesDir* shared = second->addFolder("ui");
    const QByteArray theirs = folder.read("project/main/ui/a.png");
    for (const bool agrees : {false, true}) {
        // One answer each for the picture, the sound and b.png. The queue must be empty at the end
        // of the round, which proves that all three questions were asked.
        prompts.answers.assign(3, agrees ? Answer::Yes : Answer::Ignore);
        EXPECT_EQ(adder.addImages(*shared, {picture("a.png", {9, 9})}) != nullptr, agrees);
        adder.addSounds(*shared, {artFile("s.ogg", "ours")});
        // b.jpg belongs to no resource but has the name that b.png would get, so it needs a
        // question too, and agreeing removes it.
        EXPECT_EQ(adder.addImages(*ui, {picture("b.png")}) != nullptr, agrees);
        EXPECT_EQ(folder.read("project/main/ui/a.png") == theirs, !agrees);
        EXPECT_EQ(folder.read("project/main/ui/s.ogg"), agrees ? "ours" : "theirs");
        EXPECT_EQ(folder.exists("project/main/ui/b.jpg"), !agrees);
        EXPECT_TRUE(prompts.answers.empty());
    }
}

TEST_F(Adding, NoFolderGetsANameThatWindowsTakesForAnothers) {
    ASSERT_TRUE(base().addFolder("Doors"));
    // Windows ignores case in file names, so both folders would be one directory there.
    EXPECT_FALSE(base().addFolder("doors"));
    EXPECT_THAT(prompts.texts(), ElementsAre("Folder with such name already exists."));
}

TEST_F(Adding, NoFolderIsGivenANameThatAnotherSystemCannotHave) {
    TResourcesDir* ui = base().addFolder("ui");
    TAnimationResource* walk = base().addAnimation("walk", {picture("1.png")});
    for (TTreeItem* item : {static_cast<TTreeItem*>(ui), static_cast<TTreeItem*>(walk)}) {
        // On Windows con is a device, a question mark is not allowed in a file name and a dot at
        // the end is dropped. Folders and animations are both directories on disk, so both must
        // refuse these names.
        for (const char* name : {"con", "walk?", "walk."})
            EXPECT_FALSE(renameItem(*item, name)) << name;
    }
    EXPECT_TRUE(prompts.said("A name cannot end in"));
    EXPECT_THAT(baseFiles(), ElementsAre("walk/1.png"));
    EXPECT_TRUE(renameItem(*base().addImage(picture("a.png")), "who?")) << "no file is called that";
}

TEST_F(Adding, AFolderBringsItsTreeAndCanBeCancelled) {
    picture("a.png");
    picture("sub/b.jpg");
    picture("sub.old/c.png");
    artFile("notes.txt");
    const QString unusable = picture("d.bmp");
    {
        // The link leads from inside art back to art, so a walk that followed it would go round in
        // circles.
        const test::FolderLink loop(toPath(folder / "art"), toPath(folder / "art/sub/loop"));
        adder.addImagesFromFolder(base(), folder / "art/");
    }
    // The paths are sorted as whole strings, and a dot comes before a slash, which puts sub.old
    // ahead of sub.
    EXPECT_THAT(baseFiles(), ElementsAre("art/a.png", "art/sub.old/c.png", "art/sub/b.jpg"));
    // notes.txt is passed over in silence, while d.bmp is a picture and gets named.
    EXPECT_THAT(prompts.texts(), ElementsAre("A game cannot use what these files hold:\n" + unusable));

    // Steps count on from the first import, so one more lets a single picture through: 3 + 1 = 4
    // images.
    progress.cancelAfter = progress.steps + 1;
    adder.addImagesFromFolder(*base().addFolder("again"), folder / "art");
    EXPECT_EQ(base().all<TImageResource>().size(), 4);
}

TEST_F(Adding, AFolderDoesNotComeTwiceUnnoticed) {
    picture("hero v1.2/a.png");
    // The top folder's name ends at the dot and becomes hero v1. The second run must look for that
    // shortened name, or it would miss the folder that is there.
    for (int run = 0; run < 2; ++run)
        adder.addImagesFromFolder(base(), folder / "art/hero v1.2");
    EXPECT_THAT(baseFiles(), ElementsAre("hero v1/a.png"));
    EXPECT_THAT(prompts.texts(), ElementsAre("Folder with such name already exists."));
}

TEST_F(Adding, CancelEndsTheImportOfAFolder) {
    for (const char* name : {"set/a.png", "set/b/1.png", "set/b/2.png", "set/c.png", "арт/1.png", "арт/2.png"})
        picture(name);
    for (const char* stray : {"b/1.png", "b/2.png", "c.png"})
        folder.write(QString("project/main/set/") + stray, "stray");
    // The first question gets no answer and counts as Cancel. It must end the walk in the parent
    // folder too; if only set/b stopped, set/c.png would ask again.
    adder.addImagesFromFolder(base(), folder / "art/set");
    EXPECT_THAT(prompts.texts(), SizeIs(1));
    adder.addImagesFromFolder(base(), folder / "art/арт");
    EXPECT_THAT(prompts.texts(), SizeIs(3)) << "one question, and that the file was not added";
    // Whether set/a.png comes before the first clash depends on the order of the walk, so one
    // image is allowed but not required.
    EXPECT_LE(base().all<TImageResource>().size(), 1);
    EXPECT_EQ(folder.read("project/main/set/c.png"), "stray");
}

TEST_F(Adding, OneCancelRefusesAllFurtherNamesOfAFolderThatAreNotLatin) {
    for (const char* name :
         {"иван/1/a.png", "иван/1/é.png", "иван/2/b.png", "set/1/арт/1.png", "set/1/арт/2.png", "set/2/c.png"})
        picture(name);
    // Ok accepts the folder иван and Cancel answers for é.png. Unlike Cancel at a clash, this one
    // refuses names of that kind and lets иван/2/b.png come in.
    prompts.answers = {Answer::Ok, Answer::Cancel};
    adder.addImagesFromFolder(base(), folder / "art/иван");
    EXPECT_THAT(baseFiles(), ElementsAre("иван/1/a.png", "иван/2/b.png"));
    prompts.shown.clear();
    adder.addImagesFromFolder(base(), folder / "art/set");
    EXPECT_THAT(baseFiles(), ElementsAre("set/2/c.png", "иван/1/a.png", "иван/2/b.png"));
    EXPECT_THAT(prompts.texts(), SizeIs(2)) << "one question, and what was not added";
}

TEST_F(Adding, AnAnimationFindsAFreeName) {
    const QStringList frames{picture("walk/1.png")};
    adder.addAnimation(base(), frames);
    // The first animation is named after its frames' folder, walk. With walk2 taken as well, the
    // search for a free name has to go on to walk3.
    base().addAnimation("walk2", {frames.front()});
    EXPECT_EQ(adder.addAnimation(base(), frames), nullptr);
    prompts.answers = {Answer::Yes};
    EXPECT_EQ(adder.addAnimation(base(), frames)->name(), "walk3");
}

TEST_F(Adding, ATilesConfigurationKeepsItsImagesOverEveryImport) {
    picture("tiles/A.png", {8, 8}, {2, 2, 2, 2});
    // The configuration takes id 1 and the picture id 2. A tileset whose picture does not exist
    // gets -1, so the ids stay in the order of the tilesets.
    const QString map = artFile("map.json", R"({"w": 3, "tilesets": [{"image": "tiles/A.png"}, {"image": "no.png"}]})");
    for (int run = 0; run < 3; ++run)
        EXPECT_EQ(adder.importTilesConfig(base(), map)->resIds(), "2,-1");
    // The picture keeps its full 8 pixels although only 2 by 2 are visible, since cutting the
    // margins would shift the tiles.
    EXPECT_EQ(attributesOf(find<TImageResource>("a")->node(), "cw texture sourceLink"),
              "cw=8 texture=1 sourceLink=tiles/A.png");

    // The game keeps the id of the first import.
    adder.importTilesConfig(base(), artFile("map.json", R"({"w": 3, "tilesets": [{"image": "tiles/A.png"}]})"));
    EXPECT_EQ(find<TConfigResource>("map")->resIds(), "2");
    // map is still the same path, but its file has one tileset by now. The other base gets an
    // image of its own.
    EXPECT_EQ(adder.importTilesConfig(*project->addBase("other"), map)->resIds(), "2");
    EXPECT_EQ(project->bases().back()->all<TImageResource>().size(), 1);

    // A text that is not valid JSON must be refused before the stored map is touched. That map
    // still has its own keys beside the added imageid.
    EXPECT_EQ(adder.importTilesConfig(base(), artFile("map.json", "{")), nullptr);
    EXPECT_THAT(folder.read("project/main/map.json").toStdString(),
                testing::AllOf(testing::HasSubstr("\"imageid\": 2"), testing::HasSubstr("\"w\": 3")));
}

TEST_F(Adding, TwoMapsMayNameDifferentPicturesAlike) {
    const QByteArray map = R"({"tilesets": [{"image": "tiles.png"}]})";
    const QString forest = artFile("forest/map.json", map);
    const QString desert = artFile("desert/map.json", map);
    picture("forest/tiles.png");
    picture("desert/tiles.png", {8, 8});
    const QString first = adder.importTilesConfig(*base().addFolder("forest"), forest)->resIds();
    // Both maps call their picture tiles.png, so the path cannot tell them apart and the content
    // has to.
    const QString second = adder.importTilesConfig(*base().addFolder("desert"), desert)->resIds();
    EXPECT_NE(first, second);
    EXPECT_EQ(adder.importTilesConfig(*base().childFolderByName("forest"), forest)->resIds(), first);
    EXPECT_EQ(prompts.shown.size(), 1);

    // The desert picture now equals the forest one, so an import into a third folder reuses that
    // id instead of adding a copy.
    picture("desert/tiles.png");
    EXPECT_EQ(adder.importTilesConfig(*base().addFolder("more"), desert)->resIds(), first);
}

TEST_F(Adding, APictureFromElsewhereComesAlongOnlyWhenTheUserAgrees) {
    // From art/maps this leads to a folder beside art, outside the sources. The material below
    // names the same picture by its full path, which covers the other way to point there.
    const QString map = artFile("maps/map.json", R"({"tilesets": [{"image": "../../private/me.png"}]})");
    artFile("maps/box.mtl", "newmtl skin\nmap_Kd " + picture("../private/me.png").toUtf8());
    const QString model = artFile("maps/box.obj", "mtllib box.mtl\nv 10 20 30\nv 60 70 80\nv 0 0 100\nvt 0 0\n"
                                                  "f 1/1 2/1 3/1\n");
    // Without consent the map still comes in, with -1 for its picture, whereas the model is left
    // out.
    EXPECT_EQ(adder.importTilesConfig(base(), map)->resIds(), "-1");
    adder.add3DModels(base(), {model});
    EXPECT_THAT(baseFiles(), ElementsAre("map.json"));
    EXPECT_EQ(prompts.texts().filter("private/me.png").size(), 2);

    prompts.answers = {Answer::Yes, Answer::Yes};
    const QString image = adder.importTilesConfig(base(), map)->resIds();
    EXPECT_NE(image, "-1");
    adder.add3DModels(*base().addFolder("models"), {model});
    EXPECT_THAT(baseFiles(), ElementsAre("map.json", "me.png", "models/me.png"));
    // What is there already is no news.
    EXPECT_EQ(adder.importTilesConfig(base(), map)->resIds(), image);
    EXPECT_EQ(prompts.shown.size(), 4);
}

TEST(NumberedName, CountsOnFromTheLastUnderscore) {
    // Digits after the last underscore are read as a number, so a_9 gives a_10 and a_007 gives
    // a_8. Otherwise _1 is added, or just 1 if the name already ends in an underscore.
    for (const auto& [name, next] :
         {std::pair{"a", "a_1"}, {"a_", "a_1"}, {"a_9", "a_10"}, {"a_b", "a_b_1"}, {"a_007", "a_8"}, {"7", "7_1"}})
        EXPECT_EQ(nextNumberedName(name), next);
}

TEST_F(Adding, AnImportReusesWhatIsEqualAndRenamesWhatClashes) {
    // The project starts with images 1 and 2, animation 3 and a font with object id 4 and font id
    // 0, so new objects count from 5.
    TResourcesDir* ui = base().addFolder("ui");
    ui->addImage(picture("ui/same.png"));
    ui->addImage(picture("other.png", {9, 9}));
    base().addAnimation("walk", {picture("old.png")});
    base().addFont(artFile("old.ttf"));
    picture("ui/other.png");
    artFile("ui/other.msk");
    picture("walk/1.png");
    artFile("s.ogg");
    artFile("f.ttf");
    objModel("m.obj", "#tessarinecreator_pivot 10.7 20 30\nv 0 0 50\n");
    const QString list = artFile("import.xml", R"(<any>
        <images><img id="70" dir="ui/" src="same.png"/><img id="1" dir="ui/" src="same.png"/>
            <img id="71" dir="ui/" src="other.png" hasmask="1" px="3"><shapes><shape r="1"/></shapes></img></images>
        <animations><animation id="72" nm="walk"><img src="1.png"/></animation></animations>
        <sounds><snd id="73" nm="bell" src="s.ogg" dyn="1"/></sounds>
        <models><mdl id="74" texture_name="skin.png" obj_name="m.obj"><img/></mdl></models>
        <fonts><fnt fntid="0" src="f.ttf"/></fonts></any>)");

    const ImportResult result = importResources(*project, list);
    // Only ids that change are listed: the second img stays 1 and is left out. The pair 0 to 1 is
    // a font id, which shares the map with the object ids.
    EXPECT_EQ(result.newIds, (QMap<int, int>{{70, 1}, {71, 5}, {72, 6}, {73, 7}, {74, 8}, {0, 1}}));
    EXPECT_THAT(baseFiles(), ElementsAre("f.ttf", "old.ttf", "s.ogg", "skin.png", "ui/other.png", "ui/other_1.msk",
                                         "ui/other_1.png", "ui/same.png", "walk/old.png", "walk_1/1.png"));
    // This reads the stored file, so the import must have saved the base itself. Id 9 went to the
    // font as an object.
    EXPECT_EQ(storedBase()->attribute("max_int_id"), "9");
    EXPECT_EQ(find<TSoundResource>("bell")->fileName(), "s.ogg");
    EXPECT_TRUE(find<TAnimationResource>("walk_1")->fileExists());
    EXPECT_TRUE(find<TImageResource>("other_1")->node().child("shapes"));
    EXPECT_EQ(find<TImageResource>("other_1")->frame().px, 3);
    // The pivot is read in whole numbers, so 10.7 becomes 10.
    EXPECT_EQ(find<T3DModelResource>("m")->readPivots(), (ModelPivot{10, 20, 30}));
    EXPECT_TRUE(result.complete);
    EXPECT_THAT(prompts.texts(), IsEmpty());

    QMap<int, int> again = importResources(*project, list).newIds;
    again[74] = 8;
    EXPECT_EQ(again, result.newIds) << "what has been renamed is found again; only models are not compared";
}

TEST_F(Adding, AnImportTellsFilesOfOneNameAndLengthApart) {
    base().addImage(picture("a.png"));
    adder.addSounds(base(), {artFile("s.ogg", "ours")});
    QImage blue({4, 4}, QImage::Format_ARGB32);
    blue.fill(Qt::blue);
    ASSERT_TRUE(blue.save(folder / "art/a.png"));
    artFile("s.ogg", "hers");
    const QString list = artFile("import.xml", R"(<any><images><img id="70" src="a.png"/></images>
        <sounds><snd id="71" src="s.ogg"/></sounds></any>)");
    // Both pictures are 4 by 4 and both sounds have four bytes, so neither name nor size shows a
    // difference. The new ids 3 and 4 prove that the contents were compared.
    EXPECT_EQ(importResources(*project, list).newIds, (QMap<int, int>{{70, 3}, {71, 4}}));
}

TEST_F(Adding, AnImportTakesNeitherTheMaskNorTheMissingFileOfAnother) {
    // A mask is named after its picture without the extension, so an imported a.png would share
    // a.msk with a.jpg. It becomes a_1.png for that reason, though no a.png is there.
    base().addImage(picture("a.jpg"))->setHasMask(true);
    base().addImage(picture("lost.png"));
    // The resource remains and still claims the name; an import stored as lost.png would give it a
    // foreign picture.
    QFile::remove(folder / "project/main/lost.png");
    picture("a.png");
    artFile("a.msk");
    picture("lost.png");
    const QString list = artFile("import.xml", R"(<any><images><img id="70" src="a.png" hasmask="1"/>
        <img id="71" src="lost.png"/></images></any>)");
    EXPECT_EQ(importResources(*project, list).newIds.size(), 2);
    EXPECT_THAT(baseFiles(), ElementsAre("a.jpg", "a.msk", "a_1.msk", "a_1.png", "lost_1.png"));
}

TEST_F(Adding, AnImportStaysInsideItsFolders) {
    // The picture exists where the paths in the list lead, for example from sent/../secret.png, so
    // following them would succeed. They must be refused for leaving their folder, with one
    // message for all five.
    picture("secret.png");
    objModel("sent/m.obj");
    const QString list = artFile("sent/import.xml", R"(<any>
        <images><img id="1" dir="../" src="secret.png"/><img id="2" src="../secret.png"/></images>
        <animations><animation id="3" nm=".."><img src="secret.png"/></animation>
            <animation id="4" nm="a"><img src="../../secret.png"/></animation></animations>
        <models><mdl id="5" texture_name="../skin.png" obj_name="m.obj"/></models></any>)");
    const std::vector<std::string> before = folder.files();
    EXPECT_TRUE(importResources(*project, list).newIds.isEmpty());
    EXPECT_EQ(folder.files(), before);
    EXPECT_THAT(prompts.texts(), ElementsAre("Some resources could not be imported."));
}

TEST_F(Adding, AnImportThatCannotBeReadTellsWhatIsWrongWithWhichFile) {
    const QString broken = artFile("bad.xml", "<");
    // A directory with the name of a list exists but cannot be read as a file.
    const QString closed = folder / "art/folder.xml";
    ASSERT_TRUE(makeFolder(closed));
    for (const QString& list : {broken, closed})
        EXPECT_FALSE(importResources(*project, list).complete);
    EXPECT_TRUE(prompts.said("Invalid XML file\n" + broken + ", line 1"));
    EXPECT_TRUE(prompts.said("Invalid open file\nCannot read " + closed + ": "));
}

TEST_F(Adding, AnImportIsCompleteOnceEveryResourceIsInTheStoredBase) {
    artFile("s.ogg", QByteArray(200, 's'));
    const QString list = artFile("import.xml", R"(<any><sounds><snd id="70" src="s.ogg"/></sounds></any>)");
    // With 100 bytes the sound of 200 cannot be copied. With 250 it fits, but the base does not
    // after it, so the import must also report a failed save as incomplete.
    for (const int freeBytes : {100, 250}) {
        const test::FullDisk disk(freeBytes);
        EXPECT_FALSE(importResources(*project, list).complete);
    }
    EXPECT_TRUE(prompts.said("could not be imported") && prompts.said("was not saved"));
    const ImportResult result = importResources(*project, list);
    EXPECT_TRUE(result.complete);
    EXPECT_EQ(result.newIds.size(), 1);
}

TEST_F(Adding, AnImportOfOnlyAFontIsSavedThoughItsAnswerIsEmpty) {
    base().addImage(picture("same.png"));
    base().save();
    artFile("f.ttf");
    const QString list = artFile("import.xml", R"(<any><images><img id="1" src="same.png"/></images>
        <fonts><fnt fntid="1" src="f.ttf"/></fonts></any>)");
    // Image 1 stays 1 and the font keeps its free id 1, so the map is empty. That must not be
    // taken to mean that there is nothing to save.
    EXPECT_TRUE(importResources(*project, list).newIds.isEmpty());
    EXPECT_EQ(storedBase()->child("fonts")->children().size(), 1);
}

TEST_F(Adding, APictureOfAnotherFormatThanItsNameSaysIsConvertedWhenItIsWhole) {
    project->options().vBorder = 0;
    QStringList files;
    for (const char* format : {"bmp", "jpg", "png"}) {
        QBuffer encoded;
        QImage picture(40, 30, QImage::Format_RGB32);
        picture.fill(Qt::red);
        ASSERT_TRUE(picture.save(&encoded, format));
        // The names all end in .png whatever format the bytes have. A file without its last 20
        // bytes still starts with a valid header, so the loss shows only when the whole picture is
        // decoded.
        const QByteArray bytes = encoded.data();
        files << artFile(QString("whole_%1.png").arg(format), bytes)
              << artFile(QString("half_%1.png").arg(format), bytes.left(bytes.size() - 20));
    }
    adder.addImages(base(), files);
    EXPECT_THAT(baseFiles(), ElementsAre("whole_bmp.png", "whole_jpg.png", "whole_png.png"));
    EXPECT_TRUE(folder.read("project/main/whole_bmp.png").startsWith("\x89PNG"));
    ASSERT_THAT(prompts.shown, SizeIs(1)) << "one message for them all";
    for (const char* half : {"half_bmp.png", "half_jpg.png", "half_png.png"})
        EXPECT_TRUE(prompts.shown.front().informativeText.contains(half)) << half;

    TResourcesDir* effects = base().addFolder("fx");
    // files alternates whole and half, so index 1 is the cut BMP and index 0 the whole one. An
    // effect's texture gets the same check and the same conversion, down to equal bytes.
    EXPECT_EQ(adder.addMagicParticles(*effects, artFile("fire.ptc"), files[1]), nullptr);
    EXPECT_TRUE(adder.addMagicParticles(*effects, artFile("fire.ptc"), files[0]));
    EXPECT_EQ(folder.read("project/main/fx/whole_bmp.png"), folder.read("project/main/whole_bmp.png"));
}

TEST_F(Adding, WhatCannotBeStoredAsItIsIsRefusedAloud) {
    const QByteArray keyed16Bit = QByteArray::fromBase64("iVBORw0KGgoAAAANSUhEUgAAAAIAAAABEAIAAAAr0DSeAAAABnRSTlMAAAAAA"
                                                         "ABupgeRAAAAD0lEQVR4nGNgAIP//0EkAAsCAf9fj7dZAAAAAElFTkSuQmCC");
    adder.addImages(base(), {artFile("keyed.png", keyed16Bit)});
    // A refusal must leave no file behind and must name the picture to the user.
    EXPECT_THAT(baseFiles(), IsEmpty());
    EXPECT_TRUE(prompts.said("keyed.png"));
}

} // namespace
} // namespace tessarine::assets
