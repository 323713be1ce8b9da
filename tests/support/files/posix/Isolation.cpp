#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/files/TestFolders.h"

#include <cstdlib>

namespace tessarine::test {

void isolateProcess() {
    // A test has started this one, which shares what is the test's.
    if (std::getenv("TESSARINE_TEST_HOME"))
        return;

    static const TemporaryFolder home;
    setenv("TESSARINE_TEST_HOME", home.path().c_str(), 1);
    for (const char* name :
         {"HOME", "XDG_CONFIG_HOME", "XDG_DATA_HOME", "XDG_CACHE_HOME", "XDG_RUNTIME_DIR", "TMPDIR"}) {
        const std::filesystem::path folder = home / name;
        std::filesystem::create_directory(folder);
        std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
        setenv(name, folder.c_str(), 1);
    }
    for (const char* name : {"DISPLAY", "WAYLAND_DISPLAY", "QT_PLUGIN_PATH", "DBUS_SESSION_BUS_ADDRESS"})
        unsetenv(name);
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    setenv("SDL_VIDEODRIVER", "offscreen", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    // For the programs that a test starts: what Qt's offscreen platform and D-Bus never free is not ours to mend.
    const auto foreignLeaks = home.write("leaks", "leak:libdbus-1.so\nleak:libqoffscreen.so\nleak:QScreen::QScreen\n");
    setenv("LSAN_OPTIONS", ("print_suppressions=0:suppressions=" + foreignLeaks.string()).c_str(), 1);
    setenv("LC_ALL", "C.UTF-8", 1);
}

} // namespace tessarine::test
