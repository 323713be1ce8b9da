#include "common/files/ProcessMark.h"

#include "common/files/Entries.h"
#include "common/files/Files.h"
#include "common/files/Paths.h"
#include "common/files/Processes.h"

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
    std::error_code missing;
    const bool same = std::filesystem::equivalent(marker, original, missing);
    return !missing && !same && readFile(original).valueOr({}) == text;
}

} // namespace

std::string processMark() {
    return machinePrefix() + processIdentity();
}

bool isMarkOfEndedProcess(std::string_view text) {
    return text.starts_with(machinePrefix()) && isIdentityOfEndedProcess(text.substr(machinePrefix().size()));
}

std::string markerText(const std::filesystem::path& marker) {
    return processMark() + '\n' + pathToUtf8(absolutePath(marker));
}

bool isMarkerHeld(const std::filesystem::path& marker) {
    // One that the network keeps from being looked at is there.
    if (statusAt(marker).type() == std::filesystem::file_type::not_found)
        return false;
    const std::string text = readFile(marker).valueOr({});
    return !isMarkOfEndedProcess(text) && !isCopy(marker, text);
}

} // namespace tessarine
