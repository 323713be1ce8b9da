/*
 * Decides what may be handed to the user's desktop, and in which form. Addresses are judged by
 * their scheme: mail loses every field but a few, and what goes on as an address has its unusual
 * bytes escaped. Files are first resolved to their real path and then judged by suffix and first
 * bytes together, through the check that `openPage` or `openMedia` passes to `openFile`. Folders
 * only have to be folders. Whatever does not fit comes back as a failure, and nothing is started.
 */
#include "common/desktop/Opening.h"

#include "common/desktop/Desktop.h"
#include "common/files/LinkGuard.h"
#include "common/files/Paths.h"
#include "common/files/ResolvedPath.h"

#include <algorithm>
#include <array>
#include <cctype>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

/// Of the plain letters. The system's own function leaves a Turkish user's "I" as it is.
std::string lowerCase(std::string text) {
    std::ranges::transform(text, text.begin(), [](char letter) {
        return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
    });
    return text;
}

/// A desktop may split what it passes on at the blanks.
std::string withoutBlanks(std::string_view address) {
    // "%" is let through, so that escapes already there are not escaped again: "a b%20c" becomes
    // "a%20b%20c". Each byte of a UTF-8 letter is escaped by itself, "ä" as "%C3%A4".
    constexpr std::string_view kAllowed = "-._~:/?#[]@!$&()*+,;=%";
    constexpr std::string_view kDigits = "0123456789ABCDEF";
    std::string text;
    for (const char letter : address) {
        // `isalnum` is undefined for negative values, which a plain `char` above 0x7F can have.
        const auto byte = static_cast<unsigned char>(letter);
        if (byte < 0x80 && (std::isalnum(byte) || kAllowed.find(letter) != std::string_view::npos))
            text += letter;
        else
            text += {'%', kDigits[byte / 16], kDigits[byte % 16]};
    }
    return text;
}

/// Mail programs attach any file that an address names.
std::string withoutAttachments(std::string_view mail) {
    // Without a question mark this is the length, and the loop below does not run.
    const std::size_t question = std::min(mail.find('?'), mail.size());
    // Some programs take a field for one also without the question mark.
    std::string text(mail.substr(0, std::min(question, mail.find('&'))));
    // The first field that is kept gets "?", the later ones "&", whatever was dropped before them:
    // "mailto:x?attach=f&Subject=Hi" becomes "mailto:x?Subject=Hi".
    char separator = '?';
    for (std::size_t start = question + 1; start < mail.size();) {
        const std::size_t end = std::min(mail.find('&', start), mail.size());
        const std::string_view field = mail.substr(start, end - start);
        const std::string name = lowerCase(std::string(field.substr(0, field.find('='))));
        // Names are compared without their escapes being decoded, so one written with "%" matches
        // none of these and is dropped.
        if (std::ranges::count(std::array{"to", "cc", "bcc", "subject", "body"}, name) > 0)
            text.append(1, std::exchange(separator, '&')).append(field);
        start = end + 1;
    }
    return text;
}

/// Empty for what is no file.
std::string beginningOf(const fs::path& real) {
    constexpr std::size_t kLength = 256;
    std::string bytes(kLength, '\0');
    std::error_code ignored;
    const OpenFile file = openResolved(real, ignored);
    // A file that cannot be opened gives an empty text, which neither check below accepts.
    bytes.resize(file ? std::fread(bytes.data(), 1, bytes.size(), file.get()) : 0);
    return bytes;
}

bool isPage(const std::string& suffix, const std::string& beginning) {
    constexpr std::string_view kByteOrderMark = "\xEF\xBB\xBF";
    // Skips a byte order mark and blanks; the next character must be "<". Only the bytes from
    // `beginningOf` are seen, so a page with more blanks than that in front is refused.
    const std::size_t start = beginning.find_first_not_of(" \t\r\n", beginning.starts_with(kByteOrderMark) ? 3 : 0);
    return (suffix == ".html" || suffix == ".htm") && start != std::string::npos && beginning[start] == '<';
}

bool isMedia(const std::string& suffix, const std::string& beginning) {
    struct Kind {
        std::string_view suffix;
        std::size_t markPosition;
        std::string_view mark;
    };
    // A suffix may have several rows, and one that matches is enough. A mark need not stand at the
    // start: that of ".mp4" begins at byte 4.
    constexpr Kind kKinds[] = {{".ogg", 0, "OggS"},     {".ogv", 0, "OggS"},     {".mp3", 0, "ID3"},
                               {".mp3", 0, "\xFF\xFB"}, {".mp3", 0, "\xFF\xFA"}, {".mp3", 0, "\xFF\xF3"},
                               {".mp3", 0, "\xFF\xF2"}, {".mp4", 4, "ftyp"},     {".wmv", 0, "\x30\x26\xB2\x75"}};
    return std::ranges::any_of(kKinds, [&](const Kind& kind) {
        // The size is compared first, since `substr` throws for a position beyond the end.
        return kind.suffix == suffix && beginning.size() > kind.markPosition &&
               std::string_view(beginning).substr(kind.markPosition).starts_with(kind.mark);
    });
}

Status refuse(const fs::path& path, const char* expected) {
    return Failure{"Cannot open " + pathToUtf8(path) + ": it is no " + expected};
}

/// The name behind a link is the one that the desktop goes by.
Status openFile(const fs::path& path, bool (*fits)(const std::string&, const std::string&), const char* expected) {
    const Result<fs::path> real = pathToOpen("open", path);
    if (!real)
        return real.failure();
    // Suffix and bytes are those of the real file, and the desktop gets the same path. A link
    // "intro.ogg" to "setup.exe" is judged as ".exe" and refused.
    if (!fits(lowerCase(pathToUtf8(real->extension())), beginningOf(*real)))
        return refuse(path, expected);
    return openWithDesktop(pathToUtf8(*real));
}

} // namespace

Status openAddress(std::string_view address) {
    const std::size_t colon = address.find(':');
    // A bare "http" is the name of a file.
    const std::string scheme = colon == std::string_view::npos ? "" : lowerCase(std::string(address.substr(0, colon)));
    if (scheme == "mailto")
        return openWithDesktop(withoutBlanks(withoutAttachments(address)));
    if (scheme == "http" || scheme == "https")
        return openWithDesktop(withoutBlanks(address));
    const std::string_view host = address.substr(0, address.find('/'));
    if (host.find(':') != std::string_view::npos || host.starts_with('.') || host.find('.') == std::string_view::npos)
        return Failure{"Cannot open " + std::string(address) + ": it is no web address"};
    return openWithDesktop("http://" + withoutBlanks(address));
}

Status openPage(const fs::path& path) {
    return openFile(path, isPage, "web page");
}

Status openMedia(const fs::path& path) {
    return openFile(path, isMedia, "sound or video");
}

Status openFolder(const fs::path& path) {
    const Result<fs::path> real = pathToOpen("open", path);
    if (!real)
        return real.failure();
    // Without the separator at its end, Windows would rather start a program of that name that lies beside it.
    std::error_code error;
    // A path that cannot be examined counts as no folder.
    return fs::is_directory(*real, error) ? openWithDesktop(pathToUtf8(*real / "")) : refuse(path, "folder");
}

} // namespace tessarine
