#pragma once

#include <array>
#include <cstdint>
#include <string>

namespace tessarine::extensions {

/// The places in the code through which a thread has come, innermost first.
struct Stack {
    std::array<std::uintptr_t, 32> frames{};
    std::size_t size = 0;
};

/// Allocates nothing once it has run before, so that a signal handler may call it.
[[nodiscard]] Stack currentStack();
/// A piece of HTML of 16 KiB at most, with a line for each frame that fits.
[[nodiscard]] std::string describeStack(const std::string& heading, const Stack& stack);

} // namespace tessarine::extensions
