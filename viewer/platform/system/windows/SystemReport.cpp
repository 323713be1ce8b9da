/*
 * Builds the report's text from what Windows tells about its version, memory, processor, mouse and
 * folders. systemReport() gathers the figures first and then joins the parts in their fixed order,
 * with small helpers for the version, the mouse and the folders. The structures start zeroed, so a
 * question that fails shows as zeros or an empty text and doesn't stop the report.
 */
#include "viewer/platform/system/SystemReport.h"

#include "common/files/Paths.h"
#include "viewer/base/Text.h"

#include <array>
#include <windows.h>

namespace tessarine::viewer {
namespace {

/// The system tells other programs its version only for those that it knows, but not in this way.
OSVERSIONINFOW systemVersion() {
    OSVERSIONINFOW version{};
    // The system tells the structure's variant by its size, so this must be set before the call.
    version.dwOSVersionInfoSize = sizeof version;
    // ntdll.dll is in every Windows process, so it needs neither loading nor freeing.
    const HMODULE library = GetModuleHandleA("ntdll.dll");
    using GetVersion = LONG(WINAPI*)(OSVERSIONINFOW*);
    // Without the function the version stays 0.0.0.
    if (const auto getVersion =
            reinterpret_cast<GetVersion>(reinterpret_cast<void*>(GetProcAddress(library, "RtlGetVersion"))))
        getVersion(&version);
    return version;
}

std::string mouseReport() {
    if (!GetSystemMetrics(SM_MOUSEPRESENT))
        return "   No mouse installed.\n";
    // SPI_GETMOUSE writes three integers, the two thresholds before the speed, so the array must
    // not be shorter.
    std::array<int, 3> parameters{};
    SystemParametersInfoW(SPI_GETMOUSE, 0, parameters.data(), 0);
    const auto& [thresholdX, thresholdY, speed] = parameters;
    return formatText("   Buttons %sswapped.\n", GetSystemMetrics(SM_SWAPBUTTON) ? "" : "not ") +
           formatText("   Speed: %d.\n   Threshold (x,y): %d,%d\n", speed, thresholdX, thresholdY);
}

// `ask` gets the buffer and its size in characters, not bytes. GetCurrentDirectoryW takes the two
// in the other order and is therefore wrapped in a lambda below.
template <typename Ask>
std::string folder(Ask ask) {
    // Zeroed, so that a failed `ask` gives an empty text.
    std::array<wchar_t, MAX_PATH> path{};
    ask(path.data(), static_cast<UINT>(path.size()));
    return pathToUtf8(path.data());
}

} // namespace

std::string systemReport(int screenWidth, int screenHeight, int bitsPerPixel) {
    const OSVERSIONINFOW version = systemVersion();
    SYSTEM_INFO info{};
    // Describes the machine itself even to a 32-bit program on 64-bit Windows, where
    // GetSystemInfo() would describe the emulated one.
    GetNativeSystemInfo(&info);
    MEMORYSTATUSEX memory{};
    // GlobalMemoryStatusEx() fails unless the length is set.
    memory.dwLength = sizeof memory;
    GlobalMemoryStatusEx(&memory);
    // Both addresses become numbers, since the report also gives their distance: 0x10000 and
    // 0x7ffeffff are 2147352575 apart.
    const auto lowest = reinterpret_cast<unsigned long long>(info.lpMinimumApplicationAddress);
    const auto highest = reinterpret_cast<unsigned long long>(info.lpMaximumApplicationAddress);
    return formatText("General:\n   memory = %llu\n", memory.ullTotalPhys) +
           formatText("\nSystem:\n   Windows NT detected  Version %lu.%lu.%lu %s; Platform ID:%lu; \n",
                      version.dwMajorVersion, version.dwMinorVersion, version.dwBuildNumber,
                      pathToUtf8(version.szCSDVersion).c_str(), version.dwPlatformId) +
           formatText("   Screen %d bits per pexel (does not use palettes)\n", bitsPerPixel) +
           formatText("   Screen resolution = (%d,%d)\n", screenWidth, screenHeight) +
           formatText("\nProcessor, memory:\n   NumberOfProcessors: 0x%lx\n", info.dwNumberOfProcessors) +
           processorTypeLine(info.dwProcessorType) +
           formatText("   ProcessorRevision        : 0x%x\n   ProcessorLevel           : 0x%x\n",
                      info.wProcessorRevision, info.wProcessorLevel) +
           formatText("   PageSize                 : %lx\n   Available virtual memory : %llu\n", info.dwPageSize,
                      highest - lowest) +
           formatText("   MinimumApplicationAddress: 0x%llx\n   MaximumApplicationAddress: 0x%llx\n", lowest, highest) +
           formatText("   AllocationGranularity    : 0x%lx\n", info.dwAllocationGranularity) + "\nMouse info:\n" +
           mouseReport() +
           formatText("\nParth:\n   %s\n   %s\n   %s\n\n", folder(GetWindowsDirectoryW).c_str(),
                      folder(GetSystemDirectoryW).c_str(),
                      folder([](wchar_t* path, UINT size) { GetCurrentDirectoryW(size, path); }).c_str());
}

} // namespace tessarine::viewer
