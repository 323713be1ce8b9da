#pragma once

#include "viewer/base/GData.h"

#include <optional>

namespace tessarine::viewer {

/// Displays note beside a value what they have told of it, as "coins_told100" beside "coins". Such a note can have
/// limits: whoever takes the value beyond them has it forgotten, also where no display sees that, and it is told anew
/// once the value comes back.
struct ValueNote {
    std::string text;
    std::optional<float> least = std::nullopt;
    std::optional<float> most = std::nullopt;

    [[nodiscard]] static ValueNote read(std::string_view saved);
    [[nodiscard]] std::string toText() const;
    /// For whoever has changed a value.
    static void forgetBeyondLimits(GData& tree, std::string_view path);
};

} // namespace tessarine::viewer
