#include "viewer/platform/Startup.h"

#include <string>
#include <vector>

int main(int argc, char** argv) {
    return tessarine::viewer::start(std::vector<std::string>(argv + 1, argv + argc));
}
