#include "viewer/core/scene/OlderNotes.h"

#include "viewer/core/script/GMachine.h"

namespace tessarine::viewer {
namespace {

/// On what has yet to be taken over.
constexpr const char* kOlder = "older";
constexpr const char* kWay = "way";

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
    for (std::string_view step : strTok(steps, ",")) {
        machine.goOn(state, 0);
        // Marks of clicks and answers
        state = step.substr(step.starts_with('>') || step.starts_with('?'));
    }
    LeftNote note(machine, {}, state, kNoId);
    note.setTold(way.getStr("st"));
    note.noteLook(machine);
    if (way.has("gives") && way.getInt("at") == std::ssize(steps))
        note.setPaid();
    m_notes.settle(machine);
    m_notes.put(note);
}

} // namespace tessarine::viewer
