#include "project/storage/multiuser/PatientReading.h"

#include <vector>

namespace tessarine::level {

namespace {

constexpr int kAttempts = 5;
constexpr int kPauseMs = 200;

/// Keeps what an attempt says.
class HeldPrompts : public Prompts {
public:
    Answer ask(const Prompt& prompt) override {
        m_held.push_back(prompt);
        return prompt.cautiousAnswer();
    }
    void passTo(Prompts& prompts) const {
        for (const Prompt& prompt : m_held)
            prompts.ask(prompt);
    }

private:
    std::vector<Prompt> m_held;
};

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
