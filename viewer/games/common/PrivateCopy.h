#pragma once

#include "viewer/core/Engine.h"

namespace tessarine::viewer {

/// An object that a game builds from a designer's template and then runs and draws itself. It has no id, parent or
/// children, and goes when this does.
template <typename T>
class PrivateCopy {
public:
    PrivateCopy() = default;
    /// The copy is initialised and visible, even when the template is hidden.
    explicit PrivateCopy(const GObject& original) {
        const GDataPtr element = original.params().copy();
        for (const std::string_view key : {"id", "gr", "persist", "memo", "vis"})
            element->removeAttr(key);
        m_object = &original.engine().create<T>(element);
        m_object->init();
    }
    PrivateCopy(PrivateCopy&& other) noexcept : m_object(std::exchange(other.m_object, {})) {}
    PrivateCopy& operator=(PrivateCopy&& other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }
    ~PrivateCopy() {
        if (T* object = get())
            object->destroy();
    }

    /// Null without a template, and while the layout is torn down.
    [[nodiscard]] T* get() const { return m_object; }
    T* operator->() const { return get(); }
    explicit operator bool() const { return get() != nullptr; }

private:
    Handle<T> m_object;
};

} // namespace tessarine::viewer
