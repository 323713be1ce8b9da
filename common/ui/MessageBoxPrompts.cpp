#include "common/ui/MessageBoxPrompts.h"

#include "common/environment/Translation.h"

#include <QApplication>
#include <QCheckBox>
#include <QMessageBox>

#include <numeric>
#include <utility>

namespace tessarine {

namespace {

constexpr std::pair<Answer, QMessageBox::StandardButton> kButtons[] = {
    {Answer::Ok, QMessageBox::Ok},
    {Answer::Cancel, QMessageBox::Cancel},
    {Answer::Yes, QMessageBox::Yes},
    {Answer::No, QMessageBox::No},
    {Answer::YesToAll, QMessageBox::YesToAll},
    {Answer::NoToAll, QMessageBox::NoToAll},
    {Answer::Save, QMessageBox::Save},
    {Answer::Discard, QMessageBox::Discard},
    {Answer::Retry, QMessageBox::Retry},
    {Answer::Ignore, QMessageBox::Ignore},
    {Answer::Abort, QMessageBox::Abort},
    {Answer::Apply, QMessageBox::Apply},
};

QMessageBox::Icon iconOf(Severity severity) {
    switch (severity) {
    case Severity::Information:
        return QMessageBox::Information;
    case Severity::Question:
        return QMessageBox::Question;
    case Severity::Warning:
        return QMessageBox::Warning;
    case Severity::Critical:
        return QMessageBox::Critical;
    }
    return QMessageBox::NoIcon;
}

/// A text that would make the box larger than the screen is cut. Its end stays, which is where a question stands.
QString cutToScreen(const QString& text) {
    constexpr int kRowLength = 45;
    constexpr int kTabWidth = 8;
    constexpr int kMostRows = 18;
    constexpr int kLinesAtStart = 6;
    constexpr int kLinesAtEnd = 3;
    constexpr int kLineLength = 80;
    QStringList lines = text.split('\n');
    const int rows = std::accumulate(lines.cbegin(), lines.cend(), 0, [](int count, const QString& line) {
        return count + 1 + (line.size() + kTabWidth * line.count('\t')) / kRowLength;
    });
    if (rows <= kMostRows)
        return text;
    if (lines.size() > kLinesAtStart + kLinesAtEnd)
        lines = lines.mid(0, kLinesAtStart) + QStringList{"..."} + lines.mid(lines.size() - kLinesAtEnd);
    for (QString& line : lines)
        line = line.size() > kLineLength ? line.left(kLineLength) + "..." : line;
    return lines.join('\n');
}

} // namespace

Answer MessageBoxPrompts::ask(const Prompt& prompt) {
    QWidget* modal = QApplication::activeModalWidget();
    const QString text = localised(prompt.text);
    const QString shown = cutToScreen(text);
    // On the heap, because its parent may be destroyed while the box waits.
    const QPointer box = new QMessageBox(iconOf(prompt.severity), localised(prompt.title), shown, QMessageBox::NoButton,
                                         modal ? modal : m_window.data());
    box->setInformativeText(localised(prompt.informativeText));
    box->setDetailedText(shown == text ? prompt.details : (text + '\n' + prompt.details).trimmed());
    if (prompt.checked) {
        box->setCheckBox(new QCheckBox(localised(prompt.checkBoxText), box));
        box->checkBox()->setChecked(*prompt.checked);
    }
    for (const auto& [answer, button] : kButtons) {
        if (!prompt.answers.testFlag(answer))
            continue;
        box->addButton(button);
        if (answer == prompt.preferred)
            box->setDefaultButton(button);
        if (answer == prompt.cautiousAnswer())
            box->setEscapeButton(button);
    }

    const int pressed = box->exec();
    if (box && prompt.checked)
        *prompt.checked = box->checkBox()->isChecked();
    delete box;
    for (const auto& [answer, button] : kButtons) {
        if (button == pressed)
            return answer;
    }
    return prompt.cautiousAnswer();
}

} // namespace tessarine
