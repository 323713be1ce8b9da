/*
 * Packs small zip archives in memory, writes them to a temporary folder and opens them as effect
 * archives. The tests check which effects are listed, what buildExportRes puts on disk for one of
 * them, and which archives are refused and with what reason. An archive is opened first and its
 * effects are then built by their index in the listed names. The built files belong to the archive
 * object: they go when the next effect is built or the archive is destroyed.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/formats/xml/XmlText.h"
#include "levelcomposer/editors/core/EffectArchive.h"
#include "tests/support/archives/Zip.h"

#include <QDir>

namespace tessarine::level {
namespace {

using test::pngOf;
using test::zipOf;

struct EffectArchives : testing::Test {
    /// The name of the folder once broke every entry.
    Result<std::unique_ptr<EffectArchive>> open(const QByteArray& bytes) const {
        return EffectArchive::open(folder.write("a.png.xml/fx.eff", bytes));
    }

    test::QtTemporaryFolder folder;
};

TEST_F(EffectArchives, TheLastDescriptionListsItsFoldersFirst) {
    const QByteArray description = R"(<R><EFFECT NAME="D"/><FOLDER><EFFECT NAME="A"/><EFFECT/>
        <FOLDER><EFFECT NAME="deep"/></FOLDER></FOLDER><FOLDER><EFFECT NAME="C"/></FOLDER></R>)";
    // Two descriptions qualify, and the later one wins despite its backslash and capitals. The
    // entries with a parent or an absolute path come later still but do not count. What follows
    // the NUL is ignored.
    const auto archive = open(zipOf({{"old.xml", "<R/>"},
                                     {"in\\DATA.XML", description + '\0' + "rest"},
                                     {"a.TPA", "x"},
                                     {"../out.xml", "<R/>"},
                                     {"/root.xml", "<R/>"}}));
    ASSERT_TRUE(archive) << archive.reason();
    // D stands first in the XML but is listed after the effects of the folders. An effect without
    // a name keeps its place as an empty string, and the folder within a folder is left out.
    EXPECT_EQ((*archive)->effectNames(), (QStringList{"A", "", "C", "D"}));
    EXPECT_THAT(folder.files(), testing::ElementsAre("a.png.xml/fx.eff"));
}

TEST_F(EffectArchives, APackageHoldsOneEffectWithItsImagesUntilTheArchiveGoes) {
    auto archive = open(zipOf({{"img/spark.png", pngOf({33, 48})}, {"d.xml", R"(<R><EFFECT NAME="A&amp;B">
        <PARTICLE><SHAPE_INDEX>3</SHAPE_INDEX></PARTICLE><PARTICLE/></EFFECT><EFFECT/>
        <SHAPES><IMAGE INDEX="3" URL="..\..\spark.png"/></SHAPES></R>)"}}));
    const EffectArchive::Package package = *(*archive)->buildExportRes(0);
    const auto base = readXmlFile(package.imagesBasePath);
    // The picture is found by its bare file name, although the URL leads elsewhere. Its size of 33
    // by 48 gives the centre px 16 and py 24, with the half dropped, and INDEX 3 becomes the id.
    EXPECT_EQ(toXml(*(*base)->child("images"), {.indent = -1, .declaration = false}).trimmed(),
              R"(<images><img ch="48" bss="0" src="spark.png" cw="33" py="24" use="1" px="16" bs="0" cx="0" tx="0" )"
              R"(cy="0" rm="0" ty="0" dir="A&amp;B/" id="3" nm="spark"/></images>)");
    EXPECT_TRUE(readFile(package.itemPath)->contains(R"(<PARTICLE res="3">)"));
    const QString image = QFileInfo(package.imagesBasePath).dir().filePath("A&B/spark.png");
    EXPECT_TRUE(QFileInfo::exists(image));

    ASSERT_TRUE((*archive)->buildExportRes(1));
    // Index 2 lies past the two effects, so nothing is built for it.
    EXPECT_FALSE(QFileInfo::exists(image) || (*archive)->buildExportRes(2));
    archive->reset();
    EXPECT_FALSE(QFileInfo::exists(package.itemPath));
}

TEST_F(EffectArchives, WhatIsNoWholeArchiveWithADescriptionIsRefused) {
    const QByteArray sound = zipOf({{"d.xml", "<R><EFFECT NAME='a long enough name'/></R>"}});
    QByteArray damaged = sound;
    // One flipped bit leaves the length and the directory at the end intact, so the zip still
    // opens and the damage shows only when the description is read.
    damaged[50] = static_cast<char>(damaged[50] ^ 1);
    // Cutting 30 bytes takes the end record that a zip is recognised by. The last case is
    // well-formed XML, but its 70 << 20 blanks make it about 73 million bytes long.
    const std::pair<QByteArray, const char*> cases[] = {
        {"", "no zip"},
        {sound.chopped(30), "no zip"},
        {damaged, "no readable description"},
        {zipOf({{"a.png", pngOf({1, 1})}}), "no readable description"},
        {zipOf({{"d.xml", "<R><EFFECT>"}}), "no valid XML"},
        {zipOf({{"d.xml", "<R/>" + QByteArray(70 << 20, ' ')}}), "no readable description"}};
    for (const auto& [bytes, words] : cases)
        EXPECT_THAT(open(bytes).reason(), testing::HasSubstr(words));
}

} // namespace
} // namespace tessarine::level
