/*
 * Chooses between a message box and a `MessageDialog` by the answers on offer and the length of
 * the text.
 */
#include "levelcomposer/dialogs/project/EditorPrompts.h"

#include "common/environment/Translation.h"
#include "common/ui/Windows.h"
#include "levelcomposer/dialogs/project/MessageDialog.h"

namespace tessarine::level {

Answer EditorPrompts::ask(const Prompt& prompt) {
    constexpr int kMostLinesInABox = 12;
    // Eleven line breaks still go into a box, twelve do not. Other answers than a lone Ok need the
    // box, as the dialog below reports nothing but Ok.
    if (prompt.answers != Answers(Answer::Ok) || prompt.text.count('\n') < kMostLinesInABox)
        return MessageBoxPrompts::ask(prompt);
    MessageDialog(localised(prompt.title), (prompt.text + '\n' + prompt.details).trimmed(), windowInUse(nullptr))
        .exec();
    return Answer::Ok;
}

} // namespace tessarine::level
