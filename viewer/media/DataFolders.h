#pragma once

#include "common/files/Files.h"
#include "common/files/Paths.h"

#include <filesystem>
#include <string>
#include <vector>

namespace tessarine::viewer {

/// Where fonts and shaders are looked for, in order: the game's folders, then beside the program.
using DataFolders = std::vector<std::filesystem::path>;

/// The content of the first file of this name that can be read.
[[nodiscard]] inline std::optional<std::string> readDataFile(const DataFolders& folders, std::string_view name) {
    for (const std::filesystem::path& folder : folders) {
        if (const auto path = containedPath(folder, name)) {
            if (Result<std::string> bytes = readFile(*path))
                return std::move(*bytes);
        }
    }
    return std::nullopt;
}

} // namespace tessarine::viewer
