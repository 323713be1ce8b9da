#pragma once

#include <atomic>
#include <climits>
#include <cstdint>

namespace tessarine::test {

/// Names the file that holds the `FaultPlan`.
inline constexpr char kFaultPlanVariable[] = "TESSARINE_FAULT_PLAN";

/// What is to go wrong below one folder. A test and the program that it runs both have this mapped into memory.
struct FaultPlan {
    static constexpr std::int64_t kNever = INT64_MAX;

    char folder[PATH_MAX] = {};

    /// Writes, syncs, renames and removals so far.
    std::atomic<std::int64_t> steps = 0;
    /// The program is killed at the step with this number, counted from 0.
    std::atomic<std::int64_t> deadlyStep = kNever;
    /// How much of a deadly write still reaches its file. A few bytes are written whole or not at all.
    std::atomic<int> tornPercent = 0;

    /// By how much files have grown. What a program frees is not given back, as if another were filling the disk.
    std::atomic<std::int64_t> usedBytes = 0;
    std::atomic<std::int64_t> capacity = kNever;

    /// How often a program has touched the folder, if only to look.
    std::atomic<std::int64_t> operations = 0;
    /// How long each operation takes, as on a shared drive.
    std::atomic<int> delayMicroseconds = 0;

    /// Whether the program has been killed, or refused a write.
    std::atomic<bool> struck = false;
};

} // namespace tessarine::test
