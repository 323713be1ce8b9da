#pragma once

#include "viewer/base/Random.h"

#include <string>
#include <string_view>
#include <vector>

namespace tessarine::test {

struct OtherSettings {
    /// The "obj" elements.
    std::string objects;
    /// What has changed, as "id.setting=value".
    std::string changes;
};
/// Draws other settings for the games among the objects, each within the whole range that the editor offers for it.
/// References, texts, and what every object has stay as they are.
[[nodiscard]] OtherSettings withRandomSettings(const std::string& objects, viewer::Random& dice);

/// Leaves out some of the settings that withRandomSettings changes.
[[nodiscard]] OtherSettings withoutSomeSettings(const std::string& objects, viewer::Random& dice);

/// The blocks in which a game of this type names objects and the states to put them into when something happens.
[[nodiscard]] const std::vector<std::string>& groupsOfStates(std::string_view type);

} // namespace tessarine::test
