/*
 * Turns cards over time by writing their openness step by step. open() and close() only queue a
 * card and set its motion; nothing moves until advanceOpening() or advanceClosing() is called with
 * the time passed. Each of these two works on its own list and returns true when that list is
 * empty, so also when nothing was queued.
 */
#include "viewer/games/memory/rules/CardAnimator.h"

#include <numbers>

namespace tessarine::viewer::memo {
namespace {

// With a whole number of half waves the sine is zero at both ends, so the openness leaves and
// reaches 1 without a jump. Without swingsBeyond, an excess of 0.1 gives 0.9 instead of 1.1.
float swing(float time, const TurnTimes& times) {
    const float halfWaves = static_cast<float>(times.swingHalfWaves) * time / times.swingTime;
    const float size = times.swingSize * std::exp(-times.swingDamping * time / kMillisecondsPerSecond);
    const float excess = size * std::sin(halfWaves * std::numbers::pi_v<float>);
    return 1 + (times.swingsBeyond ? excess : -std::abs(excess));
}

/// `opennessAt` is asked for the time that a card has turned, until `duration` has passed.
template <typename Openness>
bool advance(std::vector<CardAnimator::Turning>& list, float dt, float duration, float finalOpenness,
             Openness opennessAt) {
    for (CardAnimator::Turning& each : list) {
        each.elapsed += dt;
        each.card->openness = each.elapsed < duration ? opennessAt(each.elapsed) : finalOpenness;
        if (each.elapsed >= duration)
            each.card->motion = Card::Motion::Rest;
    }
    std::erase_if(list, [duration](const CardAnimator::Turning& each) { return each.elapsed >= duration; });
    return list.empty();
}

} // namespace

void CardAnimator::open(Card& card, Card::Motion motion) {
    card.motion = motion;
    m_opening.push_back({&card});
}

void CardAnimator::close(Card& card, Card::Motion motion) {
    card.motion = motion;
    m_closing.push_back({&card});
}

bool CardAnimator::advanceOpening(float dt, const TurnTimes& times) {
    // With an opening of 200 and a swing of 100, an elapsed 50 gives 0.25, and 250 is 50 into the
    // swing.
    return advance(m_opening, dt, times.opening + times.swingTime, 1, [&](float elapsed) {
        return elapsed < times.opening ? elapsed / times.opening : swing(elapsed - times.opening, times);
    });
}

bool CardAnimator::advanceClosing(float dt, const TurnTimes& times) {
    return advance(m_closing, dt, times.closing, 0, [&](float elapsed) { return 1 - elapsed / times.closing; });
}

} // namespace tessarine::viewer::memo
