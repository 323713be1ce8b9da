#pragma once

#include "viewer/games/bubbles/rules/field/Geometry.h"

namespace tessarine::viewer::bubbles {

/// What is special about a bubble. The first generation knows the kinds up to the pest.
enum class BSFunc {
    Plain = 0,
    Hole = 1,
    Thorn = 2,
    Snowflake = 3,
    Pest = 4,
    Directional = 5,
    Bouncer = 6,
    Joker = 7,
    Predator = 8,
    Ghost = 9,
    Gear = 10,
    Fog = 11,
    JokerGhost = 13,
    Fire = 14,
    Lightning = 15,
};
inline constexpr int kKindCount = 16;

enum class EBomb { None, Mine, Bullet, Color, Rainbow };

/// The colours that level files write as "Y" and "Z".
inline constexpr int kColorY = 34;
inline constexpr int kNailColor = 35;
inline constexpr int kHighestColor = 35;

/// What a level or a saved game says about one cell.
struct GBSBubbleInfo {
    static constexpr int kRandomColor = -1;

    int color = 0;
    int pin = 0;
    BSFunc kind = BSFunc::Plain;
    int direction = 0;

    friend bool operator==(const GBSBubbleInfo&, const GBSBubbleInfo&) = default;
};

/// How a number swells and changes into the next.
struct Bump {
    int duration = 1;
    float scale = 1;
    bool immediate = false;
};

/// Anything round that a shooter draws: a cell, a shot, a waiting bubble or a fragment.
struct GBSBubble {
    /// A state that waits counts `delay` down and then enters the one after it.
    enum class State {
        Hidden,
        WaitToAppear,
        Growing,
        WaitToGrow,
        WaitToShrink,
        Shrinking,
        Shown,
        FreeSlot,
        WaitToPop,
        Bursting,
        WaitToPulse,
        Pulsing,
        WaitToSplash,
        Splashing,
        WaitToFade,
        Fading,
        Spark,
        SmallSpark,
        Recolored,
        Bumping,
    };
    static constexpr int kAnchorPin = 2;

    /// Gives it a colour and the sizes of a bubble of the field.
    void init(const Geometry& geometry, int newColor);
    void setState(State newState);
    /// Enters a state that waits for `steps` and then changes its size by 1 a step.
    void wait(State newState, int steps);
    /// Bursts after `steps`, and is heard.
    void pop(int steps);
    /// One step of its animation.
    void update(const Bump& bump = {});
    /// One step of a free piece, which also flies toward the eye and back.
    void move(int radius);

    [[nodiscard]] bool isDrawn() const;
    /// Of its picture: by its size and its nearness to the eye.
    [[nodiscard]] float scale(const Geometry& geometry) const;

    [[nodiscard]] bool isEmpty() const { return color <= 0 && kind == BSFunc::Plain; }
    [[nodiscard]] bool isPopping() const { return state == State::WaitToPop || state == State::Bursting; }
    [[nodiscard]] bool isFalling() const { return state >= State::WaitToSplash && state <= State::Fading; }
    [[nodiscard]] bool isTrap() const { return kind == BSFunc::Hole || kind == BSFunc::Thorn; }
    /// It holds others up, and no bomb removes it.
    [[nodiscard]] bool isFixed() const { return pin == kAnchorPin || isTrap(); }
    /// One of those that the player has to clear.
    [[nodiscard]] bool isPlaying() const { return color > 0 && !isFixed(); }
    [[nodiscard]] bool isGhost() const { return kind == BSFunc::Ghost || kind == BSFunc::JokerGhost; }
    [[nodiscard]] bool isNail() const { return pin != 0 && color == kNailColor; }

    GVec2f position;
    /// At the radius a bubble has its own size; higher is nearer.
    float depth = 0;
    GVec2f velocity;
    float depthVelocity = 0;
    float size = 0;
    float startSize = 0;
    float fullSize = 0;
    /// The change of size in a step.
    float growth = 0;
    /// On top of what the size gives.
    float zoom = 1;
    State state = State::Hidden;
    /// In steps. Removals also mark the cells that they have found with it.
    int delay = 0;
    /// Its burst is still to be heard.
    bool notify = false;

    /// 0 for none.
    int color = 0;
    /// Any but 0 keeps it in its cell when rows come.
    int pin = 0;
    BSFunc kind = BSFunc::Plain;
    /// Sixths of a turn, clockwise from the left, in which a directional bubble is open.
    int direction = 0;
    EBomb bomb = EBomb::None;
    /// Names the fog or fire label that travels with it; 0 for none.
    int label = 0;

    /// The number that fades out in a bump, and the milliseconds of it.
    int previousNumber = 0;
    int elapsed = 0;

private:
    void pulse();
    void swell(const Bump& bump);
};

} // namespace tessarine::viewer::bubbles
