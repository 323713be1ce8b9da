#include "viewer/core/StateChangeGuard.h"

#include "viewer/base/Log.h"
#include "viewer/core/GObject.h"

#include <utility>

namespace tessarine::viewer {

StateChangeGuard::Level::Level(StateChangeGuard& guard, const GObject& object, Kind kind)
    : m_guard(guard), m_object(object), m_outer(std::exchange(guard.m_innermost, this)), m_kind(kind) {
    if (++guard.m_depth[kind] > kDeepest && !guard.m_stopped) {
        guard.m_stopped = true;
        logError("GObject::state: more than %d nested state changes, stopped at id=%d nm=%s", kDeepest, object.id(),
                 object.getNameOrUnknown());
    }
}

StateChangeGuard::Level::~Level() {
    m_guard.m_innermost = m_outer;
    --m_guard.m_depth[m_kind];
    if (m_guard.m_depth[ByName] == 0 && m_guard.m_depth[ByCode] == 0)
        m_guard.m_stopped = false;
}

bool StateChangeGuard::isChanging(const GObject& object) const {
    const Level* level = m_innermost;
    while (level && &level->m_object != &object)
        level = level->m_outer;
    return level != nullptr;
}

} // namespace tessarine::viewer
