#pragma once

namespace tessarine::viewer {

class GData;

/// Marks parameters, as the designer wrote them, so that a copy saved from another design can be told apart.
void markDesign(GData& params);
/// True also for a copy without a mark.
[[nodiscard]] bool isOfSameDesign(const GData& copy, const GData& params);
/// Whether marked parameters still are what the designer wrote.
[[nodiscard]] bool isAsDesigned(const GData& params);

} // namespace tessarine::viewer
