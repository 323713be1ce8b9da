#include "common/files/Entries.h"

#include "common/files/FreeName.h"
#include "common/files/OtherComputers.h"
#include "common/files/windows/LinkTarget.h"
#include "common/files/windows/Patience.h"

#include <algorithm>
#include <chrono>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

/// No file has an empty name.
std::wstring nameWithin(const fs::path& folder, const fs::path& path) {
    return isOutOfReach(folder) ? std::wstring() : systemPath(path);
}

/// The system itself would follow a link that ends in a separator.
std::wstring nameOfEntry(const fs::path& path) {
    const fs::path entry = path.has_filename() ? path : path.parent_path();
    return nameWithin(entry.parent_path(), entry);
}

DWORD attributesOf(const std::wstring& name) {
    return GetFileAttributesW(name.c_str());
}

/// Files that a cloud folder has yet to fetch are marked in the same way as links, but lead nowhere.
bool leadsElsewhere(const std::wstring& name) {
    WIN32_FIND_DATAW found{};
    const HANDLE search = FindFirstFileW(name.c_str(), &found);
    if (search == INVALID_HANDLE_VALUE)
        return true;
    FindClose(search);
    return found.dwReserved0 == 0 || IsReparseTagNameSurrogate(found.dwReserved0);
}

/// Write protection keeps a file from being changed, but not from being renamed or removed, as on other systems.
void unprotect(const std::wstring& name) {
    const DWORD attributes = attributesOf(name);
    if (attributes != INVALID_FILE_ATTRIBUTES && (attributes & FILE_ATTRIBUTE_READONLY) != 0)
        SetFileAttributesW(name.c_str(), attributes & ~static_cast<DWORD>(FILE_ATTRIBUTE_READONLY));
}

/// The way that is free of the other program's consent: whoever has the old file open keeps it until they close it.
bool renameOver(const std::wstring& source, const std::wstring& target) {
    // As the system declares it for FileRenameInfoEx, which the compiler's headers lack.
    struct RenameInformation {
        DWORD flags;
        HANDLE root;
        DWORD nameSize;
        wchar_t name[1];
    };
    constexpr DWORD kReplaceIfExists = 1;
    constexpr DWORD kPosixSemantics = 2;
    constexpr auto kFileRenameInfoEx = static_cast<FILE_INFO_BY_HANDLE_CLASS>(22);

    const HANDLE file =
        CreateFileW(source.c_str(), DELETE | SYNCHRONIZE, FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE,
                    nullptr, OPEN_EXISTING, FILE_FLAG_OPEN_REPARSE_POINT | FILE_FLAG_BACKUP_SEMANTICS, nullptr);
    if (file == INVALID_HANDLE_VALUE)
        return false;
    std::vector<char> buffer(sizeof(RenameInformation) + target.size() * sizeof(wchar_t));
    auto* information = reinterpret_cast<RenameInformation*>(buffer.data());
    information->flags = kReplaceIfExists | kPosixSemantics;
    information->nameSize = static_cast<DWORD>(target.size() * sizeof(wchar_t));
    std::ranges::copy(target, information->name);
    const bool renamed =
        SetFileInformationByHandle(file, kFileRenameInfoEx, information, static_cast<DWORD>(buffer.size())) != 0;
    CloseHandle(file);
    return renamed;
}

fs::path withoutPrefix(std::wstring text) {
    constexpr std::wstring_view kPrefix = L"\\\\?\\";
    constexpr std::wstring_view kNetworkPrefix = L"\\\\?\\UNC\\";
    if (text.starts_with(kNetworkPrefix))
        return text.replace(0, kNetworkPrefix.size(), L"\\\\");
    return text.starts_with(kPrefix) ? text.substr(kPrefix.size()) : text;
}

/// Opens what a path leads to, be it a folder.
HANDLE openEntry(const fs::path& path, DWORD access) {
    return CreateFileW(nameWithin(path, path).c_str(), access, FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE,
                       nullptr, OPEN_EXISTING, FILE_FLAG_BACKUP_SEMANTICS, nullptr);
}

/// Asks about the file alone. `GetFileInformationByHandle` asks about its disk too, which takes several times as long.
std::error_code readInformation(const fs::path& path, FILE_BASIC_INFO& information) {
    const HANDLE entry = openEntry(path, 0);
    if (entry == INVALID_HANDLE_VALUE)
        return lastError();
    std::error_code error;
    if (!GetFileInformationByHandleEx(entry, FileBasicInfo, &information, sizeof information))
        error = lastError();
    CloseHandle(entry);
    return error;
}

/// Windows counts from the year 1601, which is too long ago for the standard library.
auto sinceEpoch(const LARGE_INTEGER& time) {
    constexpr std::int64_t kEpoch = 116'444'736'000'000'000;
    using Steps = std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>;
    return Steps(time.QuadPart) - Steps(kEpoch);
}

/// Empty when nothing is there, or a link that leads nowhere.
fs::path realPathOf(const fs::path& path) {
    const HANDLE entry = openEntry(path, 0);
    if (entry == INVALID_HANDLE_VALUE)
        return {};
    const auto readInto = [entry](std::wstring& text) {
        return GetFinalPathNameByHandleW(entry, text.data(), static_cast<DWORD>(text.size()), 0);
    };
    std::wstring text(MAX_PATH, L'\0');
    DWORD size = readInto(text);
    // Of a longer path it first tells only the size.
    if (size > text.size()) {
        text.resize(size);
        size = readInto(text);
    }
    text.resize(size);
    CloseHandle(entry);
    return withoutPrefix(std::move(text));
}

} // namespace

EntryKind entryKind(const fs::path& path) {
    const std::wstring name = nameOfEntry(path);
    const DWORD attributes = attributesOf(name);
    if (attributes == INVALID_FILE_ATTRIBUTES)
        return EntryKind::None;
    if ((attributes & FILE_ATTRIBUTE_REPARSE_POINT) != 0 && leadsElsewhere(name))
        return EntryKind::Link;
    if ((attributes & FILE_ATTRIBUTE_DEVICE) != 0)
        return EntryKind::Other;
    return (attributes & FILE_ATTRIBUTE_DIRECTORY) != 0 ? EntryKind::Folder : EntryKind::File;
}

fs::file_status statusAt(const fs::path& path) {
    constexpr auto kReadable = static_cast<fs::perms>(0444);
    constexpr auto kWritable = static_cast<fs::perms>(0666);
    FILE_BASIC_INFO information{};
    if (const std::error_code error = readInformation(path, information))
        return fs::file_status(error == std::errc::no_such_file_or_directory ? fs::file_type::not_found
                                                                             : fs::file_type::none);
    const DWORD attributes = information.FileAttributes;
    return fs::file_status((attributes & FILE_ATTRIBUTE_DIRECTORY) != 0 ? fs::file_type::directory
                                                                        : fs::file_type::regular,
                           (attributes & FILE_ATTRIBUTE_READONLY) != 0 ? kReadable : kWritable);
}

fs::file_time_type writeTimeAt(const fs::path& path, std::error_code& error) {
    FILE_BASIC_INFO information{};
    error = readInformation(path, information);
    return fs::file_time_type(sinceEpoch(information.LastWriteTime));
}

std::chrono::system_clock::time_point arrivalTimeAt(const fs::path& path) {
    FILE_BASIC_INFO information{};
    if (readInformation(path, information))
        return {};
    // Some disks keep only the first.
    return std::chrono::system_clock::time_point(
        std::max(sinceEpoch(information.LastWriteTime), sinceEpoch(information.ChangeTime)));
}

std::error_code addFolder(const fs::path& path) {
    if (CreateDirectoryW(nameOfEntry(path).c_str(), nullptr))
        return {};
    const std::error_code error = lastError();
    return fs::is_directory(statusAt(path)) ? std::error_code() : error;
}

std::vector<fs::path> entriesWithin(const fs::path& folder, std::error_code& error) {
    std::vector<fs::path> entries;
    WIN32_FIND_DATAW found{};
    const HANDLE search = FindFirstFileW(nameWithin(folder, folder / "*").c_str(), &found);
    if (search == INVALID_HANDLE_VALUE) {
        // Only an empty disk has nothing at all.
        error = GetLastError() == ERROR_FILE_NOT_FOUND ? std::error_code() : lastError();
        return entries;
    }
    do {
        if (const std::wstring_view name = found.cFileName; name != L"." && name != L"..")
            entries.push_back(folder / name);
    } while (FindNextFileW(search, &found));
    error = GetLastError() == ERROR_NO_MORE_FILES ? std::error_code() : lastError();
    FindClose(search);
    return entries;
}

bool mayAddFiles(const fs::path& folder) {
    const HANDLE entry = openEntry(folder, FILE_ADD_FILE);
    return entry != INVALID_HANDLE_VALUE && CloseHandle(entry);
}

std::error_code replaceEntry(const fs::path& source, const fs::path& target) {
    const std::wstring from = nameOfEntry(source);
    const std::wstring to = nameOfEntry(target);
    unprotect(to);
    const auto replaceAtOnce = [&] {
        return renameOver(from, to) || MoveFileExW(from.c_str(), to.c_str(), MOVEFILE_REPLACE_EXISTING) != 0;
    };
    constexpr int kFewAttempts = 10;
    std::error_code error = tryPatiently(target, replaceAtOnce, kFewAttempts);
    if (!error || entryKind(target) != EntryKind::File)
        return error;
    // Older systems and network folders put nothing in the place of an open file, but let it be renamed.
    const std::wstring former = to + fs::path(kReplacedEnding).native();
    bool madeWay = false;
    error = tryPatiently(target, [&] {
        if (replaceAtOnce())
            return true;
        // Somebody who has just missed the file may have put it back.
        madeWay = MoveFileExW(to.c_str(), former.c_str(), MOVEFILE_REPLACE_EXISTING) != 0 || madeWay;
        return madeWay && replaceAtOnce();
    });
    if (madeWay && error)
        tryPatiently(target, [&] { return MoveFileExW(former.c_str(), to.c_str(), 0) != 0; });
    else if (madeWay)
        DeleteFileW(former.c_str());
    return error;
}

std::error_code takeName(const fs::path& source, const fs::path& target) {
    const std::wstring from = nameOfEntry(source);
    const std::wstring to = nameOfEntry(target);
    // To rename a file, some servers first look whether the name is free. They give a second name in one step.
    return tryPatiently(target, [&] {
        if (CreateHardLinkW(to.c_str(), from.c_str(), nullptr)) {
            DeleteFileW(from.c_str());
            return true;
        }
        return GetLastError() != ERROR_ALREADY_EXISTS && MoveFileExW(from.c_str(), to.c_str(), 0) != 0;
    });
}

bool removeEntry(const fs::path& path, std::error_code& error) {
    const std::wstring name = nameOfEntry(path);
    unprotect(name);
    error = tryPatiently(path, [&] {
        const DWORD attributes = attributesOf(name);
        const bool isFolder = attributes != INVALID_FILE_ATTRIBUTES && (attributes & FILE_ATTRIBUTE_DIRECTORY) != 0;
        return (isFolder ? RemoveDirectoryW(name.c_str()) : DeleteFileW(name.c_str())) != 0;
    });
    if (error == std::errc::no_such_file_or_directory) {
        error.clear();
        return false;
    }
    return !error;
}

std::error_code removeTree(const fs::path& path) {
    std::error_code error;
    if (entryKind(path) == EntryKind::Folder) {
        for (const fs::path& entry : entriesWithin(path, error)) {
            if (std::error_code failed = removeTree(entry))
                return failed;
        }
    }
    removeEntry(path, error);
    return error;
}

std::error_code copyLink(const fs::path& source, const fs::path& target) {
    // Any account may make a link of the kind that it finds here; a new one would need a right that few have.
    constexpr DWORD kFlags = FILE_FLAG_OPEN_REPARSE_POINT | FILE_FLAG_BACKUP_SEMANTICS;
    const std::wstring from = nameOfEntry(source);
    const std::wstring to = nameOfEntry(target);
    std::vector<char> content = linkData(from);
    if (content.empty())
        return lastError();

    const bool isFolder = (attributesOf(from) & FILE_ATTRIBUTE_DIRECTORY) != 0;
    if (isFolder && !CreateDirectoryW(to.c_str(), nullptr))
        return lastError();
    const HANDLE copy =
        CreateFileW(to.c_str(), GENERIC_WRITE, 0, nullptr, isFolder ? OPEN_EXISTING : CREATE_NEW, kFlags, nullptr);
    if (copy == INVALID_HANDLE_VALUE)
        return lastError();
    DWORD size = 0;
    std::error_code error;
    if (!DeviceIoControl(copy, FSCTL_SET_REPARSE_POINT, content.data(), static_cast<DWORD>(content.size()), nullptr, 0,
                         &size, nullptr))
        error = lastError();
    CloseHandle(copy);
    if (std::error_code ignored; error)
        removeEntry(target, ignored);
    return error;
}

fs::path absolutePath(const fs::path& path) {
    std::wstring whole(GetFullPathNameW(path.c_str(), 0, nullptr, nullptr), L'\0');
    whole.resize(GetFullPathNameW(path.c_str(), static_cast<DWORD>(whole.size()), whole.data(), nullptr));
    return whole;
}

fs::path resolvedPath(const fs::path& path) {
    const fs::path whole = absolutePath(path);
    fs::path missing;
    for (fs::path existing = whole; existing.has_relative_path(); existing = existing.parent_path()) {
        if (fs::path real = realPathOf(existing); !real.empty())
            return missing.empty() ? real : real / missing;
        if (existing.has_filename())
            missing = missing.empty() ? existing.filename() : existing.filename() / missing;
    }
    return whole;
}

fs::path comparablePath(const fs::path& path) {
    std::wstring text = path.native();
    CharUpperBuffW(text.data(), static_cast<DWORD>(text.size()));
    return text;
}

} // namespace tessarine
