#pragma once

#include "viewer/core/options/OptionsStore.h"

namespace tessarine::viewer {

/// The option that names this copy of the game where several devices meet, and the group that holds the purchase ids of
/// each copy.
inline constexpr const char* kInstallId = "install";
inline constexpr const char* kPurchasesByInstall = "purchases_by";

/// Made when it is first needed.
[[nodiscard]] std::string installId(OptionsStore& options);

} // namespace tessarine::viewer
