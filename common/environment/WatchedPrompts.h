#pragma once

#include "common/environment/Prompts.h"

namespace tessarine {

/// Passes everything on, and remembers whether the user was told of a fault: "It failed" need not follow the reason.
class WatchedPrompts : public Prompts {
public:
    explicit WatchedPrompts(Prompts& prompts) : m_prompts(prompts) {}

    [[nodiscard]] bool hasWarned() const { return m_warned; }

    Answer ask(const Prompt& prompt) override {
        m_warned |= prompt.severity == Severity::Warning || prompt.severity == Severity::Critical;
        return m_prompts.ask(prompt);
    }

private:
    Prompts& m_prompts;
    bool m_warned = false;
};

} // namespace tessarine
