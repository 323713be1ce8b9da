/*
 * Keeps the state changes in progress as a chain of `Level` objects, each linked to the one around
 * it, so they have to end in reverse order. Once the chain is too deep, every level in it reads
 * false until the outermost one ends.
 */
#include "viewer/core/StateChangeGuard.h"

#include "viewer/base/Log.h"
#include "viewer/core/GObject.h"

#include <utility>

namespace tessarine::viewer {

StateChangeGuard::Level::Level(StateChangeGuard& guard, const GObject& object, std::optional<int> code)
    : m_guard(guard), m_object(object), m_outer(std::exchange(guard.m_innermost, this)), m_code(code) {
    // The 257th open change of one kind sets the stop, and only that one is logged.
    if (++guard.m_depth[code.has_value()] > kDeepest && !guard.m_stopped) {
        guard.m_stopped = true;
        logError("GObject::state: more than %d nested state changes, stopped at id=%d nm=%s", kDeepest, object.id(),
                 object.getNameOrUnknown());
    }
}

StateChangeGuard::Level::~Level() {
    m_guard.m_innermost = m_outer;
    --m_guard.m_depth[m_code.has_value()];
    if (!m_outer)
        m_guard.m_stopped = false;
}

bool StateChangeGuard::isChanging(const GObject& object) const {
    const Level* level = m_innermost;
    while (level && &level->m_object != &object)
        level = level->m_outer;
    return level != nullptr;
}

bool StateChangeGuard::isRepeated() const {
    // A level must be in progress here, as the innermost one is what those around it are compared
    // with.
    const Level* level = m_innermost->m_outer;
    while (level && (&level->m_object != &m_innermost->m_object || level->m_code != m_innermost->m_code))
        level = level->m_outer;
    return level != nullptr;
}

} // namespace tessarine::viewer
