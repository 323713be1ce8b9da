#pragma once

#include "common/files/Files.h"

namespace tessarine::viewer {

/// Writes a file of the player's folder, also over a write-protected one: saves that were copied from a disc come so.
Status writeSave(const std::filesystem::path& path, std::string_view bytes,
                 Durability durability = Durability::Precious);

} // namespace tessarine::viewer
