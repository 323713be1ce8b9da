/*
 * Copies a shipped sample into a temporary folder, so that a test can change or delete it without
 * touching the original.
 */
#pragma once

#include "tests/support/files/TestFolders.h"
#include "tests/support/qt/QtTesting.h"

namespace tessarine::test {

/// A working copy of a sample game.
struct SampleCopy {
    explicit SampleCopy(const QString& sample) : name(sample) { EXPECT_TRUE(copyFolder(shipped, toPath(copy))); }

    // Members are initialised in this order, and the later ones are built from the earlier, so it
    // must stay.
    const QString name;
    const std::filesystem::path shipped = sourceFolder() / "samples" / name.toStdString();
    QtTemporaryFolder folder;
    const QString copy = folder / name;
    const QString project = copy + '/' + name + ".ridova";
};

} // namespace tessarine::test
