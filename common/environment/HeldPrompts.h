#pragma once

#include "common/environment/Prompts.h"

#include <utility>
#include <vector>

namespace tessarine {

/// Keeps what there is to say for later. Questions get the cautious answer.
class HeldPrompts : public Prompts {
public:
    Answer ask(const Prompt& prompt) override {
        m_held.push_back(prompt);
        return prompt.cautiousAnswer();
    }
    void passTo(Prompts& prompts) {
        for (const Prompt& prompt : std::exchange(m_held, {}))
            prompts.ask(prompt);
    }

private:
    std::vector<Prompt> m_held;
};

} // namespace tessarine
