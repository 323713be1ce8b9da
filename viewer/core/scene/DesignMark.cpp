#include "viewer/core/scene/DesignMark.h"

#include "viewer/base/GData.h"

#include <cstdint>

namespace tessarine::viewer {
namespace {

constexpr std::string_view kDesign = "design";

} // namespace

void markDesign(GData& params) {
    // A clone has its template's.
    if (params.has(kDesign))
        return;
    std::uint64_t digest = 14695981039346656037U;
    for (const char byte : params.toXml())
        digest = (digest ^ static_cast<unsigned char>(byte)) * 1099511628211U;
    params.setAttr(kDesign, std::to_string(digest));
}

bool isOfSameDesign(const GData& copy, const GData& params) {
    const std::string design = params.getStr(kDesign);
    return copy.getStr(kDesign, design) == design;
}

} // namespace tessarine::viewer
