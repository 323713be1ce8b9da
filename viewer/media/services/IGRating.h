#pragma once

namespace tessarine::viewer {

/// Hears which button of the rating prompt the player chose.
class IGRatingListener {
public:
    virtual ~IGRatingListener() = default;
    virtual void onRatingButtonClick(int button) = 0;
};

/// Asks the player to rate the game in a store.
class IGRating {
public:
    explicit IGRating(IGRatingListener* listener) : m_listener(listener) {}
    virtual ~IGRating() = default;

    void onButtonClick(int button) {
        if (m_listener)
            m_listener->onRatingButtonClick(button);
    }
    /// Shortly after the start and at every resume.
    virtual void onActivate() = 0;
    virtual void request() = 0;
    virtual void update(int dt) = 0;

private:
    IGRatingListener* m_listener;
};

/// The desktop has no store, so no prompt is ever shown.
class GRating final : public IGRating {
public:
    using IGRating::IGRating;
    void onActivate() override {}
    void request() override {}
    void update(int) override {}
};

} // namespace tessarine::viewer
