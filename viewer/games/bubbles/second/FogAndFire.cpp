/*
 * Keeps a label for each fog bubble and each lit fire, tied to it by an id that the bubble itself
 * carries. The start labels the fog, each landing counts the labels and lets fires climb, and each
 * step moves the labels along. All three go through follow(), which finds the bubbles again by
 * their ids and drops the labels that no bubble carries any more.
 */
#include "viewer/games/bubbles/second/FogAndFire.h"

#include "viewer/core/Engine.h"
#include "viewer/games/bubbles/scene/SpecialBubbles.h"

namespace tessarine::viewer::bubbles {
namespace {

auto ofKind(BSFunc kind) {
    return [kind](const GBSBubble& bubble) { return bubble.kind == kind; };
}

} // namespace

void FogAndFire::start() {
    clear();
    for (const Cell cell : m_field.collect(ofKind(BSFunc::Fog)))
        attach(cell, "fparfog");
    follow();
}

FogAndFire::Labelled& FogAndFire::attach(Cell cell, const char* block) {
    // Ids begin at 1, so a bubble whose label is 0 has none; they go on rising after clear(), so
    // an old id never finds a new label.
    m_field.at(cell).label = ++m_lastId;
    Labelled& added = m_labels.try_emplace(m_lastId, m_scenery, block, cell).first->second;
    added.label.showEffect();
    return added;
}

FogAndFire::Labelled& FogAndFire::light(Cell cell) {
    Labelled& fire = attach(cell, "fparfire");
    fire.label.startCounting();
    return fire;
}

FogAndFire::Labelled* FogAndFire::labelAt(Cell cell) {
    const auto found = m_labels.find(m_field.at(cell).label);
    return found != m_labels.end() ? &found->second : nullptr;
}

const GClip* FogAndFire::pictureOf(int label) const {
    const auto found = m_labels.find(label);
    return found != m_labels.end() ? found->second.label.picture() : nullptr;
}

void FogAndFire::onLanding(Cell landed) {
    const Neighbours beside = m_field.geometry().around(landed);
    for (const Cell cell : m_field.collect(ofKind(BSFunc::Fog))) {
        if (Labelled* fog = labelAt(cell))
            passFog(fog->label, std::ranges::find(beside, cell) != beside.end());
    }
    for (const Cell cell : m_field.neighboursOfKind(landed, BSFunc::Fire)) {
        if (!labelAt(cell) && !m_field.at(cell).isFalling())
            light(cell).skipsShot = true;
    }
    // The cells are collected before any fire spreads, so a flame lit by spread() in this loop is
    // not counted down until the next landing.
    for (const Cell cell : m_field.collect(ofKind(BSFunc::Fire))) {
        Labelled* fire = labelAt(cell);
        if (fire && !std::exchange(fire->skipsShot, false))
            fire->label.countDown();
        if (fire && fire->label.hasRunOut())
            spread(*fire);
    }
    follow();
}

void FogAndFire::passFog(GBS2Label& label, bool touched) {
    if (touched) {
        label.hideEffect();
        label.startCounting();
    } else if (label.isCounting()) {
        label.countDown();
        if (label.hasRunOut()) {
            label.stopCounting();
            label.showEffect();
        }
    }
}

// Seen from its origin, a fire climbs to one of two columns and then back to the origin's own.
// From an unshifted origin at row 8, column 4, it takes row 7 at column 3 or 4, then row 6 at
// column 4. When both sides fail, the side has been flipped twice and is as before.
std::optional<Cell> FogAndFire::nextToBurn(Labelled& fire) const {
    const auto burns = [this](Cell cell) { return m_field.geometry().contains(cell) && isBurnable(m_field.at(cell)); };
    Cell target{fire.cell.row - 1, fire.origin.column};
    if ((fire.origin.row - fire.cell.row) % 2 != 0)
        return burns(target) ? std::optional(target) : std::nullopt;
    const int leftColumn = fire.origin.column - (fire.origin.isShifted() ? 0 : 1);
    for (int tries = 0; tries < 2; ++tries, fire.leansLeft = !fire.leansLeft) {
        target.column = leftColumn + (fire.leansLeft ? 0 : 1);
        if (burns(target))
            return target;
    }
    return std::nullopt;
}

void FogAndFire::spread(Labelled& fire) {
    GBSBubble& burnt = m_field.at(fire.cell);
    // The side is drawn once, where the fire began, and handed on with each step.
    if (fire.cell.row == fire.origin.row)
        fire.leansLeft = m_scenery.game().engine().random.below(2) == 0;
    if (const std::optional<Cell> cell = nextToBurn(fire)) {
        GBSBubble& target = m_field.at(*cell);
        m_field.countJoker(target);
        target.color = burnt.color;
        target.pin = burnt.pin;
        target.kind = burnt.kind;
        // This adds to m_labels while `fire` refers to one of its entries, which a std::map allows
        // without moving them.
        Labelled& next = light(*cell);
        next.origin = fire.origin;
        next.leansLeft = fire.leansLeft;
    }
    // With its label at 0, the burnt bubble no longer keeps its entry alive, and the next follow()
    // erases it.
    burnt.color = 0;
    burnt.label = 0;
    burnt.wait(GBSBubble::State::WaitToSplash, 0);
}

void FogAndFire::update() {
    follow();
    for (auto& [id, each] : m_labels)
        each.label.advance();
}

void FogAndFire::follow() {
    if (m_labels.empty())
        return;
    for (int index = 0; index < std::ssize(m_field.cells()); ++index) {
        const Cell cell = m_field.geometry().cellOf(index);
        Labelled* each = labelAt(cell);
        if (!each)
            continue;
        // The origin moves by as much as the bubble did, which keeps the distance between them and
        // so the phase of the zigzag. If the cell goes from row 5 to 6, an origin at row 8 goes to
        // 9.
        each->origin = {each->origin.row + cell.row - each->cell.row,
                        each->origin.column + cell.column - each->cell.column};
        each->cell = cell;
        each->found = true;
        each->label.follow(m_field.at(cell).position);
    }
    // Reading the mark also clears it, ready for the next pass.
    for (auto each = m_labels.begin(); each != m_labels.end();)
        each = std::exchange(each->second.found, false) ? std::next(each) : m_labels.erase(each);
}

} // namespace tessarine::viewer::bubbles
