#pragma once

#include <string_view>

// Files in the working folder that show a developer what was sent and received. One that cannot be written is skipped.

namespace tessarine::viewer {
class GObject;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

void appendToLogFile(const char* file, std::string_view text);
/// Only in debug mode, as the next.
void writeDebugFile(const GObject& writer, const char* file, std::string_view text);
/// An object's parameters without its keys and secrets; nothing for a null object.
void writeDebugTree(const GObject* object, const std::string& file);

} // namespace tessarine::viewer::social
