/*
 * Runs the viewer with its sound sent to a file or to no card at all, and checks what arrives and
 * that the program ends when asked. For the first test, SDL's disk driver writes the samples to
 * the file "heard", and listenTo measures swings and loudness from it, both while the viewer plays
 * and after it has ended. The second test needs no recording: it waits for the warning box and
 * then for the processes to go.
 */
#include "tests/support/media/SmallestGame.h"
#include "tests/support/programs/Installation.h"

#include <QtEndian>

namespace tessarine::test {
namespace {

/// What there is to hear in a square wave.
struct Tone {
    // Half waves: the first audible sample begins one, and so does each change of sign after it.
    // The samples 0.2, 0.2, -0.2 make two.
    int swings = 0;
    /// The mean distance from silence while it sounds.
    double level = 0;
};

/// `recording` has the samples of both speakers in turn, possibly still being written.
Tone listenTo(const QByteArray& recording) {
    constexpr float kNoise = 0.03F;
    Tone tone;
    int sounding = 0;
    float last = 0;
    // Two floats of four bytes make a step of 8, so only the first speaker is read. The condition
    // leaves out a sample not yet fully written: of 10 bytes, the one at 0 is read and the one at
    // 8 is not.
    for (qsizetype at = 0; at + 4 <= recording.size(); at += 8) {
        const auto sample = qFromLittleEndian<float>(recording.constData() + at);
        // Skipped samples leave last as it is, so a moment of silence within a swing does not
        // count as a new one.
        if (std::abs(sample) < kNoise)
            continue;
        tone.swings += last == 0 || (sample > 0) != (last > 0);
        // A running mean: after 0.2, a sample of 0.4 gives 0.2 + (0.4 - 0.2) / 2 = 0.3.
        tone.level += (std::abs(sample) - tone.level) / ++sounding;
        last = sample;
    }
    return tone;
}

TEST(ViewerSound, AScriptsSoundReachesTheCardWholeAndAtThePlayersVolume) {
    // Longer than a channel's queue of buffers, and two swings to the millisecond.
    constexpr int kLengthMs = 2200;
    // 2 * 2200 = 4400; sound lost or played twice would change this count.
    constexpr int kSwings = 2 * kLengthMs;
    const QtTemporaryFolder game;
    for (const auto& [name, bytes] : smallestGameFiles())
        game.write(QString::fromStdString(name), QByteArray::fromStdString(bytes));
    game.write("imgs/long.wav", QByteArray::fromStdString(encodeWav(kLengthMs)));
    game.write(
        "imgs/imgs.vova",
        game.read("imgs/imgs.vova").replace("</files>", R"(<sounds><snd id="7" nm="long.wav"/></sounds></files>)"));
    game.write("project.ridova", game.read("project.ridova").replace(R"(uid="7")", R"(uid="9")"));
    // Kept unchanged, so that each run puts its volume into the original layout and not into that
    // of the run before.
    const QByteArray layout = game.read("layout.xml");

    const auto play = [&](const QByteArray& volume, int swings) {
        game.write("layout.xml",
                   QByteArray(layout).replace("</stg>", R"(<obj id="8" type="options" sound=")" + volume + R"("/>
            <obj id="9" type="machine"><st id="ring"><play snd="7"/></st></obj></stg>)"));
        // Emptied first, or the wait below could be satisfied by the swings of the previous run.
        game.write("heard", "");
        const Display display;
        Installation installation(&display);
        installation.environment().insert("SDL_AUDIODRIVER", "disk");
        installation.environment().insert("SDL_DISKAUDIOFILE", game / "heard");
        RunningProgram& viewer = installation.start(Program::Viewer, {}, game.path());
        EXPECT_TRUE(waitUntil([&] { return listenTo(game.read("heard")).swings >= swings; })) << volume.data();
        viewer.requestEnd();
        EXPECT_EQ(viewer.awaitExit(), 0);
        // Read again after the exit, when the recording is complete, so that surplus swings count
        // too.
        return listenTo(game.read("heard"));
    };
    const Tone full = play("1", kSwings);
    EXPECT_EQ(full.swings, kSwings);
    // A quarter of the swings, 1100, is enough for a mean level. Loudness does not follow the
    // option in proportion: half the volume is expected to give about a third of the level, from
    // 0.31 to 0.35.
    EXPECT_NEAR(play("0.5", kSwings / 4).level / full.level, 0.33, 0.02);
}

TEST(ViewerSound, TheBoxAboutAMissingCardDoesNotOutlastARequestToEnd) {
    if (!Wine::programs().isEmpty())
        GTEST_SKIP() << "Windows ends a program together with its boxes.";
    const QtTemporaryFolder game;
    for (const auto& [name, bytes] : smallestGameFiles())
        game.write(QString::fromStdString(name), QByteArray::fromStdString(bytes));
    const Display display;
    Installation installation(&display);
    installation.environment().insert("SDL_AUDIODRIVER", "none");
    RunningProgram& viewer = installation.start(Program::Viewer, {}, game.path());
    const auto titleInFront = [&] { return display.xdotool({"getactivewindow", "getwindowname"}); };
    ASSERT_TRUE(waitUntil([&] { return titleInFront() == "Warning"; })) << titleInFront() << viewer.output();

    viewer.requestEnd();
    // Asks for all processes of the program, so one that still showed the box would count even if
    // the viewer itself had gone.
    EXPECT_TRUE(waitUntil([&] { return installation.processesOf(Program::Viewer).isEmpty(); }));
}

} // namespace
} // namespace tessarine::test
