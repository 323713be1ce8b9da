/*
 * Erases six characters in place; all are ASCII, so UTF-8 sequences stay whole.
 */
#include "viewer/base/XmlChars.h"

#include <string_view>

namespace tessarine::viewer {

void removeXmlChars(std::string& text) {
    std::erase_if(text,
                  [](char character) { return std::string_view("\"'<>/&").find(character) != std::string_view::npos; });
}

} // namespace tessarine::viewer
