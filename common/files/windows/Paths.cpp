/*
 * Converts between UTF-8 text and the wide strings of Windows paths, and turns error codes into
 * readable text. Both directions ask the system for the length first and convert in a second call;
 * lengths are passed explicitly, so no terminator is needed or counted.
 */
#include "common/files/Paths.h"

#include <algorithm>
#include <windows.h>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

// The standard library throws for bytes that are no UTF-8 and for halves of characters; the system replaces them.

std::wstring toWide(std::string_view text) {
    const int size = static_cast<int>(text.size());
    std::wstring wide(MultiByteToWideChar(CP_UTF8, 0, text.data(), size, nullptr, 0), L'\0');
    MultiByteToWideChar(CP_UTF8, 0, text.data(), size, wide.data(), static_cast<int>(wide.size()));
    return wide;
}

std::string toUtf8(std::wstring_view wide) {
    const int size = static_cast<int>(wide.size());
    std::string text(WideCharToMultiByte(CP_UTF8, 0, wide.data(), size, nullptr, 0, nullptr, nullptr), '\0');
    WideCharToMultiByte(CP_UTF8, 0, wide.data(), size, text.data(), static_cast<int>(text.size()), nullptr, nullptr);
    return text;
}

} // namespace

fs::path pathFromUtf8(std::string_view text) {
    return toWide(text);
}

std::string pathToUtf8(const fs::path& path) {
    std::string text = toUtf8(path.native());
    // Bytes of longer UTF-8 characters are all 0x80 or above, so this cannot hit the middle of
    // one.
    std::ranges::replace(text, '\\', '/');
    return text;
}

std::string errorText(std::error_code error) {
    if (error.category() != std::system_category())
        return error.message();
    wchar_t* message = nullptr;
    // The system allocates the buffer, hence LocalFree below. Inserts are ignored because no
    // arguments are given for them. For an unknown code the size is 0, and the number is shown
    // instead.
    const DWORD size =
        FormatMessageW(FORMAT_MESSAGE_ALLOCATE_BUFFER | FORMAT_MESSAGE_FROM_SYSTEM | FORMAT_MESSAGE_IGNORE_INSERTS,
                       nullptr, static_cast<DWORD>(error.value()), 0, reinterpret_cast<wchar_t*>(&message), 0, nullptr);
    std::string text = toUtf8({message, size});
    LocalFree(message);
    // "Access is denied.\r\n" becomes "Access is denied", which fits inside a longer sentence.
    while (!text.empty() && (text.back() == '\r' || text.back() == '\n' || text.back() == '.' || text.back() == ' '))
        text.pop_back();
    return text.empty() ? "error " + std::to_string(error.value()) : text;
}

bool canNameEntry(std::string_view name) {
    return isPortableName(name);
}

} // namespace tessarine
