#include "viewer/core/script/ToldWay.h"

namespace tessarine::viewer {

std::string_view stateOf(std::string_view step) {
    return step.substr(step.starts_with(kByClick) || step.starts_with(kByAnswer));
}

void usePresentNames(GData& way, const GMachine& machine) {
    const auto present = [&](std::string_view state) {
        return std::string(machine.findStateName(state).value_or(state));
    };
    way.setAttr("st", present(way.getStr("st")));
    const std::string steps = way.getStr("go");
    std::string renamed;
    for (const std::string_view step : strTok(steps, ","))
        renamed.append(step.substr(0, step.size() - stateOf(step).size())).append(present(stateOf(step))).append(",");
    way.setAttr("go", renamed);
}

std::string stepAt(const std::string& steps, std::size_t position) {
    return steps.substr(position, steps.find(',', position) - position);
}

std::optional<std::string> stepsTo(const GData& way, std::string_view state) {
    std::string passed;
    if (way.getStr("st") == state)
        return passed;
    const std::string steps = way.getStr("go");
    for (const std::string_view step : strTok(steps, ",")) {
        passed.append(step).append(",");
        if (stateOf(step) == state)
            return passed;
    }
    return std::nullopt;
}

bool returnTo(GData& way, std::string_view state) {
    const std::optional<std::string> passed = stepsTo(way, state);
    if (passed)
        way.setAttr("go", *passed);
    if (passed && way.getInt(kGivenAt) > std::ssize(*passed)) {
        way.setAttr(kGivenAt, std::to_string(passed->size()));
        way.removeAttr(kGives);
    }
    return passed.has_value();
}

} // namespace tessarine::viewer
