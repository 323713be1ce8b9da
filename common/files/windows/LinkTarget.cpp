#include "common/files/windows/LinkTarget.h"

#include "common/files/windows/Patience.h"

#include <cstring>
#include <string>
#include <winioctl.h>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

/// As the system declares it for drivers, up to the names. Those of a junction begin where a symbolic link has its
/// flags.
struct LinkHeader {
    ULONG tag;
    USHORT size;
    USHORT reserved;
    USHORT targetStart;
    USHORT targetSize;
    USHORT shownStart;
    USHORT shownSize;
};

std::wstring textIn(const std::vector<char>& data, std::size_t start, std::size_t size) {
    if (start + size > data.size())
        return {};
    std::wstring text(size / sizeof(wchar_t), L'\0');
    std::memcpy(text.data(), data.data() + start, text.size() * sizeof(wchar_t));
    return text;
}

} // namespace

std::vector<char> linkData(const fs::path& link) {
    constexpr DWORD kLargest = 16 * 1024;
    const std::wstring name = systemPath(link);
    const DWORD attributes = GetFileAttributesW(name.c_str());
    if (attributes == INVALID_FILE_ATTRIBUTES || (attributes & FILE_ATTRIBUTE_REPARSE_POINT) == 0)
        return {};
    const HANDLE entry = CreateFileW(name.c_str(), 0, FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE, nullptr,
                                     OPEN_EXISTING, FILE_FLAG_OPEN_REPARSE_POINT | FILE_FLAG_BACKUP_SEMANTICS, nullptr);
    if (entry == INVALID_HANDLE_VALUE)
        return {};
    std::vector<char> data(kLargest);
    DWORD size = 0;
    if (!DeviceIoControl(entry, FSCTL_GET_REPARSE_POINT, nullptr, 0, data.data(), kLargest, &size, nullptr))
        size = 0;
    data.resize(size);
    CloseHandle(entry);
    return data;
}

fs::path targetIn(const std::vector<char>& data) {
    constexpr ULONG kRelative = 1;
    constexpr std::wstring_view kPrefix = L"\\??\\";
    constexpr std::wstring_view kNetwork = L"UNC\\";
    LinkHeader header{};
    if (data.size() < sizeof header)
        return {};
    std::memcpy(&header, data.data(), sizeof header);
    std::size_t names = sizeof header;
    ULONG flags = 0;
    if (header.tag == IO_REPARSE_TAG_SYMLINK) {
        if (data.size() < names + sizeof flags)
            return {};
        std::memcpy(&flags, data.data() + names, sizeof flags);
        names += sizeof flags;
    } else if (header.tag != IO_REPARSE_TAG_MOUNT_POINT) {
        return {};
    }
    std::wstring target = textIn(data, names + header.targetStart, header.targetSize);
    if (target.empty() || (flags & kRelative) != 0)
        return target;
    // It may name any device, and through some of them another computer.
    if (!target.starts_with(kPrefix))
        return L"\\\\?\\GLOBALROOT" + target;
    target.erase(0, kPrefix.size());
    // A whole disk of this computer that the user has given a folder in place of a letter.
    if (target.starts_with(L"Volume{") && target.find(L'\\') == target.size() - 1)
        return {};
    if (target.starts_with(kNetwork))
        return L"\\\\" + target.substr(kNetwork.size());
    return target.size() > 1 && target[1] == L':' ? target : L"\\\\?\\" + target;
}

} // namespace tessarine
