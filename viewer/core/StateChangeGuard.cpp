#include "viewer/core/StateChangeGuard.h"

#include "viewer/base/Log.h"
#include "viewer/core/GObject.h"

namespace tessarine::viewer {

StateChangeGuard::Level::Level(StateChangeGuard& guard, const GObject& object, Kind kind)
    : m_guard(guard), m_kind(kind) {
    if (++guard.m_depth[kind] > kDeepest && !guard.m_stopped) {
        guard.m_stopped = true;
        logError("GObject::state: more than %d nested state changes, stopped at id=%d nm=%s", kDeepest, object.id(),
                 object.getNameOrUnknown());
    }
}

StateChangeGuard::Level::~Level() {
    --m_guard.m_depth[m_kind];
    if (m_guard.m_depth[ByName] == 0 && m_guard.m_depth[ByCode] == 0)
        m_guard.m_stopped = false;
}

} // namespace tessarine::viewer
