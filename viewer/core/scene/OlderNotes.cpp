#include "viewer/core/scene/OlderNotes.h"

#include "viewer/core/script/Commands.h"
#include "viewer/core/script/GMachine.h"

#include <algorithm>

namespace tessarine::viewer {
namespace {

/// On what has yet to be taken over.
constexpr const char* kOlder = "older";
constexpr const char* kWay = "way";

bool leadsTo(const GData& question, std::string_view state) {
    return question.getStr("go") == state ||
           std::ranges::any_of(strTok(question.getStr("cases"), ","), [&](std::string_view each) {
               return trimmed(each.substr(each.rfind(':') + 1)) == state;
           });
}

/// Does once more what a state has done, up to the question that was answered so, if any. That leads nowhere: the way
/// says what came next.
void repeat(GMachine& machine, const GData& state, std::string_view answer) {
    for (const GDataPtr& each : state.children()) {
        if (isQuestion(*each) && !answer.empty() && leadsTo(*each, answer))
            return;
        const GDataPtr command = each->copy();
        if (command->getInt("obj", kNoId) == GMachine::kThis)
            command->removeAttr("st");
        if (!isQuestion(*each))
            (void)runCommand(machine, *command);
    }
}

} // namespace

void OlderNotes::takeOver(const std::function<bool(GObject&)>& isHere) {
    GData* notes = m_notes.all();
    const GDataGroup all = notes ? notes->children() : GDataGroup();
    if (notes && !notes->has(ToldNotes::kVersion)) {
        notes->setAttr(ToldNotes::kVersion, "2");
        for (const GDataPtr& each : all)
            each->setAttr(kOlder, "1");
    }
    for (const GDataPtr& each : all) {
        GObject* target = m_engine.objects.at(each->getInt("obj", kNoId));
        if (!target || !isHere(*target) || !each->removeAttr(kOlder))
            continue;
        GObject* teller = m_engine.objects.at(each->getInt("by", kNoId));
        if (auto* machine = each->tag() == kWay ? target->as<GMachine>() : nullptr)
            takeOverWay(*machine, *each);
        else if (each->tag() == ToldElement::kTag && !each->has("unpaid"))
            (teller ? teller : target)->act(*each);
    }
}

void OlderNotes::takeOverWay(GMachine& machine, const GData& way) {
    const std::string steps = way.getStr("go");
    std::string state = way.getStr("st", machine.getStateName());
    const auto element = [&] { return machine.findState(machine.findStateName(state).value_or("")); };
    for (std::string_view step : strTok(steps, ",")) {
        const bool isAnswer = step.starts_with('?');
        const std::string next(step.substr(isAnswer || step.starts_with('>')));
        // An update of the game may have dropped it.
        if (const GData* done = element())
            repeat(machine, *done, isAnswer ? next : "");
        state = next;
    }
    const GData* last = way.has("gives") && way.getInt("at") == std::ssize(steps) ? element() : nullptr;
    if (last && !last->children().empty())
        repeat(machine, *last, "");
    LeftNote note(machine, {}, state, kNoId);
    note.setTold(way.getStr("st"));
    note.noteLook(machine);
    if (way.has("gives"))
        note.setGiven();
    if (last && !last->children().empty())
        note.setDone(static_cast<int>(std::ssize(last->children())), *last);
    m_notes.settle(machine);
    m_notes.put(note);
}

} // namespace tessarine::viewer
