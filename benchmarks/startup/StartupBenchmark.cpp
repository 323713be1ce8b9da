// From starting the Viewer until the smallest game's logo is on the screen, against a bare SDL OpenGL window.
// Goals: within 1.2 times the bare window plus 50 ms, and under 20 MiB more memory. Then the same of a large game.

#include "tests/support/media/SmallestGame.h"
#include "tests/support/programs/Installation.h"

#include <QElapsedTimer>
#include <QThread>

#include <benchmark/benchmark.h>

#include <fstream>

#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace tessarine::test {
namespace {

// `largeLayout` lists its first scene before the loop and then adds this many, so the game has 501
// scenes and 50,001 objects.
constexpr int kScenes = 500;
constexpr int kObjectsInAScene = 100;

// Holds sums over all starts. `addStartup` only adds to it, and `average` has the library divide
// by the number of rounds.
struct Cost {
    double milliseconds = 0;
    double mebibytes = 0;
    double peakMebibytes = 0;
};

/// As a build has it, with a screen for each scene and the logo in the first.
std::string largeLayout() {
    // `arg` replaces every place with the lowest number at once, so the first call sets both the
    // id and the name, and the second the x position.
    const QString object =
        R"({"id":%1,"type":"image","nm":"picture%1","x":%2.0,"y":200.0,"z":0.0,"w":64.0,"h":64.0,"ang":0.0,"sx":1.0,"sy":1.0,)"
        R"("al":1.0,"trace":0,"bl":0,"alHor":0,"alVer":0,"memo":0,"persist":0,"passClk":0,"res":1,"tile":0,"fsx":0.0,)"
        R"("fsy":0.0,"useVertex":0,"px":0,"py":0,"_st":[{"id":1,"nm":"idle","_wait":[{"ord":0,"t":100}]}]})";
    const QString screen = R"({"id":%1,"w":800,"h":600,"_stg":[{"id":%2}]})";
    QStringList scenes{R"({"id":3,"w":800.0,"h":600.0,"_obj":[)" + object.arg(4).arg(100) + "]}"};
    QStringList screens{screen.arg(1).arg(3)};
    // One counter numbers everything, so that no id comes twice. The first round gives 10 to 109
    // to the objects, 110 to the scene and 111 to its screen, and the step of 2 lets the next
    // round begin at 112. The ids below 10 belong to the first scene.
    for (int id = 10; scenes.size() <= kScenes; id += 2) {
        QStringList objects;
        for (; objects.size() < kObjectsInAScene; ++id)
            objects << object.arg(id).arg(id % 800);
        scenes << QString(R"({"id":%1,"w":800.0,"h":600.0,"_obj":[%2]})").arg(id).arg(objects.join(','));
        screens << screen.arg(id + 1).arg(id);
    }
    return QString(R"({"_layout":[{"_screens":[{"_scr":[%1]}],"_stages":[{"_stg":[%2]}]}]})")
        .arg(screens.join(','), scenes.join(','))
        .toStdString();
}

void writeGame(const QtTemporaryFolder& folder, const std::map<std::string, std::string>& files) {
    for (const auto& [name, bytes] : files)
        folder.write(QString::fromStdString(name), QByteArray::fromStdString(bytes));
}

// Reads the root window, so it sees the pixel of whichever program is on the screen.
bool showsRed(::Display* screen) {
    // Inside the logo of a centred window, whatever the height of its title bar.
    XImage* image = XGetImage(screen, DefaultRootWindow(screen), 372, 340, 1, 1, AllPlanes, ZPixmap);
    // The mask drops what lies above the 24 bits of colour.
    const bool red = (XGetPixel(image, 0, 0) & 0xFFFFFF) == 0xFF0000;
    // Frees the pixels as well. The function is called about every millisecond while a program
    // starts.
    XDestroyImage(image);
    return red;
}

// `kind` needs its colon, since the file is read word by word and the number is the word after the
// label. It is in KiB: 51200 gives 50. A process that is gone gives 0.
double mebibytesOf(qint64 process, const char* kind) {
    std::ifstream status("/proc/" + std::to_string(process) + "/status");
    for (std::string word; status >> word && word != kind;) {
    }
    double kibibytes = 0;
    status >> kibibytes;
    return kibibytes / 1024;
}

void addStartup(Cost& cost, ::Display* screen, const QString& path, const QString& folder, Installation& installation) {
    QElapsedTimer timer;
    timer.start();
    RunningProgram program(path, {}, folder, installation.environment());
    while (!showsRed(screen) && !timer.hasExpired(kDeadlineMs))
        QThread::msleep(1);
    // The time is taken first, so that reading the memory does not count. The memory has to be
    // read before `terminate`, while the process still has its status file.
    cost.milliseconds += static_cast<double>(timer.elapsed());
    cost.mebibytes += mebibytesOf(program.process().processId(), "VmRSS:");
    cost.peakMebibytes += mebibytesOf(program.process().processId(), "VmHWM:");
    program.process().terminate();
    // The red must be gone before the next start, which would otherwise see the old logo and
    // measure next to nothing.
    if (program.awaitExit() != 0 || !waitUntil([&] { return !showsRed(screen); }))
        qFatal("%s did not close", qPrintable(path));
}

benchmark::Counter average(double total) {
    return {total, benchmark::Counter::kAvgIterations};
}

void firstScreen(benchmark::State& state) {
    const Display display;
    Installation installation(&display);
    const QtTemporaryFolder game;
    writeGame(game, smallestGameFiles());
    ::Display* screen = XOpenDisplay(qPrintable(display.name()));

    Cost viewer;
    Cost bare;
    const auto startBoth = [&] {
        addStartup(viewer, screen, installation.binFolder() + "/viewer", game.path(), installation);
        addStartup(bare, screen, BARE_WINDOW, game.path(), installation);
    };
    // The first start fills the driver's shader cache.
    startBoth();
    // The rounds of the loop alone divide the sums, so what the first start added has to go.
    viewer = bare = {};
    for (auto _ : state)
        startBoth();
    XCloseDisplay(screen);

    state.counters["viewer_ms"] = average(viewer.milliseconds);
    state.counters["bare_ms"] = average(bare.milliseconds);
    // The difference of two sums over the same rounds, divided once, is the average difference.
    state.counters["added_MiB"] = average(viewer.mebibytes - bare.mebibytes);
}

void firstScreenOfLargeGame(benchmark::State& state) {
    const Display display;
    Installation installation(&display);
    const QtTemporaryFolder game;
    std::map<std::string, std::string> files = smallestGameFiles();
    files.erase("layout.xml");
    files["layout.json"] = largeLayout();
    // 99999 lies above every id of the large layout, whose last screen has 10 + 500 * 102 - 1 =
    // 51009.
    files["project.ridova"] =
        QString::fromStdString(files["project.ridova"]).replace(R"(uid="7")", R"(uid="99999")").toStdString();
    writeGame(game, files);
    ::Display* screen = XOpenDisplay(qPrintable(display.name()));
    double mebibytes = 0;
    for (auto _ : state) {
        Cost cost;
        addStartup(cost, screen, installation.binFolder() + "/viewer", game.path(), installation);
        // In seconds. Only the start counts for this round, not the closing that `addStartup` also
        // waits for.
        state.SetIterationTime(cost.milliseconds / 1000);
        // The peak, since memory that is needed only while loading may be free again when the logo
        // shows.
        mebibytes += cost.peakMebibytes;
    }
    XCloseDisplay(screen);
    state.counters["peak_MiB"] = average(mebibytes);
}

BENCHMARK(firstScreen)->Unit(benchmark::kMillisecond)->Iterations(10);
// `UseManualTime` goes with `SetIterationTime` in the loop; without it the closing would be timed
// too.
BENCHMARK(firstScreenOfLargeGame)->Unit(benchmark::kMillisecond)->Iterations(3)->UseManualTime();

} // namespace
} // namespace tessarine::test
