/*
 * Turns a prompt into a message box, waits for it and turns the pressed button back into an
 * answer. Texts too tall for the screen lose their middle first, and then go whole into the
 * details. The table of buttons serves both directions, and whatever matches no button counts as
 * the cautious answer.
 */
#include "common/ui/MessageBoxPrompts.h"

#include "common/environment/Translation.h"
#include "common/ui/Windows.h"

#include <QCheckBox>
#include <QMessageBox>
#include <QPushButton>
#include <QStyle>

#include <numeric>
#include <utility>

namespace tessarine {

namespace {

// An answer without a row here would get no button, and could not be returned for one either.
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

/// So many fit the smallest screen, with the list of details open.
constexpr int kMostRows = 18;

// An estimate: an empty line takes 1 row, one of 100 characters 1 + 100 / 45 = 3. A tab adds 8 to
// its own character.
int rowsOf(const QStringList& lines) {
    constexpr int kRowLength = 45;
    constexpr int kTabWidth = 8;
    return std::accumulate(lines.cbegin(), lines.cend(), 0, [](int count, const QString& line) {
        return count + 1 + (line.size() + kTabWidth * line.count('\t')) / kRowLength;
    });
}

/// Leaves out what is in the middle of a longer text: a question stands at its end.
QString cutToRows(int mostRows, const QString& text) {
    constexpr int kLineLength = 160; // A sentence above a list stays whole.
    QStringList lines = text.split('\n');
    if (rowsOf(lines) <= mostRows)
        return text;
    for (QString& line : lines)
        line = line.size() > kLineLength ? line.left(kLineLength) + "..." : line;
    int start = 0;
    int end = lines.size();
    // Rows begin at 1 to leave room for the "...". Two lines are taken from the start for each one
    // from the end: of 40 short lines in 18 rows, the first 11 and the last 6 stay.
    for (int rows = 1; start < end;) {
        const bool isForEnd = 2 * (lines.size() - end) < start;
        rows += rowsOf({lines[isForEnd ? end - 1 : start]});
        if (rows > mostRows)
            break;
        isForEnd ? --end : ++start;
    }
    // When shortening the long lines was enough, start has met end and nothing is left out.
    if (start < end)
        lines = lines.mid(0, start) + QStringList{"..."} + lines.mid(end);
    return lines.join('\n');
}

} // namespace

Answer MessageBoxPrompts::ask(const Prompt& prompt) {
    const QString text = localised(prompt.text);
    const QString more = localised(prompt.informativeText);
    // The informative text is promised at most 6 rows: if it has 10, the main text gets 12. Below,
    // it may also use the rows that the main text leaves free.
    const QString shown = cutToRows(kMostRows - std::min(rowsOf(more.split('\n')), kMostRows / 3), text);
    const QString shownMore = cutToRows(kMostRows - rowsOf(shown.split('\n')), more);
    const bool isWhole = shown == text && shownMore == more;
    // On the heap, because its parent may be destroyed while the box waits.
    const QPointer box = new QMessageBox(iconOf(prompt.severity), localised(prompt.title), shown, QMessageBox::NoButton,
                                         windowInUse(m_window));
    box->setInformativeText(shownMore);
    box->setDetailedText(isWhole ? prompt.details : QStringList{text, more, prompt.details}.join('\n').trimmed());
    if (prompt.checked) {
        box->setCheckBox(new QCheckBox(localised(prompt.checkBoxText), box));
        box->checkBox()->setChecked(*prompt.checked);
    }
    for (const auto& [answer, button] : kButtons) {
        if (!prompt.answers.testFlag(answer))
            continue;
        QPushButton* added = box->addButton(button);
        // Qt draws a picture for "Yes" alone.
        if (answer == Answer::YesToAll)
            added->setIcon(box->style()->standardIcon(QStyle::SP_DialogYesButton, nullptr, box));
        if (answer == prompt.preferred)
            box->setDefaultButton(button);
        // Escape, or closing the box, then counts as this button.
        if (answer == prompt.cautiousAnswer())
            box->setEscapeButton(button);
    }

    const int pressed = box->exec();
    // The box is null if its parent was destroyed meanwhile; the caller's check mark then stays as
    // it was.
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
