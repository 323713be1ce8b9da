/*
 * Joins the title, text and non-empty extras of a prompt into one message, logs it, repeats it on
 * standard error and returns the prompt's own cautious answer.
 */
#include "export/app/UnattendedPrompts.h"

#include "common/environment/Log.h"

#include <iostream>

namespace tessarine::exporting {

Answer UnattendedPrompts::ask(const Prompt& prompt) {
    QString text = prompt.title.isEmpty() ? prompt.text : prompt.title + ": " + prompt.text;
    for (const QString& more : {prompt.informativeText, prompt.details}) {
        if (!more.isEmpty())
            text += '\n' + more;
    }
    writeLog(text);
    std::cerr << text.toStdString() << '\n';
    return prompt.cautiousAnswer();
}

} // namespace tessarine::exporting
