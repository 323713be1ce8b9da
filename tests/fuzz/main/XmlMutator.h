#pragma once

#include <string>

namespace tessarine::fuzz {

/// Changes one attribute or element and leaves the text well-formed, which a change of random bytes seldom does, so
/// that the input gets past the XML parser to the code behind it. False when the text has nothing to change.
[[nodiscard]] bool mutateXml(std::string& text, unsigned seed);

} // namespace tessarine::fuzz
