/*
 * Builds the report's text on POSIX systems from uname(), sysconf() and the standard library. The
 * processor's name is first turned into the type number that processorTypeLine() expects, so both
 * platforms share that line.
 */
#include "viewer/platform/system/SystemReport.h"

#include "viewer/base/Text.h"

#include <filesystem>
#include <thread>

#include <sys/utsname.h>
#include <unistd.h>

namespace tessarine::viewer {
namespace {

// "i686" gives 586 like "i586". An unknown name such as "aarch64" gives 0, which is reported as
// not detected.
unsigned long processorType(std::string_view machine) {
    if (machine == "x86_64")
        return 8664;
    if (machine == "i386" || machine == "i486")
        return machine == "i386" ? 386 : 486;
    return machine == "i586" || machine == "i686" ? 586 : 0;
}

} // namespace

std::string systemReport(int screenWidth, int screenHeight, int bitsPerPixel) {
    // Zeroed, so that the texts are empty if uname() fails.
    utsname system{};
    uname(&system);
    // With an error code current_path() gives an empty path when the folder is gone, where it
    // would otherwise throw.
    std::error_code ignored;
    const long pageSize = sysconf(_SC_PAGESIZE);
    // The count of pages is widened before the multiplication, as a 32-bit long would overflow:
    // 4194304 pages of 4096 bytes are 17179869184.
    return formatText("General:\n   memory = %lld\n", static_cast<long long>(sysconf(_SC_PHYS_PAGES)) * pageSize) +
           formatText("\nSystem:\n   %s detected  Version %s %s %s\n", system.sysname, system.release, system.version,
                      system.machine) +
           formatText("   Screen %d bits per pexel (does not use palettes)\n", bitsPerPixel) +
           formatText("   Screen resolution = (%d,%d)\n", screenWidth, screenHeight) +
           formatText("\nProcessor, memory:\n   NumberOfProcessors: 0x%x\n", std::thread::hardware_concurrency()) +
           processorTypeLine(processorType(system.machine)) +
           formatText("   PageSize                 : %lx\n", pageSize) + "\nMouse info:\n   Handled by the desktop.\n" +
           formatText("\nParth:\n   %s\n\n", std::filesystem::current_path(ignored).c_str());
}

} // namespace tessarine::viewer
