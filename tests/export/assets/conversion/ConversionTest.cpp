/*
 * Converts a small picture, and once a sound, in a temporary folder and checks which files remain,
 * what they are called and what they hold. The Conversion fixture writes the picture and lists it
 * in textures; convert() hands both to a fresh TextureConverter, and the new names come back in
 * that same list. FakeTools answers for the encoders where the requested formats or a failure
 * matter, SystemToolRunner where the written bytes count. Tests that loop call SetUp() again when
 * they need the untouched picture.
 */
#include "tests/support/qt/QtTesting.h"

#include "common/environment/Scripts.h"
#include "export/assets/conversion/TextureConverter.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/qt/Fakes.h"

#include <QImage>
#include <QProcess>
#include <QtEndian>

namespace tessarine::exporting {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;
using testing::HasSubstr;

/// Stands for every encoder: notes the format it was asked for and writes the file that "-o" names.
struct FakeTools : ToolRunner {
    QStringList formats;
    ToolOutcome::End end = ToolOutcome::End::Succeeded;
    QByteArray result = "encoded";

    [[nodiscard]] QString locate(const QString& path) const override { return path; }
    ToolOutcome run(const ProcessCall& call, std::chrono::milliseconds) override {
        // Takes the argument that follows the option. An absent option has index -1 and would
        // yield the first argument, which is why the next line asks for "-f" before reading it.
        const auto valueOf = [&](const char* option) { return call.arguments[call.arguments.indexOf(option) + 1]; };
        formats << (call.arguments.contains("-f") ? valueOf("-f") : "jxr" + valueOf("-q"));
        // An empty result writes no file while run() can still report success, like a tool that
        // ends well without output.
        if (!result.isEmpty())
            std::ignore = writeFile(valueOf("-o"), result);
        return {end};
    }
};

struct Conversion : testing::Test {
    /// One texture in pack 2: half transparent red, half blue.
    void SetUp() override {
        // Removing the folder first lets a test call this again midway: converted files vanish and
        // the list is back to one entry.
        ASSERT_TRUE(removeFolder(folder / "imgs2") && makeFolder(folder / "imgs2"));
        QImage picture(32, 16, QImage::Format_ARGB32);
        for (int i = 0; i < 32 * 16; ++i)
            picture.setPixel(i % 32, i / 32, i % 32 < 16 ? qRgba(255, 0, 0, 0) : qRgba(0, 0, 255, 200));
        ASSERT_TRUE(picture.save(folder / "imgs2/a.b.png"));
        textures = {{"a.b.png", 2}};
    }

    Status convert(ToolRunner& tools, int platform, int quality, int optimization, bool pvr = true) {
        Encoders encoders(tools, 10min);
        return TextureConverter({folder / "imgs", platform, quality, optimization, pvr, -1, corrosion}, encoders,
                                progress, [this](const QString& text) { notices << text; })
            .transformTextures(textures);
    }

    test::QtTemporaryFolder folder;
    std::vector<ExportTexture> textures;
    ColorCorrosion corrosion = ColorCorrosion::Off;
    test::RecordingProgress progress;
    SystemToolRunner realTools{progress};
    QStringList notices;
};

// formats lists the encoder runs in order, with an empty text for none. Platform 2 with quality 1
// and optimization 1 takes three: PVRTC1_4_RGB for the colours, r8 for the alpha, then JPEG XR at
// 39 for that alpha file.
TEST_F(Conversion, LeavesExactlyTheFilesThatTheTextureNames) {
    struct Case {
        int platform, quality, optimization;
        bool pvr;
        const char *name, *alpha, *formats;
    };
    for (const Case& c : {Case{2, 0, 0, true, "a.b.png", "", ""},
                          {2, 1, 0, false, "a.b.jpg", "a.b_a.png", ""},
                          {2, 0, 1, true, "a.b.jxr", "", "r8g8b8a8 jxr39"},
                          {2, 1, 1, true, "a.b.pvr", "a.b_a.jxr", "PVRTC1_4_RGB r8 jxr39"},
                          {2, 1, 1, false, "a.b.png", "a.b_a.png", ""},
                          {2, 2, 1, true, "a.b.pvr", "", "PVRTC1_4"},
                          {1, 2, 0, true, "a.b.etc1", "a.b_a.png", "ETC1"},
                          {3, 1, 1, true, "a.b.bc3", "", "BC3"},
                          {8, 0, 1, true, "a.b.pvr_8888", "", "r8g8b8a8"},
                          {8, 3, 1, true, "a.b.pvr_8888", "", "r8g8b8a8"},
                          {6, 1, 1, false, "a.b.jxr", "", "jxr15"}}) {
        SCOPED_TRACE(testing::Message() << c.platform << " q" << c.quality << " o" << c.optimization);
        SetUp();
        FakeTools tools;
        ASSERT_TRUE(convert(tools, c.platform, c.quality, c.optimization, c.pvr));
        EXPECT_EQ(textures[0].name, c.name);
        EXPECT_EQ(textures[0].alphaName, c.alpha);
        EXPECT_EQ(tools.formats.join(' '), c.formats);
        // Without an alpha file the second path is just "imgs2/", the folder itself, which exists.
        // The count below then catches a source or intermediate file left behind.
        EXPECT_TRUE(folder.exists("imgs2/" + textures[0].name) && folder.exists("imgs2/" + textures[0].alphaName));
        EXPECT_EQ(folder.files().size(), *c.alpha ? 2U : 1U);
    }
}

TEST_F(Conversion, AFailedEncoderLeavesTheSourceAndItsName) {
    using End = ToolOutcome::End;
    for (const int platform : {3, 6}) {
        // Two runs end badly after writing half a file, the third claims success and writes
        // nothing. None may leave a partial file or a new name.
        for (const auto& [end, result] :
             {std::pair{End::Failed, "half"}, {End::TimedOut, "half"}, {End::Succeeded, ""}}) {
            FakeTools tools;
            tools.end = end;
            tools.result = result;
            EXPECT_THAT(convert(tools, platform, 1, 1).reason(), HasSubstr("a.b.png"));
            EXPECT_EQ(textures[0].name, "a.b.png");
            EXPECT_THAT(folder.files(), ElementsAre("imgs2/a.b.png"));
        }
    }
}

TEST_F(Conversion, UnknownAndUnsupportedSettingsConvertNothing) {
    FakeTools tools;
    // notices gathers over all three calls, so the single entry expected below also shows that
    // platform 10 and quality 4 are refused without a notice.
    EXPECT_FALSE(convert(tools, 10, 0, 0));
    EXPECT_FALSE(convert(tools, 2, 4, 0));
    EXPECT_TRUE(convert(tools, 5, 1, 1));
    EXPECT_THAT(notices, ElementsAre("This compression settings may be not supported by this platform"));
    EXPECT_THAT(folder.files(), ElementsAre("imgs2/a.b.png"));
}

TEST_F(Conversion, APictureThatBecomesJpegNeverReplacesItsNamesake) {
    folder.write("imgs2/a.b.jpg", "another picture");
    textures.push_back({"a.b.jpg", 2});
    EXPECT_THAT(convert(realTools, 2, 1, 0).reason(), HasSubstr("a.b.jpg"));
    EXPECT_EQ(folder.read("imgs2/a.b.jpg"), "another picture");
}

TEST_F(Conversion, TwoPicturesNeverShareOneEncodedFile) {
    // Encoding swaps the extension for .jxr, so a.b.png and its namesake would both end as
    // a.b.jxr.
    for (const auto& [platform, namesake] : {std::pair{6, "a.b.jpg"}, {4, "a.b.bmp"}}) {
        SetUp();
        folder.write(QString("imgs2/") + namesake, "another picture");
        textures.push_back({namesake, 2});
        FakeTools tools;
        EXPECT_THAT(convert(tools, platform, 0, 1).reason(), HasSubstr(namesake + std::string(" would become")));
    }
}

TEST_F(Conversion, AnAlphaFileNeverReplacesAPictureOfItsName) {
    folder.write("imgs2/a.b_a.png", "another picture");
    textures.push_back({"a.b_a.png", 2});
    for (const int optimization : {0, 1})
        EXPECT_THAT(convert(realTools, 2, 1, optimization, false).reason(), HasSubstr("a.b_a.png, which is another"));
    EXPECT_EQ(folder.read("imgs2/a.b_a.png"), "another picture");
}

// Column 0 has alpha 0 and becomes opaque grey 127; column 20 keeps its full blue, with its alpha
// of 200 as the grey value in the second file. PNG loses nothing, so the values can be compared
// exactly.
TEST_F(Conversion, TheAlphaSplitGivesAGreyFileAndNeutralHoles) {
    ASSERT_TRUE(convert(realTools, 2, 1, 1, false));
    const QImage colour(folder / "imgs2/a.b.png");
    const QImage alpha(folder / "imgs2/a.b_a.png");
    EXPECT_EQ(colour.pixel(0, 0), qRgb(127, 127, 127));
    EXPECT_EQ(colour.pixel(20, 0), qRgb(0, 0, 255));
    EXPECT_EQ(alpha.format(), QImage::Format_Grayscale8);
    EXPECT_EQ(qGray(alpha.pixel(20, 0)), 200);
}

TEST_F(Conversion, ColoursThatWereSpreadAgainstFringesSurviveTheAlphaSplit) {
    corrosion = ColorCorrosion::On;
    ASSERT_TRUE(convert(realTools, 2, 1, 1, false));
    const QImage colour(folder / "imgs2/a.b.png");
    // The blue half starts at column 16 and spreads three columns into the transparent one: 15, 14
    // and 13 are blue, 12 gets the neutral grey.
    EXPECT_EQ(colour.pixel(13, 5), qRgb(0, 0, 255));
    EXPECT_EQ(colour.pixel(12, 5), qRgb(127, 127, 127));
}

TEST_F(Conversion, TheShippedEncodersWriteBc3AndJpegXrAndNameWhatTheyLack) {
    ASSERT_TRUE(convert(realTools, 3, 1, 1));
    const QByteArray bc3 = folder.read("imgs2/a.b.bc3");
    // BC3 stores 4x4 pixels in 16 bytes, one byte per pixel, so 32x16 gives 512 bytes after a
    // header of 52. The width stands at offset 28.
    ASSERT_EQ(bc3.size(), 52 + 32 * 16);
    EXPECT_EQ(qFromLittleEndian<qint32>(bc3.constData() + 28), 32);

    for (const int platform : {6, 4}) {
        SetUp();
        ASSERT_EQ(convert(realTools, platform, 0, 1).reason(), "");
        EXPECT_TRUE(folder.read("imgs2/a.b.jxr").startsWith("II\xBC"));
        // On Linux it comes with the encoder. Tessarine for Windows brings only that.
        const QString decoder = realTools.locate("JxrDecApp");
        if (decoder.isEmpty())
            continue;
        ASSERT_EQ(QProcess::execute(decoder,
                                    {"-i", folder / "imgs2/a.b.jxr", "-o", folder / "back.bmp", "-c", "22", "-a", "2"}),
                  0);
        // The pixel lies well inside the blue half. The encoding is lossy, hence bounds and not
        // exact values.
        const QRgb pixel = QImage(folder / "back.bmp").pixel(28, 8);
        EXPECT_GT(qBlue(pixel), 200) << platform;
        EXPECT_LT(qRed(pixel), 50) << platform;
    }
    SetUp();
    Encoders encoders(realTools, 10min);
    ASSERT_TRUE(encoders.convertUsingPVRTool(folder / "imgs2/a.b.png", folder / "a.pvr_a8", {"-f", "r8"}));
    EXPECT_EQ(encoders.convertToJXRMobile(folder / "a.pvr_a8", folder / "a.jxr").reason(), "");
    EXPECT_THAT(convert(realTools, 2, 2, 1).reason(), HasSubstr("needs PVRTexToolCL of Imagination Technologies"));
}

TEST_F(Conversion, AnOggSoundBecomesMp3UnderItsOwnNameOrStaysAsItWas) {
    const QString sound = fromPath(test::sourceFolder() / "samples/Arcade/art/sounds/pop.ogg");
    ASSERT_TRUE(copyFile(sound, folder / "a.ogg"));
    folder.write("a.mp3", "another sound");
    Encoders encoders(realTools, 10min);

    // The result keeps the name a.ogg but holds MP3 data, as the ID3 mark at its start shows. The
    // a.mp3 beside it belongs to another sound and must not serve as the place for the output.
    ASSERT_TRUE(encoders.convertToMP3Implicitly(folder / "a.ogg"));
    EXPECT_THAT(encoders.convertToMP3Implicitly(folder.write("bad.ogg", "junk")).reason(), HasSubstr("bad.ogg"));

    EXPECT_TRUE(folder.read("a.ogg").startsWith("ID3"));
    EXPECT_EQ(folder.read("a.mp3"), "another sound");
    EXPECT_THAT(folder.files(), ElementsAre("a.mp3", "a.ogg", "bad.ogg", "imgs2/a.b.png"));
}

TEST_F(Conversion, ARunningToolEndsOnCancelAndAtItsTimeLimit) {
    const ProcessCall slow =
        *kProgramSuffix ? ProcessCall{"ping", {"-n", "600", "127.0.0.1"}} : ProcessCall{"sleep", {"600"}};
    EXPECT_EQ(realTools.run(slow, 0ms).end, ToolOutcome::End::TimedOut);
    // This follows the time limit check because the cancel stays set. With 20 minutes allowed, the
    // cancel is what has to end the second run.
    progress.cancelAfter = 0;
    EXPECT_EQ(realTools.run(slow, 20min).end, ToolOutcome::End::Cancelled);
}

} // namespace
} // namespace tessarine::exporting
