#pragma once

#include "viewer/app/loading/SceneStore.h"

#include <map>

namespace tessarine::viewer {

/// Chooses the first screen and takes the player from one screen to the next.
class ScreenSwitcher {
public:
    ScreenSwitcher(Player& player, SceneStore& scenes) : m_player(player), m_engine(player.engine), m_scenes(scenes) {}

    void selectStartScreen();
    /// In every frame: goes to the screen that the game asks for, if it does and nothing has to be waited for.
    void changeScreen();
    /// Prepares a screen and starts loading its resources. The current one stays on display meanwhile.
    void showScreen(GScreen& screen, bool init);
    /// Makes the loading screen the current one.
    void finishScreenChange();
    /// Tells the screen that was left, once, that it is gone.
    void endTransition();
    /// The first of the screens that greet a returning player, or null.
    [[nodiscard]] GScreen* findWelcomeScreen() const;

private:
    /// What each player has for himself.
    struct Journey {
        /// To where "back" leads.
        std::vector<int> way;
        /// Where the next start begins.
        int rememberedScreen = kNoId;
    };

    [[nodiscard]] std::vector<GScreen*> screens() const;
    /// The first one for a place that there is not.
    [[nodiscard]] GScreen& screenAt(int position) const;
    [[nodiscard]] bool mustWait() const;
    /// Null, after logging it, for one that is gone.
    [[nodiscard]] GScreen* checkedScreen(int id) const;
    /// Nobody goes back into a room that another player has left, or begins there.
    void followPlayer();
    void setPreviousScreen(int id);
    /// From the end of the way.
    void takePreviousScreen();
    /// For the next start.
    void rememberWay() const;
    /// Notes to where "back" leads from the next screen.
    void leaveFor(const GScreen& next);
    /// Puts the screen that was left at the end of the way, where each stands once.
    void leadBackTo(int left);
    /// Even when no screen before this one is known.
    void leadBackFrom(const GScreen& screen);
    /// Puts the screen into the options, for the next start. False when it stands there already or is not to.
    bool rememberScreen(const GScreen& screen) const;
    void stopSounds() const;

    Player& m_player;
    Engine& m_engine;
    SceneStore& m_scenes;
    Handle<GScreen> m_leftScreen;
    OwnValues<Journey> m_journeys;
    /// The window's size when each screen was last left.
    std::map<int, GVec2f> m_lastWindows;
};

} // namespace tessarine::viewer
