#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/files/TestFolders.h"

#include <cstdlib>

namespace tessarine::test {

void isolateProcess() {
    static const TemporaryFolder home;
    for (const char* name : {"USERPROFILE", "APPDATA", "LOCALAPPDATA", "TMP", "TEMP"}) {
        const std::filesystem::path folder = home / name;
        std::filesystem::create_directory(folder);
        _putenv_s(name, folder.string().c_str());
    }
    _putenv_s("QT_QPA_PLATFORM", "windows");
    _putenv_s("SDL_VIDEODRIVER", "dummy");
    _putenv_s("SDL_AUDIODRIVER", "dummy");
}

} // namespace tessarine::test
