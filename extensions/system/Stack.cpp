#include "extensions/system/Stack.h"

#include <cstdio>
#include <cstring>
#include <dlfcn.h>
#include <string_view>
#include <unwind.h>

namespace tessarine::extensions {

namespace {

constexpr std::size_t kReportSize = 16384;
constexpr char kFrameLine[] = "module:%s, vaddr:0x%.8x, function:%s, offset:0x%.8x<br>";
constexpr std::size_t kRoomForNumbers = 64;

void backTraceCollect(std::string& report, std::uintptr_t address) {
    Dl_info place{};
    if (dladdr(reinterpret_cast<void*>(address), &place) == 0)
        place = {};
    const std::string_view module = place.dli_fname ? place.dli_fname : "";
    const std::size_t size = module.size() + (place.dli_sname ? std::strlen(place.dli_sname) : 0) +
                             std::strlen(kFrameLine) + kRoomForNumbers;
    if (report.size() + size > kReportSize)
        return;
    const bool isLibrary = module.find(".so") != module.npos;
    const std::uintptr_t base = isLibrary ? reinterpret_cast<std::uintptr_t>(place.dli_fbase) : 0;
    const std::uintptr_t offset = place.dli_saddr ? address - reinterpret_cast<std::uintptr_t>(place.dli_saddr) : 0;
    std::string line(size, '\0');
    std::snprintf(line.data(), size, kFrameLine, module.empty() ? "<unknown>" : place.dli_fname,
                  static_cast<unsigned>(address - base), place.dli_sname ? place.dli_sname : "<unknown>",
                  static_cast<unsigned>(offset));
    report += line.c_str();
}

} // namespace

Stack currentStack() {
    Stack stack;
    _Unwind_Backtrace(
        [](_Unwind_Context* context, void* collected) -> _Unwind_Reason_Code {
            auto& [frames, size] = *static_cast<Stack*>(collected);
            if (const std::uintptr_t address = _Unwind_GetIP(context); address != 0)
                frames[size++] = address;
            return size < frames.size() ? _URC_NO_REASON : _URC_END_OF_STACK;
        },
        &stack);
    return stack;
}

std::string describeStack(const std::string& heading, const Stack& stack) {
    std::string report = heading + "<br><b>Backtrace:</b><br>";
    for (std::size_t frame = 0; frame < stack.size; ++frame)
        backTraceCollect(report, stack.frames[frame]);
    return report;
}

} // namespace tessarine::extensions
