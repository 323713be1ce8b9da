/*
 * Runs the ways in which records enter and leave a texts base: copies from items and other bases,
 * system texts, level configs, image folders and deletion. Most tests start from sample records
 * with the ids 0 to 2, so the first record added there is 3; two load or make a base of their own.
 * Imported XML comes from source() or from files in the temporary folder, and results are read
 * back from the base.
 */
#include "tests/support/qt/QtTesting.h"

#include "tests/support/files/FolderLink.h"
#include "tests/support/texts/TextsSamples.h"
#include "textcomposer/base/exchange/ConfigTextsImport.h"
#include "textcomposer/base/exchange/FolderImport.h"
#include "textcomposer/base/exchange/RecordCopy.h"
#include "textcomposer/base/exchange/RecordRemoval.h"
#include "textcomposer/base/exchange/ResourceBase.h"

#include <QJsonDocument>

namespace tessarine::texts {
namespace {

using namespace test;
using testing::ElementsAre;

struct RecordExchange : TextsBaseTest {
    TextsSource source(const QByteArray& records, const QByteArray& stamp = {}) {
        return parseTexts("<p timeStamp='" + stamp + "'><ts>" + records + "</ts></p>", {}, prompts);
    }
};

TEST_F(RecordExchange, ItemTextsReuseTheirTwinsAndRenumberImagesAndVoices) {
    const char* const item = R"(
        <t n="Play" d="other/" iid="0"><l n="en"><c n="0" v="Go"/></l></t>
        <t n="Site" d="other/" iid="7" t="url"><l n="ios"><c n="0" v="itms://a"/></l></t>
        <t n="Quit" d="other/Menu/" iid="8" rid="5,6" tps="1">
            <l n="ar" r="13,14" v="a,b"><c n="0" v="&#x631;&#x62F;" o="&#x62F;&#x631;"/></l></t>)";
    // Item id 7 is found again as record 2, while 8 becomes the new record 3. The second round
    // must give the same ids, although the first has renumbered the image and the voice of that
    // record.
    for (int time = 0; time < 2; ++time)
        EXPECT_EQ(importItemTexts(*base, source(item), {{5, 105}, {13, 113}}), (QMap<int, int>{{7, 2}, {8, 3}}));
    EXPECT_EQ(text(3).path(), "texts.xml/Menu/");
    // One map renumbers images and voices alike: image 5 becomes 105 and voice 13 becomes 113,
    // while 6 and 14 are not in it and stay. The "tps" list is shorter than "rid", so 5 gets the 1
    // and 6 falls back to 0.
    EXPECT_THAT(text(3).resources, ElementsAre(AttachedImage{6, 0}, AttachedImage{105, 1}));
    EXPECT_EQ(text(3).languages[kArabic].fields[Word].typed, "\u062F\u0631");
    EXPECT_EQ(text(3).text(kArabic, Voice) + ' ' + text(3).voiceIds(kArabic), "a,b 113,14");
}

TEST_F(RecordExchange, AnItemsTextIsNoTwinOfOneThatSaysOrShowsSomethingElse) {
    const struct {
        const char* here;
        const char* there;
        bool areTwins;
    } cases[] = {
        {R"(><l n="en"><c n="0" v="Play"/></l><l n="de"><c n="0" v="Los"/></l>)",
         R"(><l n="en"><c n="0" v="Play"/></l>)", true},
        {R"(><l n="en"/><l n="de"><c n="0" v="Los"/></l>)", R"(><l n="de"><c n="0" v="Los"/></l>)", true},
        {R"(><l n="de"><c n="0" v="Die Insel"/></l>)", R"(><l n="de"><c n="0" v="Der Turm"/></l>)", false},
        {R"(><l n="en"><c n="0" v="Key"/><c n="1" v="Opens a door"/></l>)",
         R"(><l n="en"><c n="0" v="Key"/><c n="1" v="Opens a box"/></l>)", false},
        {R"(><l n="en" r="3" v="a"/>)", R"(><l n="en" r="4" v="a"/>)", false},
        {R"( rid="3" tps="0">)", R"( rid="4" tps="0">)", false},
        {R"( t="url"><l n="ios"><c n="0" v="itms://a"/></l>)", R"( t="url"><l n="ios"><c n="0" v="itms://b"/></l>)",
         false},
    };
    for (const auto& [here, there, areTwins] : cases) {
        loadRecords(QByteArray(R"(<t n="a" d="texts.xml/" iid="1")") + here + "</t>");
        const QByteArray item = QByteArray(R"(<t n="a" d="other/" iid="9")") + there + "</t>";
        // value(9) gives 0 when the map lacks the id. If the record here had the id 0 instead of
        // 1, a missing entry would look like a twin.
        EXPECT_EQ(importItemTexts(*base, source(item), {}).value(9) == 1, areTwins) << there;
    }
}

TEST_F(RecordExchange, OnlyTextsWithoutTranslationsAreCopiedIntoTheUntranslatableFolder) {
    TextsSource item = source(R"(<t n="a" d="other/Untranslatable/"><l n="en"><c n="0" v="A"/></l></t>
        <t n="b" d="other/Untranslatable/"><l n="de"><c n="0" v="B"/></l></t>
        <t n="c" d="other/Untranslatable/"><l n="de"><c n="0" v="C"/></l></t>)");
    importItemTexts(*base, std::move(item), {});
    // Only "a" has nothing but English. The two German texts go to a folder with a number added,
    // and "c" joins "b" there instead of opening another one.
    EXPECT_TRUE(text(3).isUntranslatable());
    EXPECT_EQ(text(4).path(), "texts.xml/Untranslatable_1/");
    EXPECT_EQ(text(5).parentItem(), text(4).parentItem());
}

TEST_F(RecordExchange, AnotherBaseIsCopiedWholeAndAsksBeforeASecondCopy) {
    const TextsSource other = source(R"(<t n="a" d="Base/Menu/" rid="57" tps="1"/><t n="b" d="Base/" t="url"/>)");
    EXPECT_TRUE(importBaseIntoFolder(*base, other, "in", prompts));
    EXPECT_TRUE(text(3).resources.empty()) << "the image of that number is another one here";
    EXPECT_EQ(prompts.shown.back().informativeText, "a");
    EXPECT_FALSE(importBaseIntoFolder(*base, other, "in", prompts));
    EXPECT_THAT(outlineOf(*base).filter("/in/"), ElementsAre("3 texts.xml/in/Menu/a", "4 texts.xml/in/b"));
}

TEST_F(RecordExchange, AnOlderCopyOfTheTextsBringsTheImagesThatAreStillTheSame) {
    const auto art = [](const char* second) {
        return QByteArray(R"(<r><images><img id="1" nm="ok" dir="ui/"/><img id="2" nm=")") + second +
               R"(" dir="ui/"/></images></r>)";
    };
    base->setResourceFile(folder.write("game/art/art.vova", art("no")));
    folder.write("colleague/art/art.vova", art("later"));
    const QByteArray texts = R"(<p rfile="../art/art.vova"><ts><t n="a" d="Base/" rid="1,2" tps="0,1"/></ts></p>)";
    const std::pair<const char*, std::vector<AttachedImage>> cases[] = {{"game/lang/yesterday.xml", {{1, 0}, {2, 1}}},
                                                                        {"colleague/lang/texts.xml", {{1, 0}}},
                                                                        {"mail/a/texts.xml", {}}};
    int id = 3;
    // The "rfile" path starts at the folder of each copy: game/lang leads to the base's own file,
    // and colleague/lang to one whose image 2 has another name. From mail/a it leads to mail/art,
    // where there is no file, so no image comes along.
    for (const auto& [path, images] : cases) {
        const std::optional<TextsSource> copy = readTextsSource(folder.write(path, texts), prompts);
        // Each copy gets a folder of its own, "gcopy", "ccopy" or "mcopy". In a shared one, the
        // question about a second copy would upset the count of prompts below.
        ASSERT_TRUE(copy && importBaseIntoFolder(*base, *copy, path[0] + QString("copy"), prompts));
        EXPECT_EQ(text(id++).resources, images) << path;
    }
    EXPECT_EQ(prompts.shown.size(), 2U);
}

TEST_F(RecordExchange, SystemTextsAreMergedOncePerStampAndUpdatedInPlace) {
    const QByteArray records = R"(<t n="m" d="sys/" iid="40" rid="7" tps="1"><l n="en"><c n="0" v="Old"/></l></t>)";
    EXPECT_TRUE(updateSystemTexts(*base, source(records, "1"), "menu"));
    // A stamp that has been merged before means no work. The next stamp changes the text of record
    // 3 instead of adding a record, since that one keeps the system's id 40 beside its own.
    EXPECT_FALSE(updateSystemTexts(*base, source(records, "1"), "menu"));
    EXPECT_TRUE(updateSystemTexts(*base, source(QByteArray(records).replace("Old", "New"), "2"), "menu"));
    EXPECT_FALSE(updateSystemTexts(*base, source({}), "menu"));
    EXPECT_TRUE(saved().contains(R"(d="texts.xml/menu_1/" iid="3" systid="40" rid="7" tps="1">)"));
    EXPECT_EQ(text(3).text(kEnglish, Word), "New");

    // deleteTexts() leaves a system text alone, so record 3 is still there for the next calls.
    // They take the ids that are in use: {3} keeps the record, and the empty list lets it go,
    // which leaves the three samples.
    deleteTexts(*base, {3});
    EXPECT_FALSE(deleteUnusedSystemTexts(*base, {3}));
    EXPECT_TRUE(deleteUnusedSystemTexts(*base, {}));
    EXPECT_EQ(base->records().size(), 3U);
}

TEST_F(RecordExchange, DeletingTakesEmptiedFoldersAlongButNoLinks) {
    base->addTextRecord("a", base->folderByPath(base->rootFolder(), "menu/deep"));
    deleteTexts(*base, {1, 2, 3});
    EXPECT_THAT(outlineOf(*base), ElementsAre("0 texts.xml/Play", "2 texts.xml/Site"));
    EXPECT_EQ(base->rootFolder().folders().size(), 1U);
}

TEST_F(RecordExchange, ConfigPlaceholdersBecomeIdsOfRecordsMadeOnce) {
    const QByteArray outside = "{\n\"a\": \"{txt:12}\"\n}";
    const QString list = folder.write("cfg/l.json", R"({"name": "ns", "levels": [{"dir": "one"}, {"dir": ".."}]})");
    folder.write("l.json", outside);
    // The level ".." lies outside the folder of the list. It has a text 12 as well, so an
    // unchanged l.json there means that the config was passed over, not that its text was missing.
    for (const char* place : {"cfg/one", "."})
        folder.write(QString(place) + "/resources/resources.json",
                     R"({"texts": [{"id": 12, "lang": [{"name": "de", "s3": "Drei"}]}]})");
    for (int run = 0; run < 2; ++run) {
        // Both runs start from placeholders again. {txt:12} turns into the bare number 3 with or
        // without quotes around it, and {txt:13}, which has no text, stays. Until the unquoted one
        // is replaced, the file is no valid JSON.
        folder.write("cfg/one/l.json", "{\n \"title\": \"{txt:12}\", \"b\": [\"{txt:13}\", {txt:12}]\n}");
        ConfigTextsImport configs(*base, prompts);
        ASSERT_TRUE(configs.importLevelList(list));
        configs.writeConfigs();
        EXPECT_EQ(QJsonDocument::fromJson(folder.read("cfg/one/l.json")).toJson(QJsonDocument::Compact),
                  R"({"b":["{txt:13}",3],"resources":{"texts":[3,3]},"title":3})");
    }
    EXPECT_EQ(folder.read("l.json"), outside);
    EXPECT_EQ(text(3).path() + text(3).name() + text(3).text(kGerman, Sentence3), "texts.xml/cfg_texts/12Drei");
}

TEST_F(RecordExchange, ImageFoldersBecomeRecordsOnce) {
    for (const char* file :
         {"My Items/Big Tree/_#_Big Tree.png", "My Items/Shield/s.jpeg", "My Items/Shield/Old/x.txt"})
        folder.write(file, "");
    FolderImport first(*base);
    first.createRecordsFromFolder(folder / "My Items");
    // "Old" becomes a record even without an image. "Shield" has a folder inside and only adds to
    // the path. The space in "Big Tree" becomes an underscore in the name but stays in the Russian
    // text.
    EXPECT_EQ(first.report(),
              "name: Big_Tree, path: texts.xml/My Items/\nname: Old, path: texts.xml/My Items/Shield/\n");
    EXPECT_EQ(text(3).text(kRussian, Word), "Big Tree");
    EXPECT_EQ(text(3).oid, "texts.xml/My Items/_#_Big Tree.png");

    // This one ties a record to an image, which that record's own folder then unties.
    folder.write("My Items/Big Tree/_#_Shield.png", "");
    folder.write("My Items/Shield/a.png", "");
    for (bool changes : {true, false}) {
        FolderImport again(*base);
        again.createRecordsFromFolder(folder / "My Items");
        EXPECT_EQ(again.changedBase(), changes);
    }

    // The link leads out of the image folder and must not be followed: "diary" gets no record, and
    // the report says that something was left out.
    const QtTemporaryFolder home;
    home.write("diary/a.png", "");
    const FolderLink link(toPath(home.path()), toPath(folder / "My Items/home"));
    FolderImport third(*base);
    third.createRecordsFromFolder(folder / "My Items");
    EXPECT_TRUE(third.report().startsWith("left out"));
    EXPECT_FALSE(third.changedBase());
}

TEST_F(RecordExchange, OnlyTheImagesOfTickedFoldersBecomeRecords) {
    const QString path = folder.write(
        "r.vova",
        R"(<r><images><img id="1" nm="top" dir="ui/"/><img id="2" nm="ok" dir="ui/menu/"/><img id="3" nm="bg+fx" dir="ui/menu/"/></images></r>)");
    ResourceFolder root = resourceTree(*readFrames(path, prompts));
    root.folders.front().folders.front().checked = true;

    base = TTextsFile::newFile(prompts, clock);
    fillFromResources(*base, root);
    EXPECT_THAT(outlineOf(*base), ElementsAre("0 Untitled/ui/menu/ok"));
    EXPECT_TRUE(text(0).hasResource(2));
    // Called with false, this makes records without images, "bg+fx" included, and their path
    // starts at the ticked folder: "menu" instead of "ui/menu".
    addTextRecords(*base, base->rootFolder(), root, false);
    EXPECT_THAT(outlineOf(*base), ElementsAre("2 Untitled/menu/bg+fx", "1 Untitled/menu/ok", "0 Untitled/ui/menu/ok"));
    EXPECT_TRUE(text(1).resources.empty());
}

} // namespace
} // namespace tessarine::texts
