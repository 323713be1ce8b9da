/*
 * Words the report's processor line from a type number; 8664, for one, takes the default and reads
 * "NOT DETECTED = 8664".
 */
#include "viewer/platform/system/SystemReport.h"

#include "viewer/base/Text.h"

namespace tessarine::viewer {

std::string processorTypeLine(unsigned long type) {
    switch (type) {
    case 386:
    case 486:
        return formatText("   ProcessorType: PROCESSOR_INTEL_%lu\n", type);
    case 586:
        return "   ProcessorType: PROCESSOR_INTEL_PENTIUM\n";
    default:
        return formatText("   ProcessorType: NOT DETECTED = %lu\n", type);
    }
}

} // namespace tessarine::viewer
