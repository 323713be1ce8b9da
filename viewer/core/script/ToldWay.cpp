/*
 * Edits the note of how an object has gone on since it was told a state. The steps are one text,
 * such as "a,>b,c,", in which a mark before a state tells what set it off. Cuts are made just
 * behind a comma, so that another step can be appended, and the place of the last gift is a length
 * of this same text.
 */
#include "viewer/core/script/ToldWay.h"

#include "viewer/core/script/GMachine.h"

#include <algorithm>

namespace tessarine::viewer {

std::string_view stateOf(std::string_view step) {
    // The condition counts as 0 or 1, which is the length of the mark to skip.
    return step.substr(step.starts_with(kByClick) || step.starts_with(kByAnswer));
}

std::string stepAt(const std::string& steps, std::size_t position) {
    // Without a further comma the count is huge, and `substr` stops at the end of the text.
    return steps.substr(position, steps.find(',', position) - position);
}

ToldWay::ToldWay(int objectId, const std::string& state, bool hasAnswers) : m_note(std::make_shared<GData>(kTag)) {
    m_note->setAttr("obj", std::to_string(objectId));
    setState(state);
    if (hasAnswers)
        m_note->setAttr(kAnswered, "1");
}

std::optional<std::string> ToldWay::stepsTo(std::string_view state) const {
    std::string passed;
    // The starting state gives an empty text, which is not the same as nothing: it was reached,
    // with no steps.
    if (this->state() == state)
        return passed;
    const std::string all = steps();
    for (const std::string_view step : strTok(all, ",")) {
        passed.append(step).append(",");
        if (stateOf(step) == state)
            return passed;
    }
    return std::nullopt;
}

bool ToldWay::returnTo(std::string_view state) {
    const std::optional<std::string> passed = stepsTo(state);
    if (!passed)
        return false;
    setSteps(*passed);
    // The gift lay in the part cut off. In "a,>b,c," a gift at 7 moves to 5 on a return to "b".
    if (givenAt() > std::ssize(*passed)) {
        setGivenHere();
        m_note->removeAttr(kGives);
    }
    return true;
}

void ToldWay::takeBackClick() {
    const std::string all = steps();
    // "a,>b,c," becomes "a,". Without a click `rfind` gives `npos`, and the whole text stays.
    setSteps(all.substr(0, all.rfind(kByClick)));
}

void ToldWay::returnToClick() {
    const std::string all = steps();
    const std::size_t click = all.rfind(kByClick);
    const std::size_t clicked = click == all.npos ? 0 : all.find(',', click) + 1;
    const std::size_t given = hasGiven() ? givenAt() : 0;
    // Keeps the longer of both parts: in "a,>b,c,d," the click ends at 5, but a gift at 7 keeps
    // "c" too.
    setSteps(all.substr(0, std::max(clicked, given)));
}

void ToldWay::beginWith(const std::string& state) {
    // The old starting state becomes the first step, so it has to be read before `setState`
    // replaces it.
    setSteps(this->state() + ',' + steps());
    setGivenHere();
    setState(state);
}

void ToldWay::usePresentNames(const GMachine& machine) {
    const auto present = [&](std::string_view state) {
        return std::string(machine.findStateName(state).value_or(state));
    };
    setState(present(state()));
    const std::string all = steps();
    std::string renamed;
    // The mark is copied apart from the name, and a state that the machine does not know keeps its
    // name.
    for (const std::string_view step : strTok(all, ","))
        renamed.append(step.substr(0, step.size() - stateOf(step).size())).append(present(stateOf(step))).append(",");
    setSteps(renamed);
}

} // namespace tessarine::viewer
