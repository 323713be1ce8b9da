/*
 * Steps the animations of one tile: the slide, on arrival the merge with its pop, and after a
 * delay the pop of the number.
 */
#include "viewer/games/twentyfourtyeight/GTFEItem.h"

namespace tessarine::viewer::tfe {

void Pulse::start(float from, float peak, float timeToPeak) {
    m_phase = Phase::Growing;
    m_scale = from;
    m_peak = peak;
    // From 0.8 to 1.2 in 100 the speed is 0.004, so shrinking back to 1 takes another 50.
    m_speed = timeToPeak > 0 ? (peak - from) / timeToPeak : 0;
}

bool Pulse::advance(float dt) {
    if (!isRunning())
        return false;
    m_scale += m_phase == Phase::Growing ? m_speed * dt : -m_speed * dt;
    // A long frame must not blow the tile up beyond its peak.
    if (m_scale >= m_peak) {
        m_scale = m_peak;
        m_phase = Phase::Shrinking;
    }
    const bool backToSize = m_phase == Phase::Shrinking && (m_scale <= 1 || m_peak == 1);
    // Without a positive speed the scale would never come back, so the pulse ends here and rests
    // at 1.
    if (m_speed > 0 && std::isfinite(m_scale) && !backToSize)
        return false;
    *this = {};
    return true;
}

void GTFEItem::startScaling(const TileSettings& settings, bool withNumber) {
    popsNumber = withNumber;
    pop.start(settings.scalingStart, settings.scalingEnd, settings.scalingTime);
}

void GTFEItem::advance(const TileSettings& settings, float dt) {
    if (slide && slide->advance(position, dt)) {
        slide.reset();
        if (mergedValue) {
            value = *std::exchange(mergedValue, std::nullopt);
            popsFromMerge = true;
            startScaling(settings, settings.popsNumberOnMerge);
        }
    }
    if (pop.advance(dt) && popsNumber)
        numberWait = settings.numberDelay;
    numberPop.advance(dt);
    // The wait already counts the step that ended the pop: a delay of 10 is over at once in a step
    // of 16.
    if (numberWait && (*numberWait -= dt) <= 0) {
        numberWait.reset();
        numberPop.start(1, settings.scalingEnd, settings.scalingTime);
    }
}

} // namespace tessarine::viewer::tfe
