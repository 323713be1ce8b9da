/*
 * Exports a small project whose levels are spread over numbered packs, then follows the download
 * list back to the archives and looks inside them. The fixture's constructor writes the levels and
 * chooses packs 1 and 2; a test changes a setting or a file, calls run(), and only then reads from
 * build. The list in common/dynamic_conf.sj links the two halves, as it holds the path, size and
 * checksum of each archive.
 */
#include "tests/export/pipeline/RunFixture.h"

#include "common/formats/ResourcePack.h"
#include "export/pipeline/packs/AdditionalPacks.h"

#include <QJsonDocument>
#include <QJsonObject>
#include <quazip5/JlCompress.h>

namespace tessarine::exporting {
namespace {

class AdditionalPacksTest : public RunFixture {
protected:
    AdditionalPacksTest() {
        // Pack 2 stands before pack 1, so that the order of the levels can be told from that of
        // the numbers. The last level names no pack and counts as pack 0.
        write("levels.json", R"({"levels": [{"file": "lv/two.json", "pack": 2}, {"file": "lv/one.json", "pack": 1},
                                            {"file": "lv/free.json"}]})");
        const QString level = R"({"res": {"images": [%1], "texts": [%2]}})";
        write("lv/one.json", level.arg(tree).arg(text).toUtf8());
        write("lv/two.json", level.arg(rock).arg("").toUtf8());
        write("lv/free.json", "{}");
        levels.setPropertyValueSilently("configFile", "levels.json");
        // A second object with the same config must not double anything: three levels and three
        // pack names are still expected.
        editor.addObject(scene, "levels", "again", {{"configFile", "levels.json"}});
        // As the tests show, type 1 writes the main part without the packs, 2 both together, and 3
        // the packs alone in a folder of their own.
        settings.exportType = 2;
        settings.checkedPackNames = QStringList{"pack_1", "pack_2"};
    }

    /// As a game reads it.
    [[nodiscard]] QJsonValue configs() const {
        QByteArray stream = read(build + "common/dynamic_conf.sj");
        // The key is the stream's length in decimal digits, repeated: 345 bytes give "345", so
        // bytes 0 and 3 are both XORed with '3'. The same XOR undoes itself.
        const QByteArray key = QByteArray::number(stream.size());
        for (int i = 0; i < stream.size(); ++i)
            stream.data()[i] ^= key[i % key.size()];
        // qUncompress wants the unpacked length in four bytes, high byte first, and the file has
        // none. These four say 65536, which serves as the first buffer size.
        return QJsonDocument::fromJson(qUncompress(QByteArray("\0\1\0\0", 4) + stream))["result"]["configs"];
    }
    // A list that cannot be decoded also ends as an empty array, so a test that expects none
    // should check run() or the log as well.
    [[nodiscard]] QJsonArray listedPacks() const { return configs()[1]["downloadables"][0]["pack"].toArray(); }

    // Declared below the constructor but initialised before its body, which needs both ids for the
    // level files.
    int tree = editor.addImage("tree", {20, 20}, Qt::green);
    int rock = editor.addImage("rock", {24, 20}, Qt::gray);
};

TEST_F(AdditionalPacksTest, AreNamedInTheOrderOfTheirLevels) {
    EXPECT_EQ(collectPackNames(editor.document, editor.storage.getProjectDir()),
              (QStringList{"pack_2", "pack_1", "pack_0"}));
}

TEST_F(AdditionalPacksTest, AreZippedAndListedForDownload) {
    for (const auto& [type, folder] : {std::pair{2, "common/"}, {3, "common/additional_packs/"}}) {
        settings.exportType = type;
        ASSERT_TRUE(run()) << log();
        EXPECT_EQ(QFileInfo::exists(build + "platforms"), type == 2);
        EXPECT_EQ(QFileInfo::exists(build + "common/additional_packs"), type == 3);
        EXPECT_EQ(configs()[0]["levels"].toArray().size(), 3);
        // Levels are listed by file name alone, without their folder, which is why two of the same
        // name cannot go together.
        EXPECT_EQ(configs()[0]["levels"][0]["file"], "two.json");
        ASSERT_EQ(listedPacks().size(), 2);

        // The list follows checkedPackNames, not the levels: pack_1 was chosen first, so it is
        // entry 0.
        const QJsonValue pack = listedPacks().at(0);
        const QString archive = build + folder + pack["url"].toString();
        // The archive is named by the MD5 of the data file inside it, while fsize is the size of
        // the zip itself.
        EXPECT_EQ(filesIn(build + folder + "imgs1").keys(), QStringList{pack["md5"].toString() + ".zip"});
        EXPECT_EQ(pack["fsize"].toString().toInt(), read(archive).size());
        const QString dat = JlCompress::extractFile(archive, pack["fName"].toString(), editor.folder / "pack.dat");
        EXPECT_EQ(level::getFileMd5(dat), pack["md5"].toString());
        EXPECT_TRUE(read(dat).contains(editor.folder.read("Game/lv/one.json")));
        EXPECT_TRUE(read(dat).contains("SQLite format"));
        // Entry 0 of a resource pack is its index, which names the packed files.
        EXPECT_THAT(ResourcePackReader::open(toPath(dat))->read(0).value_or(""), testing::HasSubstr("one.json"));
        EXPECT_TRUE(read(dated + "common/additional_packs/imgs1/text.db").contains("Hello"));
        EXPECT_FALSE(read(dat).contains("Unused"));
    }
}

TEST_F(AdditionalPacksTest, AreRefusedUnlessTheProjectHasThem) {
    // A number of -1 marks a name that must be refused. A bare "2" is accepted for pack_2 and
    // "free" for pack 0, but a bare "3" fails because no level has that pack.
    const std::pair<const char*, int> cases[] = {
        {"pack_1,pack_2", -1}, {"pack_3", -1}, {"3", -1}, {"2", 2}, {"free", 0}};
    for (const auto& [name, number] : cases) {
        settings.checkedPackNames = QStringList{"pack_1", name};
        ASSERT_EQ(run(), number >= 0) << name << log();
        if (number < 0)
            EXPECT_TRUE(log().contains(QString("no pack %1.").arg(name))) << log();
        else
            EXPECT_EQ(listedPacks().at(1)["p"], number);
    }
    settings.checkedPackNames.clear();
    write("levels.json", R"({"levels": []})");
    ASSERT_TRUE(run()) << log();
    EXPECT_TRUE(listedPacks().isEmpty());
    EXPECT_TRUE(log().contains("No additional packs were chosen")) << log();
}

TEST_F(AdditionalPacksTest, SayWhichOfTheirFilesCannotBeRead) {
    // The outer brace is left open. A damaged level is only logged, whereas the damaged config
    // further down fails the run.
    write("lv/two.json", R"({"res": {"images": [1], "texts": [1]})");
    ASSERT_TRUE(run()) << log();
    EXPECT_TRUE(log().contains("lv/two.json: damaged")) << log();

    write("levels.json", R"({"levels": [{"file": "lv/one.json", "pack": 1},]})");
    EXPECT_FALSE(run());
    EXPECT_TRUE(log().contains("levels.json: damaged")) << log();
}

TEST_F(AdditionalPacksTest, HaveAFolderOfTheirOwnAlsoForPack0) {
    write("lv/free.json", QString(R"({"res": {"images": [%1]}})").arg(rock).toUtf8());
    settings.checkedPackNames = QStringList{"pack_0"};
    ASSERT_TRUE(run()) << log();
    ASSERT_EQ(listedPacks().size(), 1);
    const QString url = listedPacks().at(0)["url"].toString();
    EXPECT_TRUE(url.startsWith("imgs0/")) << url;
    EXPECT_TRUE(QFileInfo::exists(build + "common/" + url));
}

TEST_F(AdditionalPacksTest, NameThePicturesThatABrowserLoadsByItself) {
    settings.platformTypeId = platform::kWeb;
    settings.exportType = 3;
    settings.checkedPackNames = QStringList{"pack_1"};
    ASSERT_TRUE(run()) << log();
    const QJsonValue pack = listedPacks().at(0);
    const QString folder = build + "common/additional_packs/";
    const QString dat =
        JlCompress::extractFile(folder + pack["url"].toString(), pack["fName"].toString(), editor.folder / "pack.dat");
    const std::string index = ResourcePackReader::open(toPath(dat))->read(0).value_or("");
    EXPECT_THAT(index, testing::HasSubstr(R"(ext="1")"));
}

TEST_F(AdditionalPacksTest, ReplaceThoseThatAnExpressExportHasTakenOver) {
    for (const RunKind kind : {RunKind::Program, RunKind::Editor}) {
        settings.expressExport = false;
        ASSERT_TRUE(run(kind)) << log();
        // Only the number of files is compared: an archive that was left behind instead of
        // replaced would raise it.
        const auto packs = filesIn(build + "common");
        settings.expressExport = true;
        ASSERT_TRUE(run(kind)) << log();
        // The editor's archives are named by their content, and that holds the time.
        EXPECT_EQ(filesIn(build + "common").size(), packs.size());

        write("lv/one.json", R"({"res": {"images": [%1]}, "new": 1})");
        ASSERT_TRUE(run(kind)) << log();
        EXPECT_EQ(filesIn(build + "common").size(), packs.size());
    }
}

TEST_F(AdditionalPacksTest, LeaveTheirLevelsOutOfAMainPart) {
    settings.exportType = 1;
    ASSERT_TRUE(run()) << log();
    EXPECT_EQ(filesIn(layoutFile("lv")).keys(), QStringList{"free.json"});
    EXPECT_FALSE(QFileInfo::exists(build + "common/dynamic_conf.sj"));
}

TEST_F(AdditionalPacksTest, DoNotHideAnEarlierFailure) {
    // The refused mode fails the run, yet both packs are still made and listed; their success must
    // not turn the result into true.
    settings.mode = 2;
    EXPECT_FALSE(run());
    EXPECT_EQ(listedPacks().size(), 2);

    settings.mode = 0;
    // Only the level of pack 1 shows this picture, so pack 2 is still listed.
    ASSERT_TRUE(writeFile(editor.storage.resources().shownImagePath(tree), "no picture"));
    EXPECT_FALSE(run());
    ASSERT_EQ(listedPacks().size(), 1) << log();
    EXPECT_EQ(listedPacks().at(0)["p"], 2);
}

TEST_F(AdditionalPacksTest, NeverReplaceALevelByItsNamesake) {
    write("levels.json", R"({"levels": [{"file": "easy/one.json", "pack": 1}, {"file": "hard/one.json", "pack": 1}]})");
    settings.checkedPackNames = QStringList{"pack_1"};
    EXPECT_FALSE(run());
    EXPECT_TRUE(log().contains("easy/one.json\nhard/one.json"));
}

TEST_F(AdditionalPacksTest, AreArchivesInTheEditor) {
    settings.exportType = 3;
    ASSERT_TRUE(run(RunKind::Editor)) << log();
    const QString folder = build + "common/additional_packs/imgs1/";
    const QStringList files = filesIn(folder).keys();
    ASSERT_EQ(files.size(), 1);
    // Here the name is the pack number and the MD5 of the zip itself, not of a data file inside;
    // the contents lie in it as separate files.
    EXPECT_EQ(files[0], "1_" + level::getFileMd5(folder + files[0]) + ".zip");
    EXPECT_THAT(JlCompress::getFileList(folder + files[0]),
                testing::UnorderedElementsAre("res.dat", "imgs.vova", "text.db", "one.json"));
    EXPECT_TRUE(editor.settings.project.unfinishedExportPaths.isEmpty());
}

} // namespace
} // namespace tessarine::exporting
