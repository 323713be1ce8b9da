#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tessarine::viewer::social {

/// The data of a request that carries gifts: "3,<sender>,<item>,..." or, from older games, "1,<item>,...".
struct GiftData {
    /// The first number; -666 when there is none.
    int kind = -666;
    /// Empty in the older form, where the request names its sender.
    std::string senderId;
    /// Empty for every other kind of request.
    std::vector<int> items;

    [[nodiscard]] static GiftData parse(std::string_view data);
    [[nodiscard]] static std::string format(const std::string& senderId, int item);
};

} // namespace tessarine::viewer::social
