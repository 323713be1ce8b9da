/*
 * Tests for loading, querying and saving the resource base, and for the helpers that read video
 * sizes, remap model coordinates and choose texture sizes. The fixture writes a small XML base
 * into a temporary folder and is itself the object under test, so a test calls the inherited
 * methods directly and then looks at the loaded records. Nothing is parsed until a test calls
 * loadResourceBase, and messages to the user are gathered in a recorder rather than displayed. The
 * Ogg and model tests build their own input, as pages assembled with libogg and as rows in a
 * database.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/files/SaveLock.h"
#include "common/formats/models/ModelTables.h"
#include "common/formats/xml/XmlText.h"
#include "project/storage/resources/ModelTextureUVs.h"
#include "project/storage/resources/OgvHeaderReader.h"
#include "project/storage/resources/ProjectResources.h"
#include "project/storage/resources/TextureRules.h"
#include "tests/support/qt/Fakes.h"

#include <ogg/ogg.h>

#include <future>

namespace tessarine::level {
namespace {

using testing::ElementsAre;

class Resources : public testing::Test, public ProjectResources {
protected:
    // The folder member is constructed after the ProjectResources base, so the location can be set
    // only here in the body. The records are chosen as edge cases: image id 1 occurs twice, image
    // 2 has a source that climbs out of the folder, and the animation lists its frames in reverse.
    Resources() {
        resourceLocation = {folder / "res", "res"};
        folder.write("res/res.vova", R"(<resources max_int_id="9" valid_export="1">
            <containers><container nm="ui" ut="1" ts="1024"><ios ts="512"/></container></containers>
            <images>
                <img id="1" dir="ui/" src="a.png" bs="2" cx="5" cw="10" ch="20" px="3" p="2" hasmask="1">
                    <ios tm="4"/><shapes><shape r="0,0,1,1"/><shape v="1,2"/></shapes></img>
                <img id="2" cx="1" src="../../secret.png"/><img id="1" src="again.png"/></images>
            <animations><animation id="3" dir="fx/" nm="fire" frames_order="1, 0">
                <img src="0.png"/><img src="1.png" cw="7" ch="8"/></animation></animations>
            <fonts><fnt id="4" nm="main" fntid="0" koef="1.5"><locale name="ru" koef="0.9"/></fnt></fonts>
            <models><mdl id="5"><img src="skin.png" cw="64" bs="2" tx="2"/></mdl></models>
            <magicparticles><mparticle id="6"><mpimg src="p.png"/><mpcfg dir="fx/" src="p.ptc"/></mparticle></magicparticles>
            <sounds><snd id="7" src="a.ogg"><ios dyn="1"/></snd></sounds>
            <videos><video id="8" priority="2"><ios priority="0.5"/></video></videos>
            <files><sounds><snd id="7" nm="a.ogg"/></sounds></files></resources>)");
    }

    test::QtTemporaryFolder folder;
    test::RecordingPrompts prompts;
};

TEST_F(Resources, EveryKindIsReadAndARepeatedIdIsReported) {
    ASSERT_TRUE(loadResourceBase(prompts));
    EXPECT_THAT(prompts.texts(), ElementsAre("Double image id found for 1"));
    EXPECT_EQ(shownImagePath(1), folder / "res/ui/a.png");
    // Neither image file exists on disk, yet image 1 still gets a path; image 2 gets an empty one
    // because "../../" would leave the resource folder.
    EXPECT_EQ(shownImagePath(2), "");
    // An animation is represented by the first entry of frames_order, here index 1, so the path
    // and the height of 8 come from 1.png.
    EXPECT_EQ(shownImagePath(3), folder / "res/fx/fire/1.png");
    // The border is added on both sides: 10 + 2 * 2 = 14 and 20 + 2 * 2 = 24.
    EXPECT_THAT(*textureSizes(1), ElementsAre(QSize(14, 24)));
    EXPECT_EQ(imageGeometry(3)->height, 8);
    EXPECT_EQ(imageGeometry(5)->width, 64);
    // Id 7 belongs to a sound, which has no geometry.
    EXPECT_FALSE(imageGeometry(7));
    EXPECT_EQ(base.models[5].texture.tx, 0);
    EXPECT_EQ(base.particles[6].fileName(), "fx/p.ptc");
    EXPECT_EQ(base.fonts[4].koef["ru"], 0.9);
    // The list pairs a font's name with its fntid, not its resource id; the map below leads from
    // fntid 0 back to id 4.
    EXPECT_THAT(base.getFontsList(), ElementsAre("None=-1", "main=0"));
    EXPECT_EQ(base.getFontIdMap()[0], 4);
    // Image 2 is moved so that cx + px agrees with image 1: 5 + 3 - 1 = 7.
    base.alignImagePivot(1, 2);
    EXPECT_EQ(base.images[2].px, 7);

    // Platform values stay out until a platform is named. The file has not changed before the next
    // load, so the new platform name alone must be enough to defeat IfChanged.
    EXPECT_EQ(base.images[1].tm, -1);
    ASSERT_TRUE(loadResourceBase(prompts, Reload::IfChanged, "ios"));
    EXPECT_EQ(base.containers[0].textureSize, 512);
    EXPECT_TRUE(base.sounds[7].dyn);
    EXPECT_EQ(base.videos[8].priority, 0.5);
    XmlElement list("images");
    // The arguments 1, 3 and 8 come out as id, fid and hid. Attributes missing from the source are
    // written with their defaults, and the shapes survive the round trip.
    EXPECT_EQ(
        toXml(base.images[1].writeXml(list, 1, 3, 8), {.indent = -1, .declaration = false}),
        R"(<img fid="3" id="1" p="2" use="0" dir="ui/" src="a.png" nm="" bss="0" bs="2" cx="5" cy="0" cw="10" ch="20" )"
        R"(tx="0" ty="0" px="3" py="0" tm="4" rm="0" hasmask="1" hid="8">)"
        R"(<shapes><shape r="0,0,1,1"/><shape v="1,2"/></shapes></img>)");
}

TEST_F(Resources, DownloadablesAreWrittenUnlessTheBaseIsLocked) {
    Backups backups;
    folder.write("res2/res.dat", "abc");
    // The pack number is repeated on purpose: the first address is the one kept. Its ampersand
    // checks that escaping is undone on reading.
    base.setDownloadables({"2", "2"}, {"http://a/?x&y", "second"});
    ASSERT_TRUE(saveDownloadables(prompts, backups, {}));
    // The hash and size are taken from res2/res.dat, whose three bytes are "abc".
    EXPECT_TRUE(folder.read("res/res.vova").contains(R"(p="2" md5="900150983cd24fb0d6963f7d28e17f72" fsize="3")"));
    ASSERT_TRUE(loadResourceBase(prompts));
    EXPECT_EQ(base.packs[2].url, "http://a/?x&y");
    EXPECT_EQ(base.images.size(), 2);

    // A file named "locked" beside the res folder is enough to make saving refuse.
    folder.write("locked", "");
    EXPECT_FALSE(saveDownloadables(prompts, backups, {}));
    EXPECT_TRUE(prompts.said("Project resources base is locked!"));
}

TEST_F(Resources, DownloadablesAreAddedToWhatAssetComposerSavesMeanwhile) {
    Backups backups;
    base.setDownloadables({"2"}, {"http://a"});
    // The lock is held before the save starts, so the other writer's content is in place by the
    // time the save can read the base, however the threads are scheduled. It must be released
    // before get(), which would otherwise wait on a save that is itself waiting for the lock.
    auto theirs = std::make_unique<SaveLock>(toPath(resourceBaseFile()));
    auto saved = std::async(std::launch::async, [&] { return saveDownloadables(prompts, backups, {}); });
    folder.write("res/res.vova", "<resources own='theirs'/>");
    theirs.reset();
    EXPECT_TRUE(saved.get());
    EXPECT_TRUE(folder.read("res/res.vova").contains("theirs") && folder.read("res/res.vova").contains("http://a"));
}

TEST_F(Resources, ATextBringsItsImagesAndTheVoicesOfAllLanguages) {
    shownLanguage = "ru";
    ASSERT_TRUE(setTextBaseFile(folder.write("words.xml", R"(<p iid="2"><ts><t iid="1" n="hi" rid="1,2" tps=",3">
        <l n="en" r="7"><c n="0" v="Hello"/></l><l n="ru" r="8,9"><c n="0" v="Привет"/></l></t></ts></p>)"),
                                folder.path(), prompts));
    EXPECT_THAT(textAttachments(1).images, ElementsAre(1, 2));
    // Voices are merged across languages, 7 from "en" and 8, 9 from "ru", while the text itself
    // follows shownLanguage.
    EXPECT_THAT(textAttachments(1).sounds, ElementsAre(7, 8, 9));
    EXPECT_EQ(texts.texts[1].text, "Привет");

    EXPECT_FALSE(setTextBaseFile(folder.write("broken.xml", "<p"), folder.path(), prompts));
    // A failed load leaves the earlier text base selected.
    EXPECT_EQ(textLocation.baseName, "words");
}

// Wraps one packet in a page of its own; flush forces the page out however small the packet is.
// The page points into memory owned by the stream, so its bytes are copied before the stream is
// cleared.
QByteArray oggPage(int serial, QByteArray packetBytes, bool first) {
    ogg_stream_state stream{};
    ogg_stream_init(&stream, serial);
    // libogg marks a page as the beginning of a stream while this field is 0, so presetting 1
    // yields a continuation page.
    stream.b_o_s = first ? 0 : 1;
    ogg_packet packet{.packet = reinterpret_cast<unsigned char*>(packetBytes.data()), .bytes = packetBytes.size()};
    ogg_stream_packetin(&stream, &packet);
    ogg_page page{};
    ogg_stream_flush(&stream, &page);
    const QByteArray bytes = QByteArray(reinterpret_cast<char*>(page.header), static_cast<int>(page.header_len)) +
                             QByteArray(reinterpret_cast<char*>(page.body), static_cast<int>(page.body_len));
    ogg_stream_clear(&stream);
    return bytes;
}

TEST_F(Resources, AVideoGivesItsCodedSize) {
    // 21 by 16 blocks that hold a picture of 330 by 250.
    const QByteArray header = QByteArray::fromHex(
        "807468656f7261 030201 0015 0010 00014a 0000fa 00 00 00000019 00000001 000001 000001 00 000000 00c0");
    const QByteArray sound = oggPage(1, "\1vorbis", true);
    const QByteArray video = oggPage(2, header, true);
    const QByteArray data = oggPage(2, "data", false);
    // The result is the coded size, 21 * 16 = 336 by 16 * 16 = 256, not the picture size. The
    // sound page comes first to show that another stream is skipped, and the extension matches in
    // capitals too.
    EXPECT_EQ(getVideoSize(folder.write("a.OGV", sound + video + data), prompts), QSize(336, 256));
    // Another extension gives an invalid size without a message, even though the content is a
    // readable video.
    EXPECT_FALSE(getVideoSize(folder.write("a.mp4", video + data), prompts).isValid());
    EXPECT_TRUE(prompts.shown.empty());
    // Three failures, each reported once: an empty file, a video header with no page after it, and
    // a file without a video stream.
    for (const QByteArray& broken : {QByteArray(), video, QByteArray(sound + data)})
        EXPECT_FALSE(getVideoSize(folder.write("b.ogv", broken), prompts).isValid());
    EXPECT_EQ(prompts.texts().filter("File not processed correctly!").size(), 3);
}

TEST_F(Resources, OnlyTheModelsOwnCoordinatesMoveIntoTheAtlas) {
    Result<sql::Database> database = openViewerDatabase(toPath(folder.path()));
    // Both points start at (1, 1), but SurfaceUVs links just the first to the model with resource
    // id 5.
    ASSERT_TRUE(
        database->execute("INSERT INTO Model VALUES (1, 5, '', 0, 0, 0); INSERT INTO Mesh VALUES (1, 1, '', 1);"
                          "INSERT INTO Surface VALUES (1, 1, 0, '', 0); INSERT INTO SurfaceUVs VALUES (1, 1, 1);"
                          "INSERT INTO UVs VALUES (1, 1, 1), (2, 1, 1)"));
    ImageResourceInfo texture;
    texture.cw = 32;
    texture.tx = texture.ty = 64;
    // For x, (64 + 1 * 32) / 128 = 0.75. No height is set, so y keeps its scale and is only
    // shifted: 1 + 64 / 256 = 1.25. The unlinked point stays at (1, 1).
    ASSERT_TRUE(updateModelTextureUVs(*database, 5, texture, {128, 256}));
    {
        // The enclosing scope ends this partly read query before the table is dropped below, since
        // an open reader can make a drop fail.
        auto asExpected =
            database->prepare("SELECT count(*) FROM UVs WHERE (UVsID, X, Y) IN (VALUES (1, 0.75, 1.25), (2, 1, 1))");
        ASSERT_TRUE(asExpected && asExpected->next());
        EXPECT_EQ(asExpected->integer(0), 2);
    }

    ASSERT_TRUE(database->execute("DROP TABLE SurfaceUVs"));
    EXPECT_FALSE(updateModelTextureUVs(*database, 5, texture, {128, 256}));
}

TEST(TextureRules, ASideGrowsToAPowerOfTwoUpTo2048) {
    EXPECT_EQ(getTextureSize({300, 100}), QSize(512, 128));
    // 2049 is capped at 2048 instead of growing to 4096, whereas 4096 by 3000 comes back
    // unchanged. Zero and negative sides become 1.
    EXPECT_EQ(getTextureSize({2049, 1}), QSize(2048, 1));
    EXPECT_EQ(getTextureSize({4096, 3000}), QSize(4096, 3000));
    EXPECT_EQ(getTextureSize({0, -5}), QSize(1, 1));
}

} // namespace
} // namespace tessarine::level
