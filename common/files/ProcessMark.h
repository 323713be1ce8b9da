#pragma once

// A program that is killed leaves its markers and drafts behind. Signed with its mark, they can be told from those of
// one that is still at work.

#include <filesystem>
#include <string>
#include <string_view>

namespace tessarine {

/// Names this process and this machine, in digits and "-", with the number of the process at the end.
[[nodiscard]] std::string processMark();

/// Whether `text` starts with the mark of a process that has ended. Of another machine's nothing is known.
[[nodiscard]] bool isMarkOfEndedProcess(std::string_view text);

/// What a marker file holds: this process's mark, and where the file lies.
[[nodiscard]] std::string markerText(const std::filesystem::path& marker);

/// Whether a marker file is there, other than one of a process that has ended, or one that was copied with its folder.
[[nodiscard]] bool isMarkerHeld(const std::filesystem::path& marker);

} // namespace tessarine
