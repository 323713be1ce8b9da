/*
 * Finds the Viewer's folders and language and opens its links, leaving the system calls to
 * common/desktop. The functions share no state and can be called in any order. Failures are not
 * reported to the caller: a folder that can't be made is still returned, and a link that can't be
 * opened leaves an error in the log.
 */
#include "viewer/platform/system/Desktop.h"

#include "common/desktop/Desktop.h"
#include "common/desktop/GameFolder.h"
#include "common/desktop/Opening.h"
#include "common/files/Entries.h"
#include "common/files/Paths.h"
#include "viewer/base/Log.h"
#include "viewer/media/resources/GResTxt.h"

#include <algorithm>
#include <cstdlib>

namespace tessarine::viewer {
namespace {

std::filesystem::path madeFolder(const std::filesystem::path& folder) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    return folder;
}

} // namespace

std::filesystem::path getUserDataFolder(const GameConfig& config) {
    return gameFolder(config.getIcfValue("Game", "Publisher"), config.getIcfValue("Game", "AppTitle"));
}

std::filesystem::path runtimeFolder() {
    const char* chosen = std::getenv("XDG_RUNTIME_DIR");
    // A relative value counts as unset, since it would depend on the current folder.
    return chosen && std::filesystem::path(chosen).is_absolute() ? chosen : madeFolder(applicationData());
}

std::string getDeviceLanguage() {
    const std::string locale = userLocale();
    // "de_AT.UTF-8" becomes "de". Without a separator the whole locale is taken, so "C" stays "C"
    // and must pass the list below.
    std::string code = locale.substr(0, locale.find_first_of("_.@"));
    // The games' own codes for Chinese and Czech.
    if (code == "zh" || code == "cs")
        code = code == "zh" ? "cn" : "cz";
    else if (std::ranges::count(GResTxt::kLanguages, code) == 0)
        code = "en";
    logMessage("Get device language = (%s) \n", code.c_str());
    return code;
}

void openUrl(const std::string& url, const DataFolders& pageFolders) {
    if (url.empty())
        return;
    for (const std::filesystem::path& folder : pageFolders) {
        const std::filesystem::path page = folder / pathFromUtf8(url);
        // The first folder that passes all three checks wins, even if the page then fails to open.
        // An `url` that passes in no folder, such as a web address, goes on to openAddress().
        if (containedPath(folder, url) && std::filesystem::is_regular_file(statusAt(page)) &&
            isWithinFolder(folder, page)) {
            if (const Status opened = openPage(page); !opened)
                logError("%s", opened.reason().c_str());
            return;
        }
    }
    if (const Status opened = openAddress(url); !opened)
        logError("%s", opened.reason().c_str());
}

} // namespace tessarine::viewer
