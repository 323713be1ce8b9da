#pragma once

#include <memory>
#include <string_view>

namespace tessarine::viewer {
class GData;
class GHiddenHint;
} // namespace tessarine::viewer

namespace tessarine::viewer::hidden {

class GAction;

/// The types of hint are numbered from 1, as their groups "hnt1" to "hnt11" are.
inline constexpr int kLastActionType = 11;

/// Empty for a number that is no type.
[[nodiscard]] std::string_view hintActionName(int type);
[[nodiscard]] std::unique_ptr<GAction> createAction(int type, GHiddenHint& hint, const GData& element);

} // namespace tessarine::viewer::hidden
