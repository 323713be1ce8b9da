#pragma once

#include <memory>

namespace tessarine::viewer {

/// Refers to a scene object without keeping it. It is null from the moment the object is destroyed.
template <typename T>
class Handle {
public:
    Handle() = default;
    Handle(T* object) : m_object(object) {
        if (object)
            m_life = object->lifeToken();
    }
    /// For an interface that a scene object implements beside `GObject`, with that object's `lifeToken`.
    Handle(T* object, const std::shared_ptr<const void>& life) : m_object(object), m_life(life) {}

    [[nodiscard]] T* get() const { return m_life.expired() ? nullptr : m_object; }
    operator T*() const { return get(); }
    T* operator->() const { return get(); }

private:
    T* m_object = nullptr;
    std::weak_ptr<const void> m_life;
};

} // namespace tessarine::viewer
