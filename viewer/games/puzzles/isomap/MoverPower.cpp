/*
 * Keeps a mover's power in step between a member, the parameter "pow" and, with "powsave", the
 * player's options. Changes go through set(), which writes all of them. refresh() goes the other
 * way and takes in what scripts or partners have put into the parameter. A value given by a script
 * wins over the stored one.
 */
#include "viewer/games/puzzles/isomap/MoverPower.h"

#include "viewer/core/Engine.h"
#include "viewer/core/options/GOptions.h"

#include <algorithm>

namespace tessarine::viewer::isomap {
namespace {

constexpr float kFullPower = 100;
/// A display counts in hundredths.
constexpr double kDisplayScale = 100;
constexpr int kDecimals = 5;

std::string savedKey(const GObject& mover) {
    return formatText("isomover%d.pow", mover.id());
}

} // namespace

void MoverPower::readParams() {
    // Read first, since followPlayer() and loadSaved() do nothing without it. The maximum likewise
    // has to be known before loadSaved() cuts the value to it.
    m_saved = m_mover.getParamBool("powsave");
    followPlayer();
    m_max = m_mover.getParamFloat("pow_max", kFullPower);
    m_mover.params().setValueFloat("pow_max", m_max, 2);
    m_min = m_mover.getParamFloat("pow_min");
    m_value = m_mover.getParamFloat("pow", kFullPower);
    m_displayId = m_mover.getParamInt("objlife", kNoId);
    loadSaved();
}

void MoverPower::beginAnew() {
    if (!m_saved && !m_mover.savedCopy().hasObject())
        m_start.end(m_mover);
}

void MoverPower::refresh() {
    followPlayer();
    // The next visit begins with it, whatever becomes of it in this one.
    if (m_start.isGiven(m_mover))
        beginAnew();
    m_value = std::min(m_mover.getParamFloat("pow", m_max), m_max);
    loadSaved();
}

void MoverPower::followPlayer() {
    if (m_saved)
        m_start.followPlayer(m_mover);
}

void MoverPower::loadSaved() {
    const GOptions* options = m_saved ? m_mover.engine().options() : nullptr;
    if (!options)
        return;
    // What a script has given counts, whatever is stored.
    if (!m_start.isGiven(m_mover))
        m_value = options->getPlayerFloat(savedKey(m_mover), m_value);
    set(std::min(m_value, m_max));
}

void MoverPower::save() const {
    if (GOptions* options = m_saved ? m_mover.engine().options() : nullptr)
        options->setPlayerFloat(savedKey(m_mover), m_value);
}

// What is below a hundredth is dropped, so 37.256 of 100 is shown as 3725 of 10000.
void MoverPower::show() const {
    if (m_displayId >= 0)
        setObjectValue(m_mover.getObject(m_displayId), truncateToInt(m_value * kDisplayScale),
                       truncateToInt(m_max * kDisplayScale));
}

// Sets no limits of its own; callers that need them use addWithinLimits() or cut the value first.
void MoverPower::set(float value) {
    m_value = value;
    m_start.write(m_mover, formatFixed(value, kDecimals));
    save();
}

void MoverPower::addWithinLimits(float change) {
    set(std::max(std::min(m_value + change, m_max), 0.0F));
}

// Without a positive maximum the mover counts as full. Just the lower end is cut, so a power of
// 150 with a maximum of 100 gives 1.5.
float MoverPower::share() const {
    return m_max > 0 ? std::max(m_value / m_max, 0.0F) : 1;
}

} // namespace tessarine::viewer::isomap
