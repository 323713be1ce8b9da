#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace tessarine::viewer {
class OptionsStore;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

/// How many gifts the player has sent today, by the local calendar, and to whom.
struct DailyGifts {
    int count = 0;
    std::vector<std::string> recipients;

    /// `key` is the element of the player's options that holds them. What was stored on another day is gone.
    [[nodiscard]] static DailyGifts load(const OptionsStore& options, const std::string& key, std::int64_t now);
    void save(OptionsStore& options, const std::string& key, std::int64_t now) const;

    void record(const std::string& recipient);
    [[nodiscard]] bool wentTo(const std::string& recipient) const;
};

} // namespace tessarine::viewer::social
