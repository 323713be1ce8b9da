/*
 * Checks the texts base on disk: the XML it is written as and read from, what happens with
 * unusable input or a full disk, and the copy made of it as a database. Two suites share one
 * fixture, so each test begins with a base, a folder and prompts of its own. Most tests change or
 * load records in memory and then look at the written bytes or rows, so that the form of the file
 * is fixed too.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/formats/xml/XmlText.h"
#include "tests/support/files/FullDisk.h"
#include "tests/support/texts/TextsSamples.h"
#include "textcomposer/base/storage/TTextsDB.h"

namespace tessarine::texts {
namespace {

using namespace test;
using testing::ElementsAre;
using TextsFile = TextsBaseTest;

TEST_F(TextsFile, ANewBaseIsSavedTidyUnderItsFileName) {
    base = TTextsFile::newFile(prompts, clock);
    base->addTextRecord("Play", base->rootFolder()).setText(kEnglish, Word, "Go", base->now());
    // An empty text adds nothing to the record: "de" is listed among the languages but not
    // enabled, and the record is written with "en" alone.
    text(0).setText(kGerman, Word, "", base->now());

    const QByteArray file = saved();
    EXPECT_TRUE(file.contains(R"(timeStamp="2020-03-05_14-07-09" iid="1"><ls><l n="en" e="1"/><l n="de" e="0"/>)"))
        << file.data();
    // The base was made without a file name, so the name of the root folder and the path of the
    // record come from the file it is saved as.
    EXPECT_TRUE(
        file.endsWith(R"(<ds rfile=""><d n="texts.xml"><d n="Untranslatable" t="4"/></d></ds><ts>)"
                      R"(<t n="Play" d="texts.xml/" iid="0"><l n="en" d="05.03.20 14:07:09"><c n="0" v="Go"/></l></t>)"
                      R"(</ts><cts ntId="0"/></p>)"))
        << file.data();
}

TEST_F(TextsFile, KeepsEverythingThatARecordHolds) {
    // These bytes must come back unchanged, which includes the order of records and attributes, an
    // attribute such as mood, an empty o and a language without texts.
    const QByteArray records =
        R"(<t t="future" iid="3"/>)"
        R"(<t n="b" d="texts.xml/menu/" iid="9" systid="4" srcid="5" srcnamespace="ns" rid="7,8" tps="2,0" cts="1" sid="s" oid="o" tid="t" mood="x">)"
        R"(<l n="de" d="d" r="6" v="voice" by="me"><c n="1" v="&lt;&quot;&#10;"/></l>)"
        R"(<l n="ar" d="d" o=""><c n="0" v="shown" o="typed"/></l><l n="tlh"/></t>)"
        R"(<t n="a" d="texts.xml/" iid="2" t="url"><l n="ios"><c n="0" v="u"/></l></t>)";
    loadRecords(records);
    EXPECT_EQ(text(9).text(kArabic, Word), "typed");
    EXPECT_EQ(base->nextId(), 10);
    EXPECT_TRUE(saved().contains("<ts>" + records + "</ts>")) << saved().data();
}

TEST_F(TextsFile, ReadsOlderFormsAndReportsUnknownFields) {
    // A field may be given by name, as "sentence3" is. The number 3 belongs to no field, so "y" is
    // dropped with a message and "x" stays.
    loadRecords(R"(<t n="a" d="texts.xml/new/" iid="0"><l n="en"><c n="sentence3" v="x"/><c n="3" v="y"/></l>
            <l n="ar"><c n="0" o="typed"/></l></t>
        <t n="b" d="texts.xml/Untranslatable/" iid="1"><l n="en"><c n="0" v="e"/></l><l n="de"><c n="0" v="d"/></l></t>)");
    EXPECT_EQ(text(0).text(kEnglish, Sentence3), "x");
    EXPECT_EQ(text(0).path(), "texts.xml/new/");
    EXPECT_EQ(text(0).languages[kEnglish].date, "05.03.20 14:07:09");
    EXPECT_EQ(text(1).languages.size(), 1U);
    EXPECT_THAT(prompts.texts(), ElementsAre("Invalid n attribute:3"));
    EXPECT_TRUE(saved().contains(R"(o="typed")"));

    for (const char* bare : {"<p/>", "<p><ls/></p>"}) {
        load(folder.write("bare.xml", bare));
        EXPECT_EQ(base->rootFolder().name(), "bare.xml");
        EXPECT_THAT(base->enabledLanguages(), ElementsAre("en"));
    }
}

TEST_F(TextsFile, RefusesWhatIsNoTextsBase) {
    for (const QByteArray& bytes : {QByteArray(), QByteArray("<project/>"), textsFileWith(kSampleRecords).chopped(3)})
        EXPECT_FALSE(TTextsFile::load(folder.write("bad.xml", bytes), prompts, clock)) << bytes.data();
}

TEST_F(TextsFile, AFailedSaveChangesNeitherFileNorBase) {
    const QByteArray before = folder.read("texts.xml");
    {
        // Saving fails while this object lives, so the block has to end before the file is read
        // again.
        const FullDisk disk(100);
        EXPECT_FALSE(base->save(folder / "texts.xml"));
        EXPECT_FALSE(base->save(folder / "other.xml"));
    }
    EXPECT_EQ(folder.read("texts.xml"), before);
    EXPECT_EQ(base->fileName(), folder / "texts.xml");
    EXPECT_EQ(base->rootFolder().name(), "texts.xml");
}

TEST_F(TextsFile, ArabicIsShapedOnceHoweverOftenItIsConverted) {
    loadRecords(R"(<t n="a" d="texts.xml/" iid="0"><l n="ar"><c n="0" v="&#x644;&#x627;"/></l></t>)");
    text(0).setText(kArabic, Sentence1, "\u062F\u0631", base->now());
    // A second pass that took the shaped letters for typed ones would shape them again and lose
    // what o holds.
    base->convertArabic();
    base->convertArabic();
    EXPECT_TRUE(saved().contains(
        "<c n=\"0\" v=\"\uFEFB\" o=\"\u0644\u0627\"/><c n=\"1\" v=\"\uFEAD\uFEA9\" o=\"\u062F\u0631\"/>"));
}

TEST_F(TextsFile, ImagesFillTheSlotsInTurnAndStaySorted) {
    for (const int id : {10, 11, 12, 13, 14})
        text(0).addResource(id);
    EXPECT_FALSE(text(0).setResourceTypeAt(1, 10, 2));
    EXPECT_TRUE(text(0).setResourceType(10, 2));
    // By now 10 has moved to 2, behind 11. With 13 gone, the types 1, 2, 2 and 3 are left for 11,
    // 10, 12 and 14.
    text(0).removeResource(3, 13);
    EXPECT_TRUE(saved().contains(R"(rid="11,10,12,14" tps="1,2,2,3")"));
}

using TextsDatabase = TextsBaseTest;

TEST_F(TextsDatabase, HoldsTheEnabledLanguagesWhateverTheirQuotes) {
    text(1).setText(kEnglish, Word, R"("a'); DROP TABLE Text_Info; --)", "d");
    // French is not enabled here, so "off" must be in none of the rows.
    text(1).setText(*languageOf("fr"), Word, "off", "d");
    text(1).systemId = 4;
    text(1).addResource(7);
    static_cast<void>(saved());
    ASSERT_TRUE(TTextsDB::save(*base));
    ASSERT_TRUE(TTextsDB::save(folder / "copy.xml", *parseXml(folder.read("texts.xml"))));

    for (const QString& path : {folder / "texts.db", folder / "copy.db"}) {
        EXPECT_THAT(rowsOf(path, "SELECT * FROM Text_Language"), ElementsAre("1|en", "2|de", "3|ar"));
        EXPECT_THAT(rowsOf(path, "SELECT * FROM Text_LangLocalization"),
                    ElementsAre("0|1|Go|NULL|NULL|NULL|NULL", "0|2|Los|NULL|NULL|Drei|9",
                                "1|1|'a'); DROP TABLE Text_Info; --|NULL|NULL|NULL|NULL"));
        // Joined without a condition, the two tables give a single row only if each of them has
        // exactly one.
        EXPECT_THAT(rowsOf(path, "SELECT * FROM Text_Info, Text_System"), ElementsAre("1|7|0|1|4"));
        EXPECT_THAT(rowsOf(path, "SELECT * FROM Text_Platform, Text_PlatformLocalization"),
                    ElementsAre("1|ios|2|1|itms://a"));
    }
}

TEST_F(TextsDatabase, LeavesAProtectedFileAlone) {
    const QString path = folder.write("texts.db", "Text_Language, checked in");
    QFile::setPermissions(path, QFile::ReadOwner);
    EXPECT_FALSE(TTextsDB::save(*base));
    EXPECT_EQ(folder.read("texts.db"), "Text_Language, checked in");

    QFile::setPermissions(path, QFile::ReadOwner | QFile::WriteOwner);
    // Read back and not assumed, as Qt may report more flags than were set.
    const QFile::Permissions permissions = QFile::permissions(path);
    EXPECT_TRUE(TTextsDB::save(*base));
    EXPECT_EQ(QFile::permissions(path), permissions);
}

TEST_F(TextsDatabase, IsNamedAfterTheFileAlone) {
    // Each ".xml" in the file name becomes ".db", but the folder keeps its name. ".XML" is not
    // recognized, so ".db" is added to it below.
    EXPECT_EQ(TTextsDB::databasePath("/a.xml/my.xml.old.xml"), "/a.xml/my.db.old.db");
    EXPECT_EQ(TTextsDB::databasePath("/a/T.XML"), "/a/T.XML.db");
}

TEST_F(TextsDatabase, AFailureIsToldAndKeepsTheOldCopy) {
    folder.write("texts.db", "old");
    {
        const FullDisk disk(100);
        EXPECT_THAT(TTextsDB::save(*base).reason(), testing::HasSubstr((folder / "texts.db").toStdString()));
    }
    EXPECT_EQ(folder.read("texts.db"), "old");
    EXPECT_THAT(folder.files(), ElementsAre("texts.db", "texts.xml"));
}

} // namespace
} // namespace tessarine::texts
