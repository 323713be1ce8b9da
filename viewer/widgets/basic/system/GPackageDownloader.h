#pragma once

#include "viewer/base/Text.h"

#include <map>

namespace tessarine::viewer {

/// Knows the folder of each downloaded content pack. The desktop downloads none itself.
class GPackageDownloader {
public:
    /// A pack keeps the folder that it was given first.
    const std::string& getPackDir(const std::string& packName, int packId) {
        return m_folders.try_emplace(packName, formatText("imgs%d/", packId)).first->second;
    }

private:
    std::map<std::string, std::string> m_folders;
};

} // namespace tessarine::viewer
