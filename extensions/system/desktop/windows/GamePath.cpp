#include "extensions/system/desktop/GamePath.h"

#include <string>
#include <windows.h>

namespace tessarine::extensions {

std::filesystem::path gamePath(const char* name) {
    if (!name)
        return {};
    // Text with other letters than English ones is hardly ever UTF-8 by chance.
    const bool isUtf8 = MultiByteToWideChar(CP_UTF8, MB_ERR_INVALID_CHARS, name, -1, nullptr, 0) != 0;
    const UINT codePage = isUtf8 ? CP_UTF8 : CP_ACP;
    std::wstring path(MultiByteToWideChar(codePage, 0, name, -1, nullptr, 0), L'\0');
    MultiByteToWideChar(codePage, 0, name, -1, path.data(), static_cast<int>(path.size()));
    path.pop_back();
    return path;
}

} // namespace tessarine::extensions
