#pragma once

#include <cstdint>

namespace tessarine::test {

/// While it lives, this process cannot write a file past `bytes`, as if the disk ran full there.
class FullDisk {
public:
    /// `Kill` ends the process there.
    enum class Effect { Fail, Kill };

    explicit FullDisk(std::uint64_t bytes = 0, Effect effect = Effect::Fail);
    ~FullDisk();
    FullDisk(const FullDisk&) = delete;
    FullDisk& operator=(const FullDisk&) = delete;
};

} // namespace tessarine::test
