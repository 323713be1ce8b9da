#include "common/desktop/GameFolder.h"

#include "common/desktop/Desktop.h"
#include "common/files/Drafts.h"
#include "common/files/Entries.h"
#include "common/files/Files.h"
#include "common/files/LinkGuard.h"
#include "common/files/Names.h"
#include "common/files/Paths.h"

#include <algorithm>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

constexpr const char* kGames = "Tarvelmont Games";
/// Every start of the Viewer has left this file among the saved games. Another program's folder lacks it.
constexpr const char* kMark = "viewer.info";

/// `publisher` and `title`, each made fit for a folder by `fit`, or else what stands in for it.
fs::path folderOf(std::string_view publisher, std::string_view title, std::string (*fit)(std::string_view)) {
    const auto nameOf = [&](std::string_view wanted, const char* fallback) {
        std::string name(wanted);
        std::ranges::replace_if(
            name, [](char letter) { return letter == '/' || letter == '\\'; }, '_');
        name = canNameEntry(name) ? name : fit(name);
        return isPlainName(name) ? pathFromUtf8(name) : fs::path(fallback);
    };
    return nameOf(publisher, "Tarvelmont") / nameOf(title, "Viewer");
}

Status copySaves(const fs::path& from, const fs::path& to) {
    if (Status made = makeFolder(to); !made)
        return made;
    std::error_code error;
    for (fs::directory_iterator it(from, error); !error && it != fs::directory_iterator(); it.increment(error)) {
        const fs::path target = to / it->path().filename();
        Status copied;
        if (entryKind(*it) == EntryKind::Folder)
            copied = copySaves(*it, target);
        else if (std::error_code ignored; fs::is_regular_file(*it, ignored) && !isDraft(*it) && !isLedOutside(*it))
            copied = copyFile(*it, target);
        if (!copied)
            return copied;
    }
    return error ? Status(fileFailure("read", from, error)) : Status();
}

/// The copy appears at once and whole, whoever else is making one. The old files stay for an earlier version.
bool bringSaves(const fs::path& from, const fs::path& to) {
    confineLinks(from);
    const fs::path draft = draftBeside(to);
    std::error_code error;
    if (copySaves(from, draft))
        fs::rename(draft, to, error);
    static_cast<void>(removeFolder(draft));
    return fs::is_directory(to, error);
}

fs::path findOrMakeFolder(const fs::path& data, std::string_view publisher, std::string_view title) {
    const fs::path name = folderOf(publisher, title, portableName);
    const fs::path folder = data / kGames / name;
    std::error_code ignored;
    if (fs::is_directory(folder, ignored))
        return folder;
    static_cast<void>(makeFolder(folder.parent_path()));
    // Games whose titles Windows does not take, such as "Quiz:Animals", once had one folder for all.
    const fs::path shared = data / kGames / folderOf(publisher, title, [](std::string_view) { return std::string(); });
    for (const fs::path& former : {data / name, shared}) {
        // A disk that is full now may take the copy at the next start.
        if (former != folder && fs::is_regular_file(former / kMark, ignored) && !bringSaves(former, folder))
            return former;
    }
    // A player who deletes the new ones must not get the old game back.
    removeEntry(data / name / kMark, ignored);
    static_cast<void>(makeFolder(folder));
    return folder;
}

} // namespace

fs::path gameFolder(std::string_view publisher, std::string_view title) {
    const fs::path data = applicationData();
    if (data.empty())
        return ".";
    fs::path folder = findOrMakeFolder(data, publisher, title);
    // Saved games that somebody passes on may hold links too.
    confineLinks(folder);
    return folder;
}

} // namespace tessarine
