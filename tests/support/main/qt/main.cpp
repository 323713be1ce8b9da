#include "common/environment/Folders.h"
#include "common/files/qt/QtFiles.h"
#include "tests/support/files/TestFolders.h"

#include <QApplication>
#include <gmock/gmock.h>

int main(int argc, char** argv) {
    using namespace tessarine;
    test::isolateProcess();
    testing::InitGoogleMock(&argc, argv);
    const QApplication application(argc, argv);
    setSystemDir(fromPath(test::binFolder() / "system"));
    setToolsDir(fromPath(test::binFolder() / "tools"));
    return RUN_ALL_TESTS();
}
