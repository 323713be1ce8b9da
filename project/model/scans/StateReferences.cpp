#include "project/model/scans/StateReferences.h"

#include "project/model/ValueCodec.h"
#include "project/model/scans/PropertyWalk.h"

#include <algorithm>

namespace tessarine::level {
namespace {

QString renamedCases(const QString& cases, const QString& from, const QString& to) {
    QStringList entries = cases.split(',');
    for (QString& entry : entries) {
        const int state = entry.lastIndexOf(':') + 1;
        if (state > 0 && entry.mid(state).trimmed() == from)
            entry = entry.left(state) + to;
    }
    return entries.join(',');
}

/// The values of a list that name the state, by their places, with the new name in them.
QList<std::pair<int, QString>> renamedValues(const PropertyOwner& object, const PropertyOwner& owner,
                                             const PropertyList& pairs, const QString& from, const QString& to) {
    QList<std::pair<int, QString>> renamed;
    DefinitionCursor cursor(owner.definitions());
    const PropertyDef* block = nullptr;
    bool isOwn = true;
    for (int index = 0; index < pairs.size(); ++index) {
        const QString& value = pairs[index].value;
        const PropertyDef* def = cursor.next(pairs, index);
        if (std::exchange(block, cursor.block()) != block)
            isOwn = true;
        if (def && def->code == PropertyTypeCode::ObjId)
            isOwn = value == QString::number(object.id()) || meansItself(block ? block->id : QString(), def->id, value);
        else if (def && def->code == PropertyTypeCode::StateName && value == from && (isOwn || isOwnState(def->id)))
            renamed.append({index, to});
        else if (def && block && isCases(block->id, def->id) && renamedCases(value, from, to) != value)
            renamed.append({index, renamedCases(value, from, to)});
    }
    return renamed;
}

} // namespace

bool isOwnState(const QString& id) {
    return id == "go" || id == "state";
}

bool isCases(const QString& block, const QString& id) {
    return block == "switch" && id == "cases";
}

bool meansItself(const QString& block, const QString& field, const QString& value) {
    const bool isEmpty = value.isEmpty() || value == QString::number(kNoId);
    return value == QString::number(kThisObject) ||
           (isEmpty && (field == "obj2" || block == "if" || block == "switch"));
}

QStringList statesOfCases(const QString& cases) {
    QStringList states;
    for (const QString& entry : cases.split(',', Qt::SkipEmptyParts))
        states << entry.section(':', -1).trimmed();
    return states;
}

void renameState(PropertyOwner& object, PropertyOwner& state, const QString& name) {
    const QString former = state.getName();
    // Of several with one name, as a merge may leave them, the game takes the first.
    const auto& states = object.states();
    const auto meant = std::ranges::find_if(states, [&](const auto& each) { return each->getName() == former; });
    const bool isMeant = meant != states.end() && meant->get() == &state;
    state.changeProperty("id", name);
    if (!isMeant)
        return;
    for (const auto& [index, value] : renamedValues(object, object, object.properties(), former, name))
        object.changeProperty(index, value);
    for (const auto& each : states) {
        for (const auto& [index, value] : renamedValues(object, *each, each->addedProperties(), former, name))
            each->changeAddedProperty(index, value);
    }
}

} // namespace tessarine::level
