#pragma once

#include "viewer/core/options/OptionsStore.h"

namespace tessarine::viewer {

class Engine;

/// The option that names this copy of the game where several devices meet, and the group that holds the purchase ids of
/// each run. Older games have counted them for each copy.
inline constexpr const char* kInstallId = "install";
inline constexpr const char* kPurchasesByInstall = "purchases_by";

/// Made when it is first needed.
[[nodiscard]] std::string installId(OptionsStore& options);
/// Under which purchases are counted. `installId` may have come with a save folder that was copied to a second device,
/// where each may buy before they meet.
[[nodiscard]] std::string runId(Engine& engine);
/// For options that are replaced: the former ones may hold more purchases of this run.
void forgetRunId(Engine& engine);

} // namespace tessarine::viewer
