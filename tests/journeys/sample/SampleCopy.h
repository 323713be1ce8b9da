#pragma once

#include "tests/support/files/TestFolders.h"
#include "tests/support/qt/QtTesting.h"

namespace tessarine::test {

/// A working copy of the sample game.
struct SampleCopy : testing::Test {
    SampleCopy() { EXPECT_TRUE(copyFolder(shipped, toPath(folder / "Fireflies"))); }

    const std::filesystem::path shipped = sourceFolder() / "samples/Fireflies";
    QtTemporaryFolder folder;
    const QString project = folder / "Fireflies/Fireflies.ridova";
};

} // namespace tessarine::test
