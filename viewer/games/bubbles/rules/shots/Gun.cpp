/*
 * Passes colours and bombs up through three places, the gun and the two behind it, and sets the
 * bubbles out for the next shot. load() works with what the places hold at that moment, so
 * advance() and any new colour or bomb have to come before it. If the next bubble has no place of
 * its own, repeated calls of rise() then bring the loaded one to the muzzle. m_loaded tells a
 * bubble that waits in the gun from one in flight, as both are `current`.
 */
#include "viewer/games/bubbles/rules/shots/Gun.h"

namespace tessarine::viewer::bubbles {
namespace {

using State = GBSBubble::State;

constexpr float kNextGrowth = 2;

// A bomb hides the colour, so two equal bombs match whatever their colours are.
bool looksSame(const GBSBubble& a, const GBSBubble& b) {
    return a.bomb == b.bomb && (a.bomb != EBomb::None || a.color == b.color);
}

} // namespace

void Gun::reset(const GunPlaces& places) {
    m_places = places;
    current = next = third = {};
    m_loaded = false;
}

void Gun::unload() {
    // Everything but the colour falls back to its default.
    for (GBSBubble* bubble : {&current, &next, &third})
        *bubble = {.color = bubble->color};
    m_loaded = false;
}

void Gun::advance() {
    m_field.copyBubble(current, next);
    // The third place can hold a bomb even when hasThird is false, so the bomb moves up in either
    // case, while the colour does so only with a third bubble.
    next.bomb = std::exchange(third.bomb, EBomb::None);
    if (hasThird)
        next.color = third.color;
}

void Gun::offer(EBomb bomb) {
    (next.bomb == EBomb::None ? next : third).bomb = bomb;
}

void Gun::load() {
    const Geometry& geometry = m_field.geometry();
    const auto place = [&](GBSBubble& bubble, GVec2f position, State state) {
        bubble.init(geometry, bubble.color);
        bubble.position = position;
        bubble.velocity = {};
        bubble.setState(state);
    };
    m_loaded = true;
    if (m_places.next) {
        place(current, m_places.muzzle, State::Shown);
        place(next, *m_places.next, State::Shown);
        place(third, m_places.third, hasThird ? State::Shown : State::Hidden);
        return;
    }
    // The first bubble of a game comes from further down.
    const bool first = next.state == State::Hidden;
    const auto below = [&](int radii) {
        return GVec2f{geometry.centreX(), m_places.muzzle.y + static_cast<float>(radii * geometry.radius)};
    };
    // With a radius of 16, the first pair starts 64 and 96 below the muzzle, later pairs 16 and
    // 64.
    place(current, below(first ? 4 : 1), State::Shown);
    place(next, below(first ? 6 : 4), first || m_field.isSecond() ? State::Hidden : State::Shown);
    current.velocity.y = -static_cast<float>(geometry.quarterRadius());
}

void Gun::rise() {
    if (!isRising())
        return;
    // The last step is cut short so that the bubble never passes the muzzle: 10 away at 4 a step,
    // it goes to 6, to 2, and then exactly onto it. The zero velocity ends isRising().
    if (current.position.y - m_places.muzzle.y > -current.velocity.y) {
        current.position.y += current.velocity.y;
        return;
    }
    current.position.y = m_places.muzzle.y;
    current.velocity = {};
    next.position = current.position + GVec2f{0, m_places.drop};
    next.growth = kNextGrowth;
    next.setState(State::Growing);
}

void Gun::update() {
    for (GBSBubble* bubble : {&current, &next, &third})
        bubble->update();
}

bool Gun::give(EBomb bomb) {
    if (m_field.isCleared() || (m_loaded && current.bomb == bomb) ||
        (next.bomb != EBomb::None && third.bomb != EBomb::None))
        return false;
    // From the back to the front, so that nothing is overwritten before it has moved on. The
    // colour that `next` had is lost when the gun's bubble steps back.
    if (next.bomb != EBomb::None)
        third.bomb = next.bomb;
    if (m_loaded)
        m_field.copyBubble(next, current);
    (m_loaded ? current : next).bomb = bomb;
    return true;
}

bool Gun::swap() {
    // What is in the empty gun's place is the bubble in flight.
    if (m_field.isCleared() || !m_loaded || current.color == 0 ||
        (looksSame(current, next) && (!hasThird || looksSame(current, third))))
        return false;
    // Holds the gun's bubble while the others move up; it then goes to the last place in use.
    GBSBubble former;
    m_field.copyBubble(former, current);
    m_field.copyBubble(current, next);
    if (hasThird)
        m_field.copyBubble(next, third);
    m_field.copyBubble(hasThird ? third : next, former);
    return true;
}

void Gun::mergeColors(Random& random, Goals& goals) {
    ColorSet colors;
    for (const GBSBubble& bubble : m_field.cells())
        colors.add(bubble.color);
    colors.keepBelow(highestColor(m_field.generation()) + 1);
    // With fewer than two colours the search for a different `to` below would never end.
    if (colors.size() < 2)
        return;
    // A colour with a goal of its own should stay, if there is another.
    ColorSet spare;
    for (int place = 0; place < colors.size(); ++place) {
        // A goal that is just met counts as met, and so does a colour without one: 0 <= 0.
        if (goals.jokers[colors[place]] <= m_field.jokersRemoved[colors[place]])
            spare.add(colors[place]);
    }
    const int from = (spare.empty() ? colors : spare).pick(random);
    int to = from;
    while (to == from)
        to = colors.pick(random);
    // The gun's colours had no say in the choice, but they must change too, or `from` would come
    // back with the next shots.
    const auto recolor = [&](GBSBubble& bubble) { bubble.color = bubble.color == from ? to : bubble.color; };
    std::ranges::for_each(m_field.cells(), recolor);
    for (GBSBubble* bubble : {&current, &next, &third})
        recolor(*bubble);
    goals.merge(from, to, m_field.jokersRemoved);
}

} // namespace tessarine::viewer::bubbles
