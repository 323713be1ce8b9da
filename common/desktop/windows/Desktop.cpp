/*
 * Opens targets through the Windows shell, and asks the system for the user's data folder and
 * locale.
 */
#include "common/desktop/Desktop.h"

#include "common/files/Paths.h"

#include <algorithm>
#include <array>
#include <windows.h>

#include <shellapi.h>

namespace tessarine {

Status openWithDesktop(const std::string& target) {
    constexpr INT_PTR kLargestError = 32;
    std::filesystem::path name = pathFromUtf8(target);
    const bool isPath = name.has_root_path();
    // The system takes "//server/..." for no file.
    if (isPath)
        name.make_preferred();
    const int size = isPath ? SW_SHOWNORMAL : SW_SHOWMAXIMIZED;
    const HINSTANCE opened = ShellExecuteW(nullptr, L"open", name.c_str(), nullptr, nullptr, size);
    if (reinterpret_cast<INT_PTR>(opened) > kLargestError)
        return {};
    return Failure{errorText({static_cast<int>(GetLastError()), std::system_category()})};
}

std::filesystem::path applicationData() {
    // The first size counts the closing null, the second does not, so the last `resize` cuts it
    // off. An unset variable gives 0 twice and so an empty path.
    std::wstring path(GetEnvironmentVariableW(L"APPDATA", nullptr, 0), L'\0');
    path.resize(GetEnvironmentVariableW(L"APPDATA", path.data(), static_cast<DWORD>(path.size())));
    return path;
}

std::string userLocale() {
    std::array<wchar_t, LOCALE_NAME_MAX_LENGTH> name{};
    GetUserDefaultLocaleName(name.data(), static_cast<int>(name.size()));
    std::string locale = pathToUtf8(name.data());
    // "de-DE" becomes "de_DE", the form that POSIX locales have.
    std::ranges::replace(locale, '-', '_');
    return locale;
}

} // namespace tessarine
