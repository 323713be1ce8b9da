/*
 * Plays small clips, made with ffmpeg or damaged on purpose, through the video object and the
 * Theora decoder, and checks picture, sound, end and errors. The fixture writes a clip into the
 * rig's project, loads a screen around it and lets time pass with step(). What is seen is read
 * from the texture of the first drawn batch; how it ended is read from object 9, which goes from
 * "waiting" to "over" or "failed". Many checks rest on one timeline: red until 480 ms, blue until
 * 1000 ms, then the end.
 */
#include "common/formats/LittleEndian.h"
#include "tests/support/media/TestFiles.h"
#include "tests/support/viewer/Revisit.h"
#include "viewer/media/video/VideoRoom.h"
#include "viewer/media/video/theora/HCTheoraVideo.h"
#include "viewer/widgets/video/GVideo.h"

#include <gmock/gmock.h>

#include <cstdlib>

namespace tessarine::viewer {
namespace {

using testing::HasSubstr;

constexpr const char* kTheora = "-c:v libtheora -c:a libvorbis -f ogg";
// A key frame comes at least every five pictures, which is every 0.2 s at 25 frames, so playing
// can start close to any saved position.
constexpr const char* kWindowsMedia = "-c:v wmv2 -g 5 -c:a wmav2 -f asf";

// The output file has no extension, so the arguments must name the container with -f. The bytes
// are read before the folder goes out of scope.
std::string runFfmpeg(const std::string& arguments) {
    const test::TemporaryFolder folder;
    const std::string command = "ffmpeg -v error -nostdin " + arguments + " \"" + (folder / "clip").string() + "\"";
    EXPECT_EQ(std::system(command.c_str()), 0);
    return folder.read("clip");
}

/// A second of pictures at 25 frames, the first half red and the second blue, with a tone.
std::string makeClip(const std::string& format, const std::string& firstColour = "red",
                     const std::string& size = "64x48", const std::string& sound = "sine=d=1") {
    // Clips are kept for the whole run of the program, since the same few are used again and
    // again. Whatever shapes the clip must be part of the key, or two different clips would share
    // an entry.
    static std::map<std::string, std::string> made;
    std::string& bytes = made[format + firstColour + size + sound];
    if (bytes.empty()) {
        // At 25 frames a second, 0.48 s gives 12 red pictures and 0.52 s gives 13 blue ones.
        bytes = runFfmpeg("-filter_complex \"color=" + firstColour + ":" + size + ":d=0.48[a];color=blue:" + size +
                          ":d=0.52[b];[a][b]concat,format=yuv420p;" + sound + "\" " + format);
    }
    return bytes;
}

class Video : public testing::Test {
protected:
    // The file is written before the screen is loaded, because a video may open it at once. Object
    // 9 is told "over" at the end and "failed" on an error, so "waiting" means that neither has
    // happened.
    GVideo& load(const std::string& file, const std::string& bytes, const std::string& attributes = R"(state="play")") {
        rig.project.write(file, bytes);
        rig.load(R"(<obj id="1" type="video" x="10" y="20" w="320" h="240" file=")" + file + "\" " + attributes +
                 R"(><nst obj="9" st="over"/><nstErr obj="9" st="failed"/></obj>
                 <obj id="9" type="machine"><st id="waiting"/><st id="over"/><st id="failed"/></obj>
                 <obj id="8" type="store"/>)");
        return rig.object<GVideo>(1);
    }
    // Throws when nothing has been drawn, so shown() looks for an empty batch list first.
    IGColor pixel() {
        return test::colorAt(rig.media.device.textures.at(rig.media.device.batches.at(0).texture), 30, 20);
    }
    std::string shown() {
        if (rig.media.device.batches.empty())
            return "nothing";
        // The codecs lose some colour, so the limits leave a margin. A mixture of both colours
        // passes neither test and gives "other".
        return pixel().r > 240 && pixel().b < 15 ? "red" : (pixel().b > 240 && pixel().r < 15 ? "blue" : "other");
    }

    test::SceneRig rig;
};

// Runs each test with both players: true stands for Theora and false for Windows Media.
class EitherPlayer : public Video, public testing::WithParamInterface<bool> {
protected:
    GVideo& play() { return GetParam() ? load("a.ogv", makeClip(kTheora)) : load("a.wmv", makeClip(kWindowsMedia)); }
};
INSTANTIATE_TEST_SUITE_P(Video, EitherPlayer, testing::Bool(),
                         [](const auto& theora) { return theora.param ? "Theora" : "WindowsMedia"; });

TEST_P(EitherPlayer, PlaysPausesAndReportsTheEndEvenAfterASuspension) {
    GVideo& video = play();
    rig.step(200);
    EXPECT_EQ(shown(), "red");
    // Theora is drawn at the clip's own size less two pixels each way, so 64x48 becomes 62x46.
    // Windows Media is stretched to the size of the object.
    EXPECT_EQ(rig.media.drawnImages().at(0).bounds, GetParam() ? (GRectf{10, 20, 62, 46}) : (GRectf{10, 20, 320, 240}));

    video.state("pause");
    rig.step(1500);
    video.state("resume");
    // The clip has played 200 ms. The 1500 ms that follow must not count, so 700 ms more lead to
    // 900 ms, which is blue, and another 300 ms pass the end at 1000 ms.
    video.sayToAll(Broadcast::Pause);
    rig.step(1500);
    EXPECT_EQ(shown(), "red");
    video.sayToAll(Broadcast::Resume);
    rig.step(700);
    EXPECT_EQ(shown(), "blue");
    EXPECT_EQ(rig.stateOf(9), "waiting");

    rig.step(300);
    EXPECT_EQ(rig.stateOf(9), "over");
    EXPECT_EQ(shown(), "nothing");
}

TEST_P(EitherPlayer, PlaysOnceMoreWhenAButtonShowsItAfterItsEnd) {
    GVideo& video = play();
    // It goes on where it was hidden.
    for (const auto& [played, colour] : {std::pair{2000, "red"}, {700, "blue"}, {2000, "red"}}) {
        rig.step(played);
        video.giveAndInit("vis", "0");
        rig.step(500);
        video.giveAndInit("vis", "1");
        rig.step(100);
        EXPECT_EQ(shown(), colour) << played;
    }
    rig.step(2000);
    ASSERT_TRUE(test::visit(rig, test::SceneRig::kOtherScreenId));
    video.giveAndInit("vis", "1");
    video.state("play");
    rig.step(100);
    EXPECT_TRUE(rig.media.sounds.heard().empty()) << "it is not seen there";
}

TEST_P(EitherPlayer, CoversWhatLiesBelowOnlyWhileItIsSeen) {
    GVideo& video = play();
    for (const bool isSeen : {true, false}) {
        rig.step(200);
        EXPECT_EQ(video.hitTest({5, 5}), isSeen);
        // The two players differ here: after its end a Theora clip still takes input, although it
        // no longer covers anything.
        EXPECT_EQ(video.takesInput(), isSeen || GetParam());
        rig.step(2000);
    }
    for (const bool leaves : {true, false}) {
        video.state("play");
        rig.step(200);
        EXPECT_TRUE(video.hitTest({5, 5}));
        if (leaves)
            video.sayToAll(Broadcast::Leave);
        else
            video.state("stop");
        // Pausing and resuming may only continue a clip that is running. After a leave or a stop
        // the pair must not bring it back.
        video.state("pause");
        video.state("resume");
        EXPECT_FALSE(video.hitTest({5, 5})) << leaves;
    }
}

TEST_P(EitherPlayer, AClipThatWasPausedBeforeTheGameStaysPaused) {
    GVideo& video = play();
    rig.step(200);
    video.state("pause");
    video.sayToAll(Broadcast::Pause);
    video.sayToAll(Broadcast::Resume);
    // This is longer than the whole clip, so a resume that undid the clip's own pause would show
    // here as an end.
    rig.step(1500);
    EXPECT_EQ(shown(), "red");
    EXPECT_EQ(rig.stateOf(9), "waiting");
}

TEST_P(EitherPlayer, GoesOnWhenTheWindowIsLeftRightAfterAPurchase) {
    play();
    // The store must be in this state before the game is paused. If the clip then stayed paused
    // after the resume, object 9 would still be waiting after 2000 ms.
    rig.object(8).state("cooldown");
    rig.game().onPause();
    rig.game().onResume(false);
    rig.step(2000);
    EXPECT_EQ(rig.stateOf(9), "over");
}

TEST_P(EitherPlayer, LeavingTheScreenStopsItAndFreesItsTexture) {
    GVideo& video = play();
    rig.step(100);
    video.sayToAll(Broadcast::Leave);
    // The time passes the clip's end on purpose: a clip that was left must not run its end action
    // later.
    rig.step(2000);
    EXPECT_TRUE(rig.media.device.textures.empty());
    EXPECT_EQ(rig.stateOf(9), "waiting");
}

TEST_P(EitherPlayer, AKeptOneEndsOnce) {
    GVideo& video = GetParam() ? load("a.ogv", makeClip(kTheora), R"(state="play" memo="1")")
                               : load("a.wmv", makeClip(kWindowsMedia), R"(state="play" memo="1")");
    rig.step(300);
    // The first visit stops at 300 ms, so the clip ends during the second. Each revisit puts
    // object 9 back to "waiting", and on the third it stays there because the ended clip does not
    // play again, though its state is still Play.
    for (const char* end : {"over", "waiting"}) {
        ASSERT_TRUE(revisit(rig));
        rig.step(2000);
        EXPECT_EQ(rig.stateOf(9), end);
    }
    EXPECT_TRUE(video.is(GVideo::State::Play));
}

TEST_F(Video, AKeptOneGoesOnAsItWasLeft) {
    // Each case gives the attributes, the states told 100 ms apart, and then the state of the clip
    // and of object 9 after a revisit. A paused clip comes back as "first", holding still, while
    // one that was resumed comes back as "play" and reaches its end.
    const std::tuple<const char*, std::vector<const char*>, const char*, const char*> cases[] = {
        {"", {}, "idle", "waiting"},
        {"", {"play"}, "play", "over"},
        {R"(state="first")", {"play"}, "play", "over"},
        {R"(state="first")", {"play", "pause", "resume"}, "play", "over"},
        {R"(state="play")", {"pause"}, "first", "waiting"},
        {R"(state="play")", {"stop"}, "stop", "waiting"},
    };
    for (const auto& [attributes, told, state, end] : cases) {
        test::SceneRig scene;
        scene.project.write("a.ogv", makeClip(kTheora));
        scene.load(formatText(R"(<obj id="1" type="video" file="a.ogv" memo="1" %s><nst obj="9" st="over"/></obj>
                   <obj id="9" type="machine"><st id="waiting"/><st id="over"/></obj>)",
                              attributes));
        for (const char* each : told) {
            scene.step(100);
            scene.object(1).state(each);
        }
        scene.step(100);
        ASSERT_TRUE(revisit(scene));
        scene.step(2000);
        EXPECT_EQ(scene.stateOf(1) + ' ' + scene.stateOf(9), std::string(state) + ' ' + end)
            << attributes << testing::PrintToString(told);
    }
}

TEST_F(Video, AFullBarPlaysAFilmOnce) {
    rig.project.write("a.ogv", makeClip(kTheora));
    rig.load(
        R"(<obj id="9" type="options"/><obj id="1" type="progress" maxVal="1" level="stars"><stEnd obj="2" st="play"/></obj>
        <obj id="2" type="video" file="a.ogv"><nst obj="3" st="inc"/></obj><obj id="3" type="counter" max="9" level="coins"/>)");
    // One step fills the bar, whose end action plays the film, and the film's end raises the
    // counter. On later visits the bar is still full, so a counter above 1 would mean that it had
    // started the film again.
    rig.object(1).state("next");
    for (int visits = 0; visits < 3; ++visits) {
        rig.step(3000);
        EXPECT_EQ(rig.object(3).getParam("val"), "1") << visits;
        ASSERT_TRUE(visits < 1 ? revisit(rig) : rig.start());
    }
}

TEST_P(EitherPlayer, AFileThatIsNoVideoIsReportedAndShowsNothing) {
    load(GetParam() ? "a.ogv" : "a.wmv", std::string(20'000, 'x'));
    rig.step(100);
    EXPECT_EQ(shown(), "nothing");
    EXPECT_THAT(rig.log.errors, HasSubstr("::play"));
    EXPECT_EQ(rig.stateOf(9), "failed") << "a game may be waiting for the end";
}

TEST_F(Video, AGameThatKnowsNoErrorGoesOnAsAtTheEnd) {
    // Without an error action the ordinary end action runs instead, so a game does not wait
    // forever. With repeat="0" the clip loops and has no end to report, and with state="first"
    // nothing is reported until the clip is told to go on.
    const std::tuple<const char*, const char*, const char*> cases[] = {
        {"a.ogv", R"(state="play")", "over"},        {"a.wmv", R"(state="play")", "over"},
        {"gone.ogv", R"(state="play")", "over"},     {"gone.ogv", R"(state="play" video="7")", "over"},
        {"", R"(state="play" video="0")", "over"},   {"gone.ogv", R"(state="play" repeat="0")", "waiting"},
        {"gone.ogv", R"(state="first")", "waiting"}, {"a.ogv", R"(state="first")", "waiting"},
    };
    for (const auto& [file, attributes, expected] : cases) {
        test::SceneRig scene;
        scene.project.write("a.ogv", "damaged");
        scene.project.write("a.wmv", "damaged");
        scene.load(formatText(R"(<obj id="1" type="video" file="%s" %s><nst obj="9" st="over"/></obj>
                   <obj id="9" type="machine"><st id="waiting"/><st id="over"/></obj>)",
                              file, attributes));
        scene.step(100);
        EXPECT_EQ(scene.stateOf(9), expected) << file << attributes;
        // The view makes this a comparison of the text; two plain pointers would be compared by
        // address.
        if (attributes == std::string_view(R"(state="first")")) {
            scene.object(1).state("resume");
            scene.step(100);
            EXPECT_EQ(scene.stateOf(9), "over") << "it was to go on";
        }
    }
}

TEST_P(EitherPlayer, OpensOnlyWhileOthersLeaveItRoom) {
    // The room is held until reset(), which the optional allows in the middle of the test. While
    // it is taken the clip fails to open; afterwards the same object can play without being loaded
    // again.
    std::optional<VideoRoom> others(std::in_place);
    ASSERT_TRUE(others->take(8192, 8192));
    GVideo& video = play();
    rig.step(100);
    EXPECT_EQ(rig.stateOf(9), "failed");
    others.reset();
    video.state("play");
    rig.step(200);
    EXPECT_EQ(shown(), "red");
}

TEST_F(Video, TheoraHoldsItsFirstFrameLoopsAndTakesItsOpacityFromASecondClip) {
    rig.project.write("alpha.ogv", makeClip(kTheora, "gray"));
    GVideo& video = load("a.ogv", makeClip(kTheora), R"(state="first" repeat="0" fileA="alpha.ogv")");
    // A playing clip would be blue by now, so red proves that the first frame is held.
    rig.step(700);
    EXPECT_EQ(shown(), "red");
    // The brightness of the second clip becomes the opacity, and gray is half of 255.
    EXPECT_NEAR(pixel().a, 128, 4);

    video.init();
    video.state("play");
    // The loop takes 1000 ms, so steps of 710 ms fall at 710, 420, 130 and 840 ms of a round.
    for (const char* colour : {"blue", "red", "red", "blue"}) {
        rig.step(710);
        EXPECT_EQ(shown(), colour);
    }
    EXPECT_EQ(rig.stateOf(9), "waiting");
}

TEST_F(Video, WhatASmallerOpacityClipDoesNotCoverIsCutAway) {
    rig.project.write("alpha.ogv", makeClip(kTheora, "gray", "16x16"));
    load("a.ogv", makeClip(kTheora), R"(state="first" fileA="alpha.ogv")");
    rig.step(100);
    // The opacity clip covers 16x16 pixels, and the pixel looked at is at 30, 20.
    EXPECT_EQ(pixel().a, 0);
}

TEST_F(Video, TheoraShowsNothingBesideAPictureThatFillsNoWholeBlocks) {
    // Theora codes whole blocks of 16 pixels, so this picture is stored as 64x48. The padding must
    // not be drawn.
    load("a.ogv", makeClip(kTheora, "red", "50x36"));
    rig.step(100);
    EXPECT_EQ(rig.media.drawnImages().at(0).bounds, (GRectf{10, 20, 50, 36}));
}

TEST_F(Video, TheoraKeepsPaceWithItsSound) {
    load("a.ogv", makeClip(kTheora), R"(state="play" snd="4")");
    auto& sound = rig.media.sounds.played.at(0);
    // The position of the sound leads the picture. Held at 100 ms, the clip stays red however much
    // time passes, and at 700 ms it turns blue. Back at 0 the sound no longer holds it, and it
    // runs on by the clock to its end.
    sound.position = 100;
    rig.step(2000);
    EXPECT_EQ(shown(), "red");
    sound.position = 700;
    rig.step(200);
    EXPECT_EQ(shown(), "blue");
    sound.position = 0;
    rig.step(500);
    EXPECT_EQ(rig.stateOf(9), "over");
}

TEST_F(Video, TheSoundOfALoopIsHeardInEachRoundAndNeverCutShort) {
    load("a.ogv", makeClip(kTheora), R"(state="play" snd="4" repeat="0")");
    const auto& sounds = rig.media.sounds.played;
    // It ends within the round, and then a little after it.
    for (const auto& [end, next] : {std::pair(600, 500), {1020, 40}}) {
        const std::size_t played = sounds.size();
        for (int position = 20; position <= end; position += 20) {
            rig.media.sounds.played.back().position = position;
            rig.step(20);
        }
        EXPECT_EQ(sounds.size(), played);
        rig.media.sounds.played.back().position = 0;
        rig.step(next);
        EXPECT_EQ(sounds.size(), played + 1);
    }
    // The sound of the new round leads again: at 600 ms the picture is blue and stays so, although
    // the clock alone would have begun another round.
    rig.media.sounds.played.back().position = 600;
    rig.step(40);
    rig.step(600);
    EXPECT_EQ(shown(), "blue");
}

TEST_F(Video, ThePlayersVolumeCountsOnceAndAsItIsNow) {
    rig.project.write("a.ogv", makeClip(kTheora));
    rig.load(R"(<obj id="2" type="options" sound="0.5"/><obj id="1" type="video" file="a.ogv" snd="4" state="play"/>)");
    // A volume of 0.5 passed on here would be applied twice and give 0.25.
    EXPECT_EQ(rig.media.sounds.played.at(0).volume, 1) << "the sound manager applies it";
}

TEST_P(EitherPlayer, GoesOnOnlyWhileItIsSeen) {
    GVideo& video = play();
    // Windows Media brings its own sound, but Theora needs a separate one to be heard. The new
    // parameter takes effect through init(), after which the clip must be started again.
    if (GetParam()) {
        video.setParam("snd", "4");
        video.init();
        video.state("play");
    }
    GObject& around = rig.object(test::SceneRig::kStageId);
    for (const auto& [isVisible, alpha] : {std::pair{true, 1.0F}, {false, 1.0F}, {true, 0.0F}, {true, 1.0F}}) {
        around.visible = isVisible;
        around.setAlpha(alpha);
        const bool isSeen = isVisible && alpha > 0;
        // The seen parts add up to 200 ms by the last check, far from the end. Either unseen part
        // alone would pass it if time counted there.
        rig.step(isSeen ? 100 : 2000);
        EXPECT_EQ(rig.media.sounds.heard().size(), isSeen ? 1U : 0U) << isVisible << alpha;
        EXPECT_EQ(rig.stateOf(9), "waiting") << isVisible << alpha;
    }
}

TEST_F(Video, AResourceIsFoundInThePackedDataAndAMissingOneIsReported) {
    std::string pack(20, '\0');
    const std::string clip = makeClip(kTheora);
    // The clip follows 20 bytes of header, which hold its offset, 20, at byte 12 and its length at
    // byte 16.
    writeLittleEndian32(pack, 12, 20);
    writeLittleEndian32(pack, 16, static_cast<std::uint32_t>(clip.size()));
    rig.project.write("res.dat", pack + clip);
    rig.project.write("imgs.vova", R"(<resources max_int_id="9" max_int_fid="2"><files><videos>
        <video id="5" fid="1" nm="a.ogv"/><video id="6" fid="2" nm="b.ogv"/></videos></files></resources>)");
    load("unused", "", R"(video="5" state="play")");
    ASSERT_TRUE(rig.start());
    rig.step(100);
    EXPECT_EQ(shown(), "red");

    GVideo& video = rig.object<GVideo>(1);
    // Only the colours are loose.
    rig.project.write("b.ogv", clip);
    video.setParam("video", "6");
    video.setParam("videoA", "5");
    video.init();
    video.state("play");
    rig.step(100);
    // The red clip from the pack serves as opacity here, and the brightness of pure red is only
    // about 76 of 255.
    EXPECT_LT(pixel().a, 100);

    // An id of 0 makes the file name count again.
    video.setParam("video", "0");
    for (const char* file : {"missing.ogv", "../outside.ogv"}) {
        video.setParam("file", file);
        video.init();
        EXPECT_FALSE(video.player());
        EXPECT_THAT(rig.log.errors, HasSubstr(file));
    }
    // init() only logs the missing file. The error action waits until the clip is told to play.
    EXPECT_EQ(rig.stateOf(9), "waiting");
    video.state("play");
    rig.step();
    EXPECT_EQ(rig.stateOf(9), "failed");
}

TEST_F(Video, WindowsMediaBringsItsSoundAndGoesOnFromTheSavedPosition) {
    GVideo& video = load("a.wmv", makeClip(kWindowsMedia));
    constexpr double kBytesPerSecond = 44100 * 4;
    const auto& sounds = rig.media.sounds.played;
    EXPECT_THAT(sounds.at(0).bytes, testing::StartsWith("RIFF"));
    // The sound is handed over as one WAV file, with 44100 samples a second of 4 bytes each, so
    // its length in bytes tells its length in time.
    EXPECT_NEAR(static_cast<double>(sounds[0].bytes.size()) / kBytesPerSecond, 1, 0.1);
    rig.step(700);
    video.sayToAll(Broadcast::Resize);
    EXPECT_FALSE(sounds[0].playing);
    rig.step();
    EXPECT_EQ(shown(), "blue");
    // The resize at 700 ms stops the first sound and starts another with just the remaining 0.3 s.
    // Playing from the start again would keep the picture red here.
    EXPECT_NEAR(static_cast<double>(sounds.at(1).bytes.size()) / kBytesPerSecond, 0.3, 0.1);
    rig.step(450);
    EXPECT_EQ(rig.stateOf(9), "over");

    video.state("play");
    rig.step(100);
    EXPECT_EQ(shown(), "red");
}

struct ClipSound : Video, testing::WithParamInterface<const char*> {};

TEST_P(ClipSound, KeepsToItsTimeStamps) {
    load("a.wmv", makeClip(kWindowsMedia, "red", "64x48", GetParam()));
    const std::string heard = rig.media.sounds.played.back().bytes;
    constexpr std::size_t kBytesPerSecond = 44100 * 4;
    EXPECT_NEAR(static_cast<double>(heard.size()) / kBytesPerSecond, 1, 0.1);
    // Both sounds are silent from 0.25 to 0.35 s and audible from 0.75 to 0.85 s. Were the missing
    // time not filled with silence, the later part would move forward and be heard in the first
    // window.
    EXPECT_EQ(heard.substr(kBytesPerSecond / 4, kBytesPerSecond / 10).find_first_not_of('\0'), std::string::npos);
    EXPECT_NE(heard.substr(kBytesPerSecond * 3 / 4, kBytesPerSecond / 10).find_first_not_of('\0'), std::string::npos);
}

// One that begins late, and one with a gap.
INSTANTIATE_TEST_SUITE_P(Video, ClipSound,
                         testing::Values("sine=d=0.5,asetpts=PTS+0.5/TB", "sine=d=1,aselect='lt(t,0.1)+gt(t,0.5)'"));

TEST_F(Video, AClipThatIsMarkedAsTurnedIsShownTurned) {
    // Blue on the left and red on the right, to be turned by a quarter.
    const std::string plain = runFfmpeg("-f lavfi -i \"color=blue:32x48:d=1[a];color=red:32x48:d=1[b];[a][b]hstack\" "
                                        "-c:v mpeg4 -f mp4");
    const std::string path = rig.project.write("plain.mp4", plain);
    // The streams are copied unchanged and only the mark is added, so the turning is left to the
    // player.
    load("a.mp4", runFfmpeg("-i \"" + path + "\" -c copy -metadata:s:v rotate=90 -f mp4"));
    rig.step(200);
    const Bitmap& shown = rig.media.device.textures.at(rig.media.device.batches.at(0).texture);
    // The turned picture is 48 wide and 64 high, with the right half, red, on top. The last point,
    // at y 50, lies below the height of the unturned picture.
    EXPECT_GT(test::colorAt(shown, 10, 10).r, 200);
    EXPECT_GT(test::colorAt(shown, 40, 10).r, 200);
    EXPECT_GT(test::colorAt(shown, 10, 50).b, 200);
}

TEST_F(Video, WindowsMediaFollowsEveryResizeAndStillEnds) {
    GVideo& video = load("a.wmv", makeClip(kWindowsMedia));
    video.sayToAll(Broadcast::Resize);
    rig.step(200);
    video.state("pause");
    video.w = 640;
    video.sayToAll(Broadcast::Resize);
    rig.step(2000);
    EXPECT_EQ(shown(), "red");
    EXPECT_EQ(rig.media.drawnImages().at(0).bounds, (GRectf{10, 20, 640, 240}));

    video.state("resume");
    // The 60 rounds make 1200 ms, enough to finish the clip from 200 ms. If a resize threw away
    // the progress made since the one before, the end would never come.
    for (int i = 0; i < 60; ++i) {
        video.sayToAll(Broadcast::Resize);
        rig.step(20);
    }
    EXPECT_EQ(rig.stateOf(9), "over");
}

TEST_F(Video, ADecodeErrorIsReportedOnce) {
    // Each picture of this clip is a PNG file; the last loses its signature.
    std::string clip = makeClip("-c:v png -c:a pcm_u8 -f avi");
    // Three bytes replace three, so the sizes and offsets stored in the file still fit.
    clip.replace(clip.rfind("PNG\r\n"), 3, "???");
    load("a.avi", clip);
    rig.step(2000);
    EXPECT_EQ(rig.stateOf(9), "failed");
    constexpr std::string_view kLine = "timer video decode error";
    // This must hold first: with no such line, both searches below would return npos and agree.
    ASSERT_THAT(rig.log.text, HasSubstr(kLine));
    EXPECT_EQ(rig.log.text.find(kLine), rig.log.text.rfind(kLine));
}

TEST(Theora, ALoopWithoutFramesEnds) {
    const std::string clip = makeClip(kTheora);
    HCTheoraVideo stream;
    // The fewest pages that can be opened hold the headers and nothing else.
    for (std::size_t end = 0; !stream.play(std::string_view(clip).substr(0, end), true);
         end = clip.find("OggS", end + 1))
        ASSERT_NE(end, std::string::npos);
    // A loop would normally start over at the end. With no frame to show it must end instead, and
    // it closes itself, as the next call shows.
    EXPECT_EQ(stream.advance(0), HCTheoraVideo::Advance::Ended);
    EXPECT_EQ(stream.advance(1), HCTheoraVideo::Advance::NotOpen);
}

TEST(Theora, APictureOffsetIsHalvedForTheColoursAndTakenOffTheSize) {
    const std::vector<std::uint8_t> luma(16, 81);
    // The offset of 2 is halved to 1 for the colours, so only their last entry, at 1, 1, is used;
    // the zeros would give another colour. The offset also leaves 4 - 2 = 2 pixels each way, so
    // the pixel at 2, 2 stays transparent.
    const std::vector<std::uint8_t> u{0, 0, 0, 90};
    const std::vector<std::uint8_t> v{0, 0, 0, 240};
    Bitmap pixels(4, 4);
    copyColours({{luma.data(), 4}, {u.data(), 2}, {v.data(), 2}, 4, 4, 2, 2}, pixels);
    EXPECT_EQ(test::colorAt(pixels, 0, 0), (IGColor{254, 0, 0}));
    EXPECT_EQ(test::colorAt(pixels, 1, 1), (IGColor{254, 0, 0}));
    EXPECT_EQ(test::colorAt(pixels, 2, 2).a, 0);
}

} // namespace
} // namespace tessarine::viewer
