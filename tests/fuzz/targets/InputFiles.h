#pragma once

#include "tests/support/files/TemporaryFolder.h"

#include <initializer_list>
#include <string_view>

namespace tessarine::fuzz {

/// One of the files that an input is made of.
struct InputFile {
    std::string_view name;
    /// For an input that leaves the file out or empty.
    std::string_view fallback;
};

/// Cuts the input at its lines of "=====" and writes the pieces as these files, in order. Gives what is left.
std::string_view writeFiles(const test::TemporaryFolder& folder, std::string_view input,
                            std::initializer_list<InputFile> files);

/// Fills the folder with a small project, "project.ridova", and puts the input's files in the place of its layout, its
/// project file, "viewer.xml" and, for a split project, the screen 1 and the scene 3. Gives what is left.
std::string_view writeProject(const test::TemporaryFolder& folder, std::string_view input);

} // namespace tessarine::fuzz
