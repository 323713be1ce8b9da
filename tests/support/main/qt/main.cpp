/*
 * Runs tests that need a QApplication. Isolation comes first, because Qt chooses its platform from
 * the environment when the application is made. GoogleMock then takes its own flags out of the
 * arguments before Qt reads them.
 */
#include "common/environment/Folders.h"
#include "common/files/qt/QtFiles.h"
#include "tests/support/files/TestFolders.h"
#include "tests/support/qt/OtherProcess.h"

#include <QApplication>
#include <gmock/gmock.h>

#include <memory>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/lsan_interface.h>
#endif

namespace {

// The count is passed by reference because QApplication goes on using it for as long as it lives.
std::unique_ptr<QApplication> createApplication(int& argc, char** argv) {
#ifdef __SANITIZE_ADDRESS__
    // Qt's offscreen platform never frees the screen that it makes here.
    const __lsan::ScopedDisabler notOurs;
#endif
    return std::make_unique<QApplication>(argc, argv);
}

} // namespace

int main(int argc, char** argv) {
    using namespace tessarine;
    test::isolateProcess();
    testing::InitGoogleMock(&argc, argv);
    const auto application = createApplication(argc, argv);
    setSystemDir(fromPath(test::binFolder() / "system"));
    setToolsDir(fromPath(test::binFolder() / "tools"));
    test::OtherProcess::doPart();
    return RUN_ALL_TESTS();
}
