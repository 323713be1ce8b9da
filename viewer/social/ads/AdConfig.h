#pragma once

#include "viewer/social/ads/AdRules.h"

#include <string>
#include <vector>

namespace tessarine::viewer::social {

/// A provider's share, by the provider's "type".
struct IGAdChannel {
    std::string name;
    int prob = 0;
};

/// What the server says of one placement.
struct IGAdPlacement {
    std::string name;
    AdRules rules;
    std::vector<IGAdChannel> channels;
};

/// Reads a served configuration: JSON, deflated and scrambled. Nothing for one that is broken or has no "placements".
[[nodiscard]] std::optional<std::vector<IGAdPlacement>> readAdConfig(std::string_view served);

} // namespace tessarine::viewer::social
