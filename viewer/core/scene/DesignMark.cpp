#include "viewer/core/scene/DesignMark.h"

#include "viewer/base/GData.h"

#include <cstdint>

namespace tessarine::viewer {
namespace {

constexpr std::string_view kDesign = "design";

/// FNV-1a: it is saved with the players' games, so it must be the same in every build.
std::uint64_t digestOf(std::string_view text) {
    constexpr std::uint64_t kStart = 14695981039346656037U;
    constexpr std::uint64_t kPrime = 1099511628211U;
    std::uint64_t digest = kStart;
    for (const char byte : text)
        digest = (digest ^ static_cast<unsigned char>(byte)) * kPrime;
    return digest;
}

} // namespace

void markDesign(GData& params) {
    // A clone has its template's.
    if (!params.has(kDesign))
        params.setAttr(kDesign, std::to_string(digestOf(params.toXml())));
}

bool isOfSameDesign(const GData& copy, const GData& params) {
    const std::string design = params.getStr(kDesign);
    return copy.getStr(kDesign, design) == design;
}

bool isAsDesigned(const GData& params) {
    const GDataPtr unmarked = params.copy();
    unmarked->removeAttr(kDesign);
    return params.getStr(kDesign) == std::to_string(digestOf(unmarked->toXml()));
}

} // namespace tessarine::viewer
