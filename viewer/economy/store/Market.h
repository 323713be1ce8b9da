#pragma once

#include <string>
#include <string_view>

namespace tessarine::viewer {
class GameConfig;
}

namespace tessarine::viewer::economy {

enum class MarketKind {
    Ios = 1,
    AndroidApi2,
    Android,
    Amazon,
    Fortumo,
    Samsung,
    WildTangent,
    WindowsPhone,
    BlackBerry,
    Windows,
    Netmarble,
    WebOk,
    WebVk,
    WebYa,
    WebFacebook,
    OpenIab,
};

/// The market that the game was built for.
struct Market {
    /// A market that is not known keeps its name and is treated as the first kind.
    [[nodiscard]] static Market of(const GameConfig& config);

    std::string name;
    MarketKind kind = MarketKind::Ios;
    /// The attribute of a product that holds its id at this market.
    std::string_view idKey;
};

} // namespace tessarine::viewer::economy
