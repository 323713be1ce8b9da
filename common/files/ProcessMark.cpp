#include "common/files/ProcessMark.h"

#include "common/files/Entries.h"
#include "common/files/Files.h"
#include "common/files/LockHolder.h"
#include "common/files/OtherComputers.h"
#include "common/files/Paths.h"
#include "common/files/Processes.h"

#include <charconv>
#include <utility>

namespace tessarine {

namespace {

const std::string& machinePrefix() {
    static const std::string prefix = std::to_string(std::hash<std::string>()(machineIdentity())) + '-';
    return prefix;
}

/// The original must still be there: a folder may also have been moved under its user's hands.
bool isCopy(const std::filesystem::path& marker, const std::string& text) {
    const std::size_t line = text.find('\n');
    if (line == std::string::npos || !text.starts_with(machinePrefix()))
        return false;
    const std::filesystem::path original = pathFromUtf8(std::string_view(text).substr(line + 1));
    // Whoever was once sent a marker of this machine can write one.
    if (!checkComputer(marker, original))
        return false;
    std::error_code missing;
    const bool same = std::filesystem::equivalent(marker, original, missing);
    return !missing && !same && readFile(original).valueOr({}) == text;
}

} // namespace

// The system gives the number of an ended process to another one, so the time of its start goes with it.

std::string processMark() {
    // Every file that is written asks for it. A process that was split off from this one has a start of its own.
    struct Known {
        std::int64_t process = 0;
        std::uint64_t start = 0;
    };
    static thread_local Known known;
    if (const std::int64_t process = ownProcess(); known.process != process)
        known = {process, startOfProcess(process)};
    return machinePrefix() + std::to_string(known.start) + '-' + std::to_string(known.process);
}

bool isMarkOfEndedProcess(std::string_view text) {
    if (!text.starts_with(machinePrefix()))
        return false;
    text.remove_prefix(machinePrefix().size());
    const char* const end = text.data() + text.size();
    std::uint64_t start = 0;
    std::uint32_t process = 0;
    const char* const dash = std::from_chars(text.data(), end, start).ptr;
    if (dash == end || *dash != '-' || std::from_chars(dash + 1, end, process).ec != std::errc()) {
        // Older versions give the number alone.
        process = static_cast<std::uint32_t>(std::exchange(start, 0));
    }
    if (process == 0)
        return false;
    if (hasProcessEnded(process))
        return true;
    const std::uint64_t startOfNamesake = startOfProcess(process);
    return start != 0 && startOfNamesake != 0 && startOfNamesake != start;
}

std::string markerText(const std::filesystem::path& marker) {
    return processMark() + '\n' + pathToUtf8(absolutePath(marker));
}

bool isMarkerHeld(const std::filesystem::path& marker) {
    // One that the network keeps from being looked at is there.
    if (statusAt(marker).type() == std::filesystem::file_type::not_found)
        return false;
    const std::string text = readFile(marker).valueOr({});
    // On a full disk only the name beside it tells whose it is.
    if (text.empty())
        return !removeAbandonedLock(marker);
    return !isMarkOfEndedProcess(text) && !isCopy(marker, text);
}

} // namespace tessarine
