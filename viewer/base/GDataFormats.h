#pragma once

#include "viewer/base/GData.h"

#include <string>
#include <string_view>

namespace tessarine::viewer {

/// Deeper documents are refused, so that no walk of a tree runs out of stack.
inline constexpr int kDeepestElement = 200;

enum class XmlLayout { Indented, OneLine };

/// The text with its XML entities and character references decoded.
[[nodiscard]] std::string unescaped(std::string_view text);

/// Reads the forgiving XML that the editors write: names may start with a digit, and values may hold raw "<", ">" and
/// "&". Text between elements is skipped.
LoadResult readXml(std::string_view text, GData& root);
/// Characters that cannot stand in a name are written as references, which `readXml` takes back.
[[nodiscard]] std::string writeXml(const GData& root, XmlLayout layout);

/// Reads the JSON mirror of a document: attributes are members, and the children of a tag are the array "_tag".
/// Children that carry "ord" are sorted by it, since JSON keeps no order between tags. Texts are escaped as in XML.
LoadResult readJsonMirror(std::string_view text, GData& root);

} // namespace tessarine::viewer
