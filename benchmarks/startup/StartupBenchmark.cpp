// From starting the Viewer until the smallest game's logo is on the screen, against a bare SDL OpenGL window.
// Goals: within 1.2 times the bare window plus 50 ms, and under 20 MiB more memory.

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

struct Cost {
    double milliseconds = 0;
    double mebibytes = 0;
};

bool showsRed(::Display* screen) {
    // Inside the logo of a centred window, whatever the height of its title bar.
    XImage* image = XGetImage(screen, DefaultRootWindow(screen), 372, 340, 1, 1, AllPlanes, ZPixmap);
    const bool red = (XGetPixel(image, 0, 0) & 0xFFFFFF) == 0xFF0000;
    XDestroyImage(image);
    return red;
}

double residentMebibytes(qint64 process) {
    std::ifstream status("/proc/" + std::to_string(process) + "/status");
    for (std::string word; status >> word && word != "VmRSS:";) {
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
    cost.milliseconds += static_cast<double>(timer.elapsed());
    cost.mebibytes += residentMebibytes(program.process().processId());
    program.process().terminate();
    if (program.awaitExit() != 0 || !waitUntil([&] { return !showsRed(screen); }))
        qFatal("%s did not close", qPrintable(path));
}

void firstScreen(benchmark::State& state) {
    const Display display;
    Installation installation(&display);
    const QtTemporaryFolder game;
    for (const auto& [name, bytes] : smallestGameFiles())
        game.write(QString::fromStdString(name), QByteArray::fromStdString(bytes));
    ::Display* screen = XOpenDisplay(qPrintable(display.name()));

    Cost viewer;
    Cost bare;
    const auto startBoth = [&] {
        addStartup(viewer, screen, installation.binFolder() + "/viewer", game.path(), installation);
        addStartup(bare, screen, BARE_WINDOW, game.path(), installation);
    };
    // The first start fills the driver's shader cache.
    startBoth();
    viewer = bare = {};
    for (auto _ : state)
        startBoth();
    XCloseDisplay(screen);

    const auto average = [](double total) { return benchmark::Counter(total, benchmark::Counter::kAvgIterations); };
    state.counters["viewer_ms"] = average(viewer.milliseconds);
    state.counters["bare_ms"] = average(bare.milliseconds);
    state.counters["added_MiB"] = average(viewer.mebibytes - bare.mebibytes);
}

BENCHMARK(firstScreen)->Unit(benchmark::kMillisecond)->Iterations(10);

} // namespace
} // namespace tessarine::test
