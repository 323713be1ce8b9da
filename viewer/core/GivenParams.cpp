/*
 * Collects parameter paths until an object reads them, then keeps the list for questions about
 * that reading. The first `add` after a reading empties it, and so does a second reading with no
 * `add` between. The questions compare whole path segments.
 */
#include "viewer/core/GivenParams.h"

#include <algorithm>
#include <utility>

namespace tessarine::viewer {
namespace {

// With the key "text", the path "text.size" matches but "texture" doesn't, since the character
// after the key is no dot.
bool isWithinAny(std::string_view path, GivenParams::Keys keys) {
    return std::ranges::any_of(keys, [path](std::string_view key) {
        return path.starts_with(key) && (path.size() == key.size() || path[key.size()] == '.');
    });
}

} // namespace

void GivenParams::add(std::string_view path, std::string_view value, const std::optional<std::string>& former) {
    if (std::exchange(m_isRead, false))
        m_params.clear();
    auto known = std::ranges::find(m_params, path, &Param::path);
    if (known == m_params.end())
        known = m_params.insert(known, {std::string(path), former});
    else if (!former)
        known->former.reset();
    // An entry keeps its first `former` until an `add` without one clears it. From then on no
    // value counts as repeated.
    known->isRepeated = known->former == value;
}

void GivenParams::startReading() {
    if (std::exchange(m_isRead, true))
        m_params.clear();
}

bool GivenParams::hasAny(Keys keys) const {
    return std::ranges::any_of(m_params, [keys](const Param& param) { return isWithinAny(param.path, keys); });
}

bool GivenParams::hasAnother(Keys keys) const {
    return std::ranges::any_of(
        m_params, [keys](const Param& param) { return !param.isRepeated && isWithinAny(param.path, keys); });
}

bool GivenParams::hasOtherThan(Keys keys) const {
    return !std::ranges::all_of(m_params, [keys](const Param& param) { return isWithinAny(param.path, keys); });
}

} // namespace tessarine::viewer
