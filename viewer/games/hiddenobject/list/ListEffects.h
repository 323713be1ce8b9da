#pragma once

#include "viewer/games/common/TempObjects.h"

namespace tessarine::viewer {
class GHiddenObject;
} // namespace tessarine::viewer

namespace tessarine::viewer::hidden {

/// What a list lets the player see and hear of finds and misses.
class ListEffects {
public:
    explicit ListEffects(GObject& list) : m_list(list) {}

    void playFindSound(const GHiddenObject& found) const;
    void showScoreAt(const GObject& found) const;
    /// Each of the three extra bonuses by its own chance.
    void drawBonuses(const GObject& found);
    /// Fades in an object that has waited in the queue, on both sides of a difference game.
    void bringIn(GObject& object, GObject* otherSide);
    /// Both points are on the screen. The second is false when the list has no such object and is to block instead.
    void showMiss(GVec2f point);
    bool showPenalty(GVec2f point) const;
    void setBlockImage(std::string_view state) const;

    /// Also fires the reminder when nothing was found for its time.
    void advance(float dt);
    void restartReminder() { m_sinceFind = 0; }
    /// Removes the effects, and ends the fades.
    void clear();

private:
    struct GAppearingObject {
        Handle<GObject> object;
        float elapsed = 0;
    };

    void advanceAppearing(float dt);

    GObject& m_list;
    TempObjects m_copies;
    std::vector<GAppearingObject> m_appearing;
    float m_sinceFind = 0;
};

} // namespace tessarine::viewer::hidden
