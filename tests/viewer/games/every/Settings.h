#pragma once

#include "viewer/base/Random.h"

#include <string>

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

} // namespace tessarine::test
