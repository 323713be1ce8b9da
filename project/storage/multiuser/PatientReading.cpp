/*
 * Runs the read up to five times. One that keeps failing costs four pauses, 800 ms in all, since
 * none follows the last attempt.
 */
#include "project/storage/multiuser/PatientReading.h"

#include "common/environment/HeldPrompts.h"

namespace tessarine::level {

namespace {

constexpr int kAttempts = 5;
constexpr int kPauseMs = 200;

} // namespace

bool readPatiently(Prompts& prompts, Clock& clock, const std::function<bool(Prompts&)>& read) {
    for (int attempt = 1;; ++attempt) {
        HeldPrompts held;
        const bool done = read(held);
        if (done || attempt == kAttempts) {
            held.passTo(prompts);
            return done;
        }
        clock.sleep(kPauseMs);
    }
}

} // namespace tessarine::level
