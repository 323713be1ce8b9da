#pragma once

#include "common/environment/Prompts.h"

namespace tessarine::exporting {

/// For a program without a screen: a prompt goes to the log and to standard error, and gets its cautious answer.
class UnattendedPrompts : public Prompts {
public:
    Answer ask(const Prompt& prompt) override;
};

} // namespace tessarine::exporting
