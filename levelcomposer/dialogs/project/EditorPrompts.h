#pragma once

#include "common/ui/MessageBoxPrompts.h"

namespace tessarine::level {

/// Message boxes, except that a report too long for one, such as the list of duplicate ids, gets a `MessageDialog`.
class EditorPrompts : public MessageBoxPrompts {
public:
    Answer ask(const Prompt& prompt) override;
};

} // namespace tessarine::level
