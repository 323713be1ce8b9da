#pragma once

#include <memory>
#include <optional>
#include <vector>

namespace tessarine::viewer {

/// A long-lived part of the engine that is no scene object and hears what the player does.
class IGService {
public:
    virtual ~IGService() = default;
    virtual void onPause() {}
    virtual void onResume() {}
    virtual void onScreenChange() {}
    virtual void onOptionsCreate() {}
    /// A player has been deleted or starts afresh; without an index all have.
    virtual void onPlayerGone(std::optional<int> /*player*/) {}
    /// The layout is about to be built anew, and every scene object will go.
    virtual void onReload() {}
    virtual void update(int /*elapsedMs*/) {}
};

/// Owns the services and speaks to them in the order in which they came.
class ServiceRegistry {
public:
    /// The first service that is a `T`, which may be any interface; null without one.
    template <typename T>
    [[nodiscard]] T* find() const {
        for (const auto& service : m_services) {
            if (T* typed = dynamic_cast<T*>(service.get()))
                return typed;
        }
        return nullptr;
    }
    /// Makes the service unless one of its class is there already.
    template <typename T, typename... Arguments>
    T& registerService(Arguments&&... arguments) {
        if (T* existing = find<T>())
            return *existing;
        auto service = std::make_unique<T>(std::forward<Arguments>(arguments)...);
        return static_cast<T&>(*m_services.emplace_back(std::move(service)));
    }

    void pauseAll() { broadcast(&IGService::onPause); }
    void resumeAll() { broadcast(&IGService::onResume); }
    void screenChangeAll() { broadcast(&IGService::onScreenChange); }
    void optionsCreateAll() { broadcast(&IGService::onOptionsCreate); }
    void playerGoneAll(std::optional<int> player) { broadcast(&IGService::onPlayerGone, player); }
    void reloadAll() { broadcast(&IGService::onReload); }
    void updateAll(int elapsedMs) { broadcast(&IGService::update, elapsedMs); }
    void destroyAll() {
        for (auto& service : m_services)
            service.reset();
        m_services.clear();
    }

private:
    /// By index, since a service may register another.
    template <typename... Arguments>
    void broadcast(void (IGService::*operation)(Arguments...), Arguments... arguments) {
        for (std::size_t i = 0; i < m_services.size(); ++i)
            (m_services[i].get()->*operation)(arguments...);
    }

    std::vector<std::unique_ptr<IGService>> m_services;
};

} // namespace tessarine::viewer
