#pragma once

#include <string>

namespace tessarine::viewer {

/// Drops every character that means something in XML, so that a name can stand in an attribute or a path as it is.
void removeXmlChars(std::string& text);

} // namespace tessarine::viewer
