#pragma once

#include <functional>

namespace tessarine::viewer::economy {

/// Tells whether an object is in the middle of an operation. The states that it sets on other objects run scripts, and
/// those may ask for anything, even a new initialisation; what cannot be done then waits for the end.
class Busy {
public:
    /// Marks one operation, for as long as it lives. They nest.
    class Scope {
    public:
        explicit Scope(Busy& busy) : m_busy(busy) { ++m_busy.m_depth; }
        ~Scope() {
            if (--m_busy.m_depth == 0)
                m_busy.m_onIdle();
        }
        Scope(const Scope&) = delete;
        Scope& operator=(const Scope&) = delete;

    private:
        Busy& m_busy;
    };

    /// `onIdle` runs at the end of each outermost operation, and must not run scripts.
    explicit Busy(std::function<void()> onIdle) : m_onIdle(std::move(onIdle)) {}
    explicit operator bool() const { return m_depth > 0; }

private:
    std::function<void()> m_onIdle;
    int m_depth = 0;
};

} // namespace tessarine::viewer::economy
