#pragma once

#include "viewer/games/bubbles/scene/Scenery.h"

namespace tessarine::viewer::bubbles {

/// An effect and a counter that stay over one bubble, and the picture that they may lend it.
class GBS2Label {
public:
    /// `block` is "fparfog" or "fparfire".
    GBS2Label(Scenery& scenery, const char* block);
    ~GBS2Label();
    GBS2Label(const GBS2Label&) = delete;
    GBS2Label& operator=(const GBS2Label&) = delete;

    /// The effect alone, on the bubble's own picture.
    void showEffect();
    void hideEffect();
    /// The counter at its full count, and the label's picture.
    void startCounting();
    void stopCounting();
    void countDown();
    [[nodiscard]] bool isCounting() const { return m_counting; }
    [[nodiscard]] bool hasRunOut() const { return m_count <= 0; }

    /// Puts the copies over a point of the field.
    void follow(GVec2f point);
    void advance() { m_clip.timer(kStepMs); }
    /// Null while the bubble shows its own.
    [[nodiscard]] const GClip* picture() const { return m_counting && m_clip.hasImage() ? &m_clip : nullptr; }

private:
    [[nodiscard]] const GData& block() const;
    [[nodiscard]] GObject* makeCopy(const char* templateKey) const;
    void showCount();

    Scenery& m_scenery;
    const char* m_block;
    Handle<GObject> m_effect;
    Handle<GObject> m_counter;
    GClip m_clip;
    int m_count = 0;
    bool m_counting = false;
};

} // namespace tessarine::viewer::bubbles
