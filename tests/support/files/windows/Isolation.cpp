/*
 * Points a test process at throwaway folders and a throwaway registry key in place of the user's.
 * The first process makes a temporary home and puts its path into the environment; a process that
 * it starts inherits the variable and only redirects its registry to the same key. The home is
 * static, so it lasts until the first process exits.
 */
#include "tests/support/files/TemporaryFolder.h"
#include "tests/support/files/TestFolders.h"

#include <cstdlib>
#include <windows.h>

namespace tessarine::test {

namespace {

constexpr const wchar_t* kHome = L"TESSARINE_TEST_HOME";
constexpr const wchar_t* kUserFolders = L"Software\\Microsoft\\Windows\\CurrentVersion\\Explorer\\User Shell Folders";

// The folder's random name keeps the keys of separate runs apart: a home "tessarine-42" gets
// "Software\tessarine-42".
std::wstring keyOf(const std::filesystem::path& home) {
    return L"Software\\" + home.filename().native();
}

/// The user's part of the registry has the settings of programs, and names the user's folders.
void useRegistryOf(const std::filesystem::path& home) {
    HKEY key = nullptr;
    // Opens the key if it exists already, as it does in a process that a test started.
    RegCreateKeyExW(HKEY_CURRENT_USER, keyOf(home).c_str(), 0, nullptr, 0, KEY_ALL_ACCESS, nullptr, &key, nullptr);
    RegOverridePredefKey(HKEY_CURRENT_USER, key);
    for (const auto& [name, folder] :
         {std::pair(L"AppData", L"APPDATA"), {L"Local AppData", L"LOCALAPPDATA"}, {L"Personal", L"USERPROFILE"}}) {
        const std::wstring path = (home / folder).native();
        RegSetKeyValueW(key, kUserFolders, name, REG_SZ, path.c_str(),
                        static_cast<DWORD>((path.size() + 1) * sizeof(wchar_t)));
    }
}

} // namespace

void isolateProcess() {
    for (const auto& [name, value] :
         {std::pair("QT_QPA_PLATFORM", "windows"), {"SDL_VIDEODRIVER", "dummy"}, {"SDL_AUDIODRIVER", "dummy"}})
        _putenv_s(name, value);
    // A test has started this one, which shares what is the test's.
    if (const wchar_t* home = _wgetenv(kHome))
        return useRegistryOf(home);

    struct Home : TemporaryFolder {
        ~Home() {
            // The override has to go first, or the key would be looked up inside itself. The base
            // class deletes the folder after this.
            RegOverridePredefKey(HKEY_CURRENT_USER, nullptr);
            RegDeleteTreeW(HKEY_CURRENT_USER, keyOf(path()).c_str());
        }
    };
    static const Home home;
    _wputenv_s(kHome, home.path().c_str());
    for (const char* name : {"USERPROFILE", "APPDATA", "LOCALAPPDATA", "TMP", "TEMP"}) {
        const std::filesystem::path folder = home / name;
        std::filesystem::create_directory(folder);
        _putenv_s(name, folder.string().c_str());
    }
    useRegistryOf(home.path());
}

} // namespace tessarine::test
