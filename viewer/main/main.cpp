/*
 * Prepares the system first, then runs the viewer and returns its exit code.
 */
#include "common/desktop/Arguments.h"
#include "viewer/main/Surroundings.h"
#include "viewer/platform/Startup.h"

int main(int argc, char** argv) {
    tessarine::viewer::prepareSurroundings();
    return tessarine::viewer::start(tessarine::programArguments(argc, argv));
}
