#include "common/files/LinkGuard.h"

#include "common/files/Entries.h"
#include "common/files/FreeName.h"
#include "common/files/OtherComputers.h"
#include "common/files/Paths.h"
#include "common/files/ResolvedPath.h"

#include <algorithm>
#include <chrono>
#include <mutex>
#include <optional>
#include <thread>
#include <vector>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

constexpr const char* kLedOutside = "a link leads it out of its folder";

fs::path plainPath(const fs::path& path) {
    const fs::path plain = comparablePath(absolutePath(path.empty() ? "." : path));
    return plain.has_filename() ? plain : plain.parent_path();
}

/// Goes by the names alone.
bool isBelow(const fs::path& folder, const fs::path& path) {
    return std::ranges::mismatch(folder, path).in1 == folder.end();
}

/// Quicker than to resolve every path, since most have no links.
bool passesLink(const fs::path& folder, const fs::path& path) {
    if (std::ranges::count(path, "..") > 0)
        return true;
    fs::path at = folder;
    return std::ranges::any_of(plainPath(path).lexically_relative(folder),
                               [&](const fs::path& name) { return entryKind(at /= name) == EntryKind::Link; });
}

bool isHidden(const fs::path& name) {
    return pathToUtf8(name).starts_with('.');
}

/// Whether a path that ends so, from `name` on, is one of the files that git-annex keeps, each in a folder of its name.
/// A link to all of them would bring what the project does not name.
bool isAnnexed(const fs::path::iterator& name, const fs::path::iterator& end) {
    const fs::path objects = comparablePath("annex/objects");
    const fs::path modules = comparablePath(".git/modules");
    const auto found = std::search(name, end, objects.begin(), objects.end());
    // Those of a submodule lie in ".git/modules/NAME", and the name may be a path.
    const auto [differs, rest] = std::mismatch(modules.begin(), modules.end(), name, found);
    const bool isRepository = differs == modules.end() || (differs == std::next(modules.begin()) && rest == found);
    return isRepository && found != end && *std::prev(end) == *std::prev(end, 2);
}

/// The ".git" of the repository that `folder` lies in. A submodule has only a link or a file there.
fs::path repositoryAround(fs::path folder) {
    const fs::path name = comparablePath(".git");
    while (entryKind(folder / name) != EntryKind::Folder && folder.has_relative_path())
        folder = folder.parent_path();
    return folder / name;
}

struct ConfinedFolder {
    enum class Extent { Tree, NamedTree, FilesOnly };

    /// One of the names that it goes by.
    fs::path name;
    fs::path real;
    Extent extent = Extent::Tree;

    [[nodiscard]] bool holds(const fs::path& path) const {
        if (extent != Extent::FilesOnly)
            return isBelow(name, path);
        return path.parent_path() == name && (!checkComputer(name, path) || !fs::is_directory(statusAt(path)));
    }

    /// Whether `path` may lead to `place`.
    [[nodiscard]] bool allows(const fs::path& path, const fs::path& place, LinkUse use) const {
        const fs::path led = plainPath(place);
        const auto [end, inside] = std::ranges::mismatch(real, led);
        // A repository may hold more than the project.
        if (end != real.end())
            return use == LinkUse::Reading && isAnnexed(inside, led.end()) && isBelow(repositoryAround(real), led);
        if (std::none_of(inside, led.end(), isHidden))
            return true;
        // What is hidden may be named, though not be reached through a link.
        const fs::path named = real / plainPath(path).lexically_relative(name);
        const auto hidden = std::find_if(std::ranges::mismatch(named, led).in2, led.end(), isHidden);
        return hidden == led.end() || (use == LinkUse::Reading && isAnnexed(hidden, led.end()));
    }
};

class ConfinedFolders {
public:
    void add(const fs::path& path, ConfinedFolder::Extent extent) {
        const fs::path real = plainPath(resolvedPath(path));
        const std::scoped_lock lock(m_mutex);
        for (const fs::path& name : {plainPath(path), real}) {
            const auto known = std::ranges::find_if(m_folders, [&](const ConfinedFolder& folder) {
                return folder.name == name && folder.extent == extent;
            });
            // Its owner may have moved it to another disk since, with a link in its place.
            if (known != m_folders.end())
                known->real = real;
            else
                m_folders.push_back({name, real, extent});
        }
    }

    /// The innermost of those that hold `path`.
    [[nodiscard]] std::optional<ConfinedFolder> holderOf(const fs::path& path) {
        // On Windows, whatever looks at the disk comes here first, and so does what is done below.
        static thread_local bool isLooking = false;
        if (isLooking)
            return std::nullopt;
        const std::scoped_lock lock(m_mutex);
        if (m_folders.empty())
            return std::nullopt;
        isLooking = true;
        const ConfinedFolder* holder = nullptr;
        const fs::path plain = plainPath(path);
        for (const ConfinedFolder& folder : m_folders) {
            if ((!holder || folder.name.native().size() > holder->name.native().size()) && folder.holds(plain))
                holder = &folder;
        }
        isLooking = false;
        return holder ? std::optional(*holder) : std::nullopt;
    }

private:
    std::mutex m_mutex;
    std::vector<ConfinedFolder> m_folders;
};

ConfinedFolders& confinedFolders() {
    // Never destroyed: a window that closes last may still write a file.
    static ConfinedFolders& instance = *new ConfinedFolders;
    return instance;
}

/// Links may lead from one place of the project's own folder to another. A folder beside it that the project names may
/// be as wide as the user's home, and holds no other one together with itself.
bool liesInProject(const fs::path& folder) {
    const std::optional<ConfinedFolder> holder = confinedFolders().holderOf(folder);
    return holder && holder->extent == ConfinedFolder::Extent::Tree;
}

bool putBackReplaced(const fs::path& path) {
    const fs::path former = fs::path(path) += kReplacedEnding;
    if (entryKind(former) != EntryKind::File)
        return false;
    // A save that is still at work ends at once, unless its way is barred again and again.
    constexpr std::chrono::milliseconds kPause(20);
    std::this_thread::sleep_for(kPause);
    const Result<HeldFolder> held = HeldFolder::of("move", path);
    return held && !takeName(held->entry().parent_path() / former.filename(), held->entry());
}

} // namespace

void confineLinks(const fs::path& folder) {
    confinedFolders().add(folder, ConfinedFolder::Extent::Tree);
}

void confineNamedFolder(const fs::path& folder) {
    if (!liesInProject(folder))
        confinedFolders().add(folder, ConfinedFolder::Extent::NamedTree);
}

void confineNamedFiles(const fs::path& folder) {
    if (!liesInProject(folder))
        confinedFolders().add(folder, ConfinedFolder::Extent::FilesOnly);
}

Result<fs::path> pathToOpen(std::string_view verb, const fs::path& path) {
    const auto refuse = [&](const char* why) {
        return Failure{"Cannot " + std::string(verb) + " " + pathToUtf8(path) + ": " + why};
    };
    const std::optional<ConfinedFolder> folder = confinedFolders().holderOf(path);
    if (const Status allowed = folder ? checkComputer(folder->name, path) : Status(); !allowed)
        return allowed.failure();
    fs::path real = resolvedPath(path);
    if (folder && !folder->allows(path, real, LinkUse::Reading))
        return refuse(kLedOutside);
    const EntryKind kind = entryKind(real);
    // A library would make a new file where it leads.
    if (kind == EntryKind::Link)
        return refuse("the link leads nowhere");
    if (kind == EntryKind::Other || !canNameEntry(pathToUtf8(real.filename())))
        return refuse("it is no ordinary file");
    return real;
}

bool isStored(const fs::path& path) {
    // Another program may be quicker to put it back, or end its save meanwhile.
    return fs::exists(statusAt(path)) || putBackReplaced(path) || fs::exists(statusAt(path));
}

Result<OpenFile> openToRead(std::string_view verb, const fs::path& path) {
    const Result<fs::path> real = pathToOpen(verb, path);
    if (!real)
        return real.failure();
    std::error_code error;
    OpenFile file = openResolved(*real, error);
    if (!file && error == std::errc::no_such_file_or_directory && isStored(*real))
        file = openResolved(*real, error);
    if (!file)
        return fileFailure(verb, path, error);
    return file;
}

OpenFile openToWrite(const fs::path& path, OpenFor purpose, std::error_code& error) {
    if (const Result<HeldFolder> held = HeldFolder::of("write", path))
        return openFile(held->entry(), purpose, error);
    const bool hasFolder = fs::exists(statusAt(path.parent_path()));
    error = std::make_error_code(hasFolder ? std::errc::permission_denied : std::errc::no_such_file_or_directory);
    return nullptr;
}

bool removeEntry(const fs::path& path) {
    const Result<HeldFolder> held = HeldFolder::of("remove", path);
    std::error_code ignored;
    return held && removeEntry(held->entry(), ignored);
}

Result<HeldFolder> HeldFolder::of(std::string_view verb, const fs::path& entry) {
    const fs::path parent = entry.has_parent_path() ? entry.parent_path() : ".";
    std::optional<ConfinedFolder> folder = confinedFolders().holderOf(parent);
    if (!folder)
        folder = confinedFolders().holderOf(entry);
    // A confined folder itself lies where nothing is confined.
    if (!folder || plainPath(entry) == folder->name)
        return HeldFolder(entry, nullptr);
    if (const Status allowed = checkComputer(folder->name, parent); !allowed)
        return allowed.failure();
    fs::path real = resolvedPath(parent);
    const auto refuse = [&](const std::string& why) {
        return Failure{"Cannot " + std::string(verb) + " " + pathToUtf8(entry) + ": " + why};
    };
    if (!folder->allows(parent, real, LinkUse::Writing))
        return refuse(kLedOutside);
    std::error_code error;
    const Handle handle = hold(real, error);
    if (error)
        return refuse(errorText(error));
    return HeldFolder(handle ? real / entry.filename() : entry, handle);
}

bool isLedOutside(const fs::path& path, LinkUse use) {
    const std::optional<ConfinedFolder> folder = confinedFolders().holderOf(path);
    return folder && passesLink(folder->name, path) &&
           (!checkComputer(folder->name, path) || !folder->allows(path, resolvedPath(path), use));
}

bool isOutOfReach(const fs::path& path) {
    const std::optional<ConfinedFolder> folder = confinedFolders().holderOf(path);
    return folder && !checkComputer(folder->name, path);
}

Status checkLinks(std::string_view verb, const fs::path& path) {
    if (!isLedOutside(path, LinkUse::Writing))
        return {};
    return Failure{"Cannot " + std::string(verb) + " " + pathToUtf8(path) + ": " + kLedOutside};
}

void removeLink(const fs::path& path) {
    if (const EntryKind kind = entryKind(path); kind == EntryKind::Link || kind == EntryKind::Other)
        removeEntry(path);
}

Status removeLinksWithin(const fs::path& folder) {
    const fs::path name = folder.has_filename() ? folder : folder.parent_path();
    if (entryKind(name) == EntryKind::Link)
        return Failure{pathToUtf8(name) + " is a link"};
    if (entryKind(name) != EntryKind::Folder)
        return {};
    std::error_code error;
    for (const fs::path& entry : entriesWithin(name, error)) {
        removeLink(entry);
        if (Status removed = removeLinksWithin(entry); !removed)
            return removed;
    }
    return error ? Status(fileFailure("read", folder, error)) : Status();
}

} // namespace tessarine
