#pragma once

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>

namespace tessarine::viewer {

/// One of a class's states: its code, the name that scripts use, and what a designer gets from setting it.
/// Without such words it is a step that the object takes by itself, and the editor leaves it out of its lists.
struct StateName {
    template <typename Code>
    requires std::is_enum_v<Code>
    constexpr StateName(Code code, std::string_view name, std::string_view use = {})
        : StateName(static_cast<int>(code), name, use) {}
    constexpr StateName() = default;
    constexpr StateName(int code, std::string_view name, std::string_view use = {})
        : code(code), name(name), use(use) {}
    // NOLINTNEXTLINE(google-explicit-constructor): most readers want the name alone.
    constexpr operator std::string_view() const { return name; }

    int code = 0;
    std::string_view name;
    std::string_view use;
};

/// The states of a class; each stands at the place of its code.
using StateNames = std::span<const StateName>;

/// For a `static_assert` beside each table, which would otherwise drift from its enumeration.
[[nodiscard]] constexpr bool inOrder(StateNames states) {
    for (std::size_t i = 0; i < states.size(); ++i) {
        if (states[i].code != static_cast<int>(i))
            return false;
    }
    return true;
}

/// The states of a class that runs each by a table of its own: the `name` and `use` of every entry.
template <typename Entry, std::size_t count>
[[nodiscard]] constexpr std::array<StateName, count> statesOf(const Entry (&table)[count]) {
    std::array<StateName, count> states;
    for (std::size_t i = 0; i < count; ++i)
        states[i] = {static_cast<int>(i), table[i].name, table[i].use};
    return states;
}

/// The name of a state that was asked for, as log lines show it.
[[nodiscard]] inline std::string nameOrNull(std::string_view name) {
    return std::string(name.empty() ? "NULL" : name);
}

} // namespace tessarine::viewer
