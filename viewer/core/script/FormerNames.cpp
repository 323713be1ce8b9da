/*
 * Finds a state by a name in its comma-separated "was" list, and tells whether two names lead to
 * the same state.
 */
#include "viewer/core/script/FormerNames.h"

#include "viewer/base/Text.h"

#include <algorithm>

namespace tessarine::viewer {

const GData* findFormerState(const GData& machine, std::string_view name) {
    for (const GDataPtr& element : machine.children()) {
        const std::string formerNames = element->getStr("was");
        if (element->tag() == "st" && std::ranges::count(strTok(formerNames, ","), name) > 0)
            return element.get();
    }
    return nullptr;
}

bool areOneState(const GObject* object, std::string_view one, std::string_view other) {
    // Equal names match even without an object or a state. Otherwise both must resolve to the same
    // present name.
    const std::optional<std::string_view> name = object ? object->findStateName(one) : std::nullopt;
    return one == other || (name && name == object->findStateName(other));
}

} // namespace tessarine::viewer
