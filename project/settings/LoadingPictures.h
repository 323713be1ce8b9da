#pragma once

#include "common/files/Result.h"

#include <QList>
#include <QString>

#include <array>

namespace tessarine::level {

/// The images of a game's loading screen, kept by their ids in the project's "app.icf".
struct LoadingPictures {
    /// What turns meanwhile, then the background and the bar of the game's start, and those of every other screen.
    static constexpr std::array kKeys{"activity", "firstBg", "firstBar", "usualBg", "usualBar"};

    [[nodiscard]] static LoadingPictures read(const QString& projectFolder);
    /// All that the game may show. What "app.icf" leaves out may stand in a build's "platform.icf".
    [[nodiscard]] static QList<int> allIn(const QString& projectFolder);
    Status save(const QString& projectFolder) const;

    /// In the order of the keys; -1 for none.
    std::array<int, kKeys.size()> ids{};
};

} // namespace tessarine::level
