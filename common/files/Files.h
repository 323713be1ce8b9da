#pragma once

#include "common/files/AtomicFile.h"
#include "common/files/Result.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace tessarine {

using Durability = AtomicFile::Durability;
using BeforeReplacing = AtomicFile::BeforeReplacing;

/// What a copy does about a file that is already there.
enum class IfExists { Fail, Replace, Skip };

Result<std::string> readFile(const std::filesystem::path& path);

/// Replaces or creates a file in one step; its folder must exist.
Status writeFile(const std::filesystem::path& path, std::string_view bytes,
                 Durability durability = Durability::Precious);

/// Copies a file, and who may read and write it; the owner always may. No copy is a program that can be started.
/// An old target goes only once the copy is whole.
Status copyFile(const std::filesystem::path& source, const std::filesystem::path& target,
                IfExists ifExists = IfExists::Fail, Durability durability = Durability::Precious);

/// Creates a folder with its missing parents.
Status makeFolder(const std::filesystem::path& folder);

/// Copies a tree, hidden files included, and stops at the first failure. Links are copied as links, never followed;
/// one that leads out of a folder whose links are confined is left out, and so is what a version control keeps there.
/// A source that does not exist is nothing to copy.
Status copyFolder(const std::filesystem::path& source, const std::filesystem::path& target,
                  IfExists ifExists = IfExists::Fail);

/// Removes a tree. Links are removed, never followed. A folder that does not exist is already gone.
Status removeFolder(const std::filesystem::path& folder);

/// Removes the sub-folders that hold no files, and the folder itself when that leaves it empty.
Status removeEmptyFolders(const std::filesystem::path& folder);

} // namespace tessarine
