#include "viewer/platform/system/InstanceLock.h"

#include "viewer/platform/window/windows/WindowClass.h"

#include <algorithm>
#include <string_view>
#include <windows.h>

namespace tessarine::viewer {
namespace {

constexpr const char* kLockName = "TvmViewerMutex";
constexpr const char* kGameName = "TvmViewerGame";
constexpr DWORD kLongestGame = 0x10000;

/// Shows the memory that names the game to `use`, which never runs when there is none.
template <typename Use>
void withGame(HANDLE memory, DWORD access, Use use) {
    if (void* view = memory ? MapViewOfFile(memory, access, 0, 0, kLongestGame) : nullptr) {
        use(static_cast<char*>(view));
        UnmapViewOfFile(view);
    }
}

} // namespace

struct InstanceLock::Shared {
    /// That it exists is the lock.
    HANDLE lock = nullptr;
    HANDLE game = nullptr;
};

InstanceLock::InstanceLock(const std::filesystem::path&) : m_shared(new Shared) {}

InstanceLock::~InstanceLock() {
    for (const HANDLE handle : {m_shared->game, m_shared->lock}) {
        if (handle)
            CloseHandle(handle);
    }
}

bool InstanceLock::tryLock() {
    const HANDLE lock = CreateMutexA(nullptr, FALSE, kLockName);
    if (GetLastError() == ERROR_ALREADY_EXISTS || GetLastError() == ERROR_ACCESS_DENIED) {
        if (lock)
            CloseHandle(lock);
        return false;
    }
    m_shared->lock = lock;
    return true;
}

void InstanceLock::tellGame(const std::string& folder) {
    m_shared->game = CreateFileMappingA(INVALID_HANDLE_VALUE, nullptr, PAGE_READWRITE, 0, kLongestGame, kGameName);
    withGame(m_shared->game, FILE_MAP_WRITE, [&](char* text) { text[folder.copy(text, kLongestGame - 1)] = '\0'; });
}

/// The other copy raises the window itself: the system lets only the program that the user has just started do that.
bool InstanceLock::takeKnock() const {
    return false;
}

std::string InstanceLock::toldGame() const {
    std::string folder;
    const HANDLE game = OpenFileMappingA(FILE_MAP_READ, FALSE, kGameName);
    withGame(game, FILE_MAP_READ, [&](const char* text) { folder = text; });
    if (game)
        CloseHandle(game);
    return folder;
}

void InstanceLock::knock() const {
    const HWND window = FindWindowA(kWindowClass, nullptr);
    ShowWindow(window, IsIconic(window) ? SW_RESTORE : SW_SHOW);
    SetForegroundWindow(window);
}

} // namespace tessarine::viewer
