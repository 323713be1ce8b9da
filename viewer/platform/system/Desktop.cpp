#include "viewer/platform/system/Desktop.h"

#include "common/desktop/Desktop.h"
#include "common/files/Paths.h"
#include "viewer/base/Log.h"
#include "viewer/media/resources/GResTxt.h"

#include <algorithm>
#include <cstdlib>

namespace tessarine::viewer {
namespace {

std::string variable(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

/// Empty for a user without a home.
std::filesystem::path applicationData() {
    if (const std::filesystem::path chosen = variable("XDG_DATA_HOME"); chosen.is_absolute())
        return chosen;
    const std::filesystem::path home = variable("HOME");
    return home.empty() ? home : home / ".local/share";
}

std::filesystem::path madeFolder(const std::filesystem::path& folder) {
    std::error_code ignored;
    std::filesystem::create_directories(folder, ignored);
    return folder;
}

} // namespace

std::filesystem::path getUserDataFolder(const GameConfig& config) {
    const auto folderName = [&](const char* key, const char* fallback) {
        std::string name = config.getIcfValue("Game", key);
        std::ranges::replace_if(
            name, [](char letter) { return letter == '/' || letter == '\\'; }, '_');
        return pathFromUtf8(isPlainName(name) ? name : fallback);
    };
    const std::filesystem::path root = applicationData();
    return root.empty() ? "."
                        : madeFolder(root / folderName("Publisher", "Tarvelmont") / folderName("AppTitle", "Viewer"));
}

std::filesystem::path runtimeFolder() {
    const std::filesystem::path chosen = variable("XDG_RUNTIME_DIR");
    return chosen.is_absolute() ? chosen : madeFolder(applicationData());
}

std::string getDeviceLanguage() {
    const std::string locale = userLocale();
    std::string code = locale.substr(0, locale.find_first_of("_.@"));
    // The games' own codes for Chinese and Czech.
    if (code == "zh" || code == "cs")
        code = code == "zh" ? "cn" : "cz";
    else if (std::ranges::count(GResTxt::kLanguages, code) == 0)
        code = "en";
    logMessage("Get device language = (%s) \n", code.c_str());
    return code;
}

bool isPage(const std::string& url) {
    const std::string lower = toLower(url);
    std::error_code ignored;
    return !lower.starts_with("file:") && (lower.ends_with(".html") || !std::filesystem::exists(url, ignored));
}

void openUrl(const std::string& url) {
    if (url.empty())
        return;
    if (!isPage(url))
        return logError("%s is not opened: it is a file of this machine and no page", url.c_str());
    if (const Status opened = openWithDesktop(url); !opened)
        logError("Cannot open %s: %s", url.c_str(), opened.reason().c_str());
}

} // namespace tessarine::viewer
