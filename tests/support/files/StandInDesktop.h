#pragma once

#include "tests/support/files/TemporaryFolder.h"

#include <filesystem>

namespace tessarine::test {

/// Makes a program "xdg-open" in `folder` that opens nothing, and notes what it was asked to open in the file "opened"
/// beside itself, in a line each.
inline void writeStandInDesktop(const TemporaryFolder& folder, const std::string& name = "") {
    using std::filesystem::perms;
    std::filesystem::permissions(folder.write(name + "xdg-open", "#!/bin/sh\necho \"$*\" >> \"${0%/*}/opened\"\n"),
                                 perms::owner_all);
}

} // namespace tessarine::test
