#pragma once

#include "viewer/app/ScreenSwitcher.h"

#include <map>

namespace tessarine::viewer {

class GEdit;

/// Hands the window's input to the current screen, finds taps and double presses in it, and keeps the mouse cursor.
/// Points are window pixels.
class InputRouter {
public:
    InputRouter(Player& player, ScreenSwitcher& screens)
        : m_player(player), m_engine(player.engine), m_screens(screens) {}

    void onMouseDown(const PointerEvent& event);
    void onMouseUp(const PointerEvent& event);
    void onMouseDrag(const PointerEvent& event);
    void onMouseHover(const PointerEvent& event);
    void onWheel(Wheel direction, GVec2f point);
    /// True when the game has bound the key. One that is still held does nothing again but what debugging has it do.
    bool onKeyDown(Key key, bool isRepeat);
    void onKeyUp(Key key);
    /// Goes to the edit field that has the keyboard.
    void onText(std::string_view text);
    /// Takes the press in progress back, with its tap.
    void endPress();
    /// While a screen loads or a purchase runs.
    [[nodiscard]] bool inputBlocked() const;

    void timer(int dt);
    /// Chooses the cursor anew when something has asked for that.
    void refreshCursor();
    void drawCursor(IGRender& render) const;
    [[nodiscard]] GVec2f mousePosition() const { return m_mouse; }

private:
    /// The current screen while it takes input.
    [[nodiscard]] GScreen* listeningScreen() const;
    /// The same, while the press in progress or the last one is its own: what was pressed on the screen before must not
    /// be released on this one.
    [[nodiscard]] GScreen* pressedScreen() const;
    /// The edit field that has the keyboard, while the player can see it.
    [[nodiscard]] GEdit* typingField() const;
    /// What a press can change so much that what lies under the pointer then has another meaning.
    struct Situation {
        int visit = 0;
        int player = 0;
        int players = 0;
        /// Those that are seen, and what each was last told to do. One that closes slowly is seen for a while.
        std::vector<std::pair<const GObject*, std::string>> windows;
        /// Those under the pointer, and how often rows have left each: the next ones have moved up.
        std::vector<std::pair<const GObject*, int>> tables;
        bool operator==(const Situation&) const = default;
    };
    [[nodiscard]] Situation situation(GVec2f point) const;
    /// Whether a press is the second of a double one.
    [[nodiscard]] bool isSecondPress(const GScreen& screen, const PointerEvent& event) const;
    void countPress(GScreen& screen, const PointerEvent& event);
    void deliverTap();
    void handleDebugKey(Key key);
    void applyCursor();
    /// The system's cursor is there while the game has none to draw.
    void showOneCursor();

    Player& m_player;
    Engine& m_engine;
    ScreenSwitcher& m_screens;
    KnownPlayer m_knownPlayer;
    GVec2f m_mouse;
    /// Of the last press that the game has taken.
    GVec2f m_downPoint;
    /// Since that press while it may yet become a double one, but for the time in which a screen loads.
    std::optional<int> m_sinceFirstPress;
    Situation m_firstSituation;
    GVec2f m_tapPoint;
    int m_tapDelay = 0;
    bool m_tapPending = false;
    bool m_systemCursorShown = true;
    /// Those that the game has heard, and at which visit of a screen: no other release is its either.
    std::map<Key, int> m_heldKeys;
    /// These have come while a screen was loading, which hears of them once it is there.
    std::vector<Key> m_lateReleases;
};

} // namespace tessarine::viewer
