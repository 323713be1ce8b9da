#pragma once

#include "viewer/base/Math.h"

#include <optional>
#include <string_view>
#include <vector>

namespace tessarine::viewer::memo {

/// Reads the free positions of a level's cards: "(10, 20), (-5.5, 3)".
class GMemoFieldPosParser {
public:
    explicit GMemoFieldPosParser(std::string_view text);

    /// After an error, those before it.
    [[nodiscard]] const std::vector<GVec2f>& points() const { return m_points; }
    /// Where the text stops making sense.
    [[nodiscard]] std::optional<std::size_t> errorOffset() const { return m_errorOffset; }

private:
    [[nodiscard]] bool readPoint(GVec2f& point);
    [[nodiscard]] bool readNumber(float& number);
    [[nodiscard]] bool take(char character);
    void skipSpace();

    std::string_view m_rest;
    std::vector<GVec2f> m_points;
    std::optional<std::size_t> m_errorOffset;
};

} // namespace tessarine::viewer::memo
