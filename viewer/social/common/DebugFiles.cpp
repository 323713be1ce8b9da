/*
 * Writes text for developers to files, ignoring failures. A tree of parameters is stripped of its
 * secrets first and then goes through writeDebugFile, which checks the debug mode; appendToLogFile
 * makes no such check.
 */
#include "viewer/social/common/DebugFiles.h"

#include "common/files/Files.h"
#include "common/files/LinkGuard.h"
#include "common/files/ResolvedPath.h"
#include "viewer/core/Engine.h"

namespace tessarine::viewer::social {

void appendToLogFile(const char* file, std::string_view text) {
    // This comes before the opening, so that the text is not appended to whatever file a link
    // points to.
    removeLink(file);
    std::error_code ignored;
    if (const OpenFile log = openToWrite(file, OpenFor::Appending, ignored))
        std::fwrite(text.data(), 1, text.size(), log.get());
}

void writeDebugFile(const GObject& writer, const char* file, std::string_view text) {
    if (writer.engine().debugMode)
        (void)writeFile(file, text, Durability::Derived);
}

void writeDebugTree(const GObject* object, const std::string& file) {
    if (!object || !object->engine().debugMode)
        return;
    // The attributes are removed from a copy, as the object goes on using its own.
    const GDataPtr tree = object->params().copy();
    // The tree holds the objects below this one too, and one of them may be the other keeper of a secret.
    for (std::vector<GDataPtr> open{tree}; !open.empty();) {
        // Taken out of the list before its children are added, which may move the list's storage.
        const GDataPtr element = std::move(open.back());
        open.pop_back();
        element->removeAttr("key");
        element->removeAttr("appSecr");
        std::ranges::copy(element->findGroup("obj"), std::back_inserter(open));
    }
    writeDebugFile(*object, file.c_str(), tree->toXml());
}

} // namespace tessarine::viewer::social
