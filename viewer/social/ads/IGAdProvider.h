#pragma once

#include "viewer/core/GObject.h"

#include <algorithm>

namespace tessarine::viewer::social {

/// Hears what became of a provider's advertisement.
class IGAdListener {
public:
    virtual ~IGAdListener() = default;
    virtual void onAdDidDisplay(const GObject& provider) = 0;
    virtual void onAdDidClick(const GObject& provider) = 0;
    virtual void onAdFailed(const GObject& provider) = 0;
};

/// What a placement asks a provider to show.
struct ShowRecord {
    int adType = 0;
    std::string adName;
    std::string mgName;
};

/// A scene object that can show advertisements ("ad") or a list of more games ("mg"). A placement gives it the show
/// record and then puts it into "ad_show" and "ad_hide", or "mg_show" and "mg_cancel".
class IGAdProvider {
public:
    virtual ~IGAdProvider() = default;
    [[nodiscard]] virtual bool supportsAd() const = 0;
    [[nodiscard]] virtual bool supportsMg() const = 0;

    void addListener(const Handle<IGAdListener>& listener) {
        std::erase_if(m_listeners, [](const auto& each) { return !each; });
        if (listener && std::ranges::count(m_listeners, listener.get(), &Handle<IGAdListener>::get) == 0)
            m_listeners.push_back(listener);
    }
    /// The platform's advertisement layer reports through these.
    void onAdDidDisplay(const GObject& provider) const { report(&IGAdListener::onAdDidDisplay, provider); }
    void onAdDidClick(const GObject& provider) const { report(&IGAdListener::onAdDidClick, provider); }
    void onAdFailed(const GObject& provider) const { report(&IGAdListener::onAdFailed, provider); }

    /// The last one that it was given.
    ShowRecord showRecord;

private:
    void report(void (IGAdListener::*operation)(const GObject&), const GObject& provider) const {
        for (IGAdListener* listener : std::vector(m_listeners)) {
            if (listener)
                (listener->*operation)(provider);
        }
    }

    std::vector<Handle<IGAdListener>> m_listeners;
};

} // namespace tessarine::viewer::social
