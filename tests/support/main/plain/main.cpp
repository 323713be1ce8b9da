/*
 * Isolates the process, then runs the tests with GoogleMock set up.
 */
#include "tests/support/files/TestFolders.h"

#include <gmock/gmock.h>

int main(int argc, char** argv) {
    tessarine::test::isolateProcess();
    testing::InitGoogleMock(&argc, argv);
    return RUN_ALL_TESTS();
}
