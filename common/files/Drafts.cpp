/*
 * Names drafts with the prefix, the mark of this process and a random number, and clears away
 * those that ended processes left. draftBeside does the clearing before it makes a name, once for
 * each spelling of a folder while the program runs.
 */
#include "common/files/Drafts.h"

#include "common/files/Entries.h"
#include "common/files/Paths.h"
#include "common/files/ProcessMark.h"

#include <cstdint>
#include <mutex>
#include <random>
#include <unordered_set>

namespace tessarine {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kPrefix = ".saving-";

/// Listing a folder for each file that goes into it would slow an export down.
bool isFirstVisit(const fs::path& folder) {
    static std::mutex mutex;
    static std::unordered_set<fs::path::string_type> visited;
    const std::scoped_lock lock(mutex);
    return visited.insert(folder.native()).second;
}

void removeAbandonedDrafts(const fs::path& folder) {
    std::error_code ignored;
    for (const fs::path& entry : entriesWithin(folder, ignored)) {
        // The test for the prefix comes first, because substr would throw on a name that is
        // shorter than it.
        if (isDraft(entry) && isMarkOfEndedProcess(pathToUtf8(entry.filename()).substr(kPrefix.size())))
            removeTree(entry);
    }
}

} // namespace

fs::path draftBeside(const fs::path& target) {
    const fs::path folder = target.has_parent_path() ? target.parent_path() : ".";
    if (isFirstVisit(folder))
        removeAbandonedDrafts(folder);
    // Each thread has its own device, so drawing a number needs no lock.
    static thread_local std::random_device device;
    const std::uint64_t number = std::uniform_int_distribution<std::uint64_t>()(device);
    return folder / (std::string(kPrefix) + processMark() + '-' + std::to_string(number));
}

bool isDraft(const fs::path& path) {
    return pathToUtf8(path.filename()).starts_with(kPrefix);
}

} // namespace tessarine
