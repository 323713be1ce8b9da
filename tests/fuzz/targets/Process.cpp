#include "tests/fuzz/targets/Process.h"

#include "common/environment/Folders.h"
#include "common/files/qt/QtFiles.h"
#include "tests/support/files/TestFolders.h"

#include <QCoreApplication>
#include <gtest/gtest.h>

#include <cstdlib>

namespace tessarine::fuzz {

void prepareProcess(int& argc, char** argv) {
    test::isolateProcess();
    // Never destroyed: libFuzzer ends the process with exit(), when parts of Qt are gone already.
    [[maybe_unused]] static const auto* application = new QCoreApplication(argc, argv);
    setSystemDir(fromPath(test::binFolder() / "system"));
}

void abortOnFailure() {
    if (testing::Test::HasFailure())
        std::abort();
}

} // namespace tessarine::fuzz
