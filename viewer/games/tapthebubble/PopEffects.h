#pragma once

#include "viewer/core/script/GMachine.h"
#include "viewer/games/common/PrivateCopy.h"
#include "viewer/games/tapthebubble/BubbleRules.h"
#include "viewer/games/tapthebubble/XCounter.h"

namespace tessarine::viewer::tapbubble {

/// What is left of popped bubbles for a moment: the blast and removal animations, and the score pop-ups.
class PopEffects {
public:
    /// Reads the groups of the game's parameters, and hides the counter that is a template.
    explicit PopEffects(const GObject& game);

    void show(const Outcome& outcome);
    void advance(float dt);
    void draw(IGRender& render);

private:
    /// An image that plays once. In a template the position is an offset.
    struct Anim {
        GClip clip;
        GVec2f position;
        float scale;
        float timeLeft;
    };
    /// A script that carries the points of a bubble.
    struct Popup {
        PrivateCopy<GMachine> script;
        Outcome::Pop pop;
        float timeLeft;
    };

    [[nodiscard]] static std::optional<Anim> readAnim(const GObject& game, std::string_view group);
    void readPopup(const GObject& game, const GData& element);
    void spawnAnim(const std::optional<Anim>& kind, GVec2f position);
    void spawnPopup(const Outcome::Pop& pop);

    std::optional<Anim> m_blast;
    std::optional<Anim> m_removal;
    Handle<GMachine> m_script;
    /// One counter draws the numbers of all pop-ups.
    PrivateCopy<XCounter> m_counter;
    float m_popupTime = 0;
    std::vector<Anim> m_anims;
    std::vector<Popup> m_popups;
};

} // namespace tessarine::viewer::tapbubble
