/*
 * Walks the "error" elements for those whose source and code fit a failed object, and for each one
 * shows a text and sends a state to an object.
 */
#include "viewer/economy/store/GErrorManager.h"

#include "viewer/economy/common/Widget.h"

namespace tessarine::viewer {

bool GErrorManager::showError(const GObject& source, int code) {
    constexpr int kAnyCode = -1;
    const economy::Widgets ui(*this);
    bool matched = false;
    for (const GDataPtr& mapping : params().findGroup("error")) {
        // A mapping without "errcode" fits every code of its source; one with 3 fits only 3.
        const int mappedCode = mapping->getInt("errcode", kAnyCode);
        if (mapping->getInt("src", kNoId) != source.id() || (mappedCode != kAnyCode && mappedCode != code))
            continue;
        matched = true;
        setParamInt("source", source.id());
        setParamInt("code", code);
        ui[mapping->getInt("textobj", kNoId)].showText(mapping->getInt("text", kNoId));
        ui[mapping->getInt("obj", kNoId)].tell(mapping->getStr("st"));
    }
    return matched;
}

} // namespace tessarine::viewer
