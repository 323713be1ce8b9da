/*
 * Puts booster buttons on numbered placeholders in one row and holds them there. start() builds
 * the row at once; if the game is not running by then, the next timer() builds it again, when the
 * field can tell which buttons are wanted. After that, timer() compares the init count of each
 * button with the stored one and moves a button back when they differ.
 */
#include "viewer/games/bubbles/second/GBS2Hint.h"

#include "viewer/games/bubbles/second/GBS2Game.h"

namespace tessarine::viewer::bubbles {

void GBS2Hint::start() {
    GObject::start();
    placeButtons();
}

void GBS2Hint::timer(float dt) {
    if (m_waitsForGame)
        placeButtons();
    // Cleared even if placeButtons() has just set it again, so a start gets one retry and no more.
    m_waitsForGame = false;
    keepPlaces();
    GObject::timer(dt);
}

void GBS2Hint::sayToAll(Broadcast message) {
    // Pins have moved the placeholders, and perhaps the buttons.
    for (Place& place : m_places) {
        if (message == Broadcast::Resize)
            place.initCount = 0;
    }
    GObject::sayToAll(message);
}

void GBS2Hint::keepPlaces() {
    for (auto& [button, placeholder, initCount] : m_places) {
        if (button && placeholder && std::exchange(initCount, button->initCount()) != button->initCount())
            button->setPosition(placeholder->position());
    }
}

void GBS2Hint::placeButtons() {
    if (!getParamObject("bs"))
        return;
    GBS2Game* game = getParamObject<GBS2Game>("bs");
    m_waitsForGame = game && !game->isRunning();
    const auto holds = [game](auto&& test) {
        return game && std::ranges::any_of(game->play().board.field.cells(), test);
    };
    const std::pair<const char*, bool> buttons[] = {
        {"btnmine", true},
        {"btnbullet", true},
        {"btncolor", true},
        {"btnnail", holds(&GBSBubble::isNail)},
        {"btnpredator", holds([](const GBSBubble& bubble) { return bubble.kind == BSFunc::Predator; })}};

    m_places.clear();
    for (const auto& [key, wanted] : buttons) {
        GObject* button = wanted ? getParamObject(key) : nullptr;
        // The number follows the buttons placed so far, so one that is left out leaves no gap:
        // after the first three, a predator button takes stub4 when there are no nails.
        GObject* placeholder =
            button ? getParamObject(formatText("stub%d", static_cast<int>(m_places.size()) + 1)) : nullptr;
        if (!placeholder)
            continue;
        button->setPosition(placeholder->position());
        placeholder->visible = false;
        m_places.push_back({button, placeholder, button->initCount()});
    }
}

} // namespace tessarine::viewer::bubbles
