#include "project/model/scans/StateReferences.h"

#include "project/model/ProjectDocument.h"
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

/// The values of a list that name the object's state, by their places, with the new name in them.
QList<std::pair<int, QString>> renamedValues(const PropertyOwner& object, const PropertyOwner& owner,
                                             const PropertyList& pairs, const QString& from, const QString& to) {
    QList<std::pair<int, QString>> renamed;
    DefinitionCursor cursor(owner.definitions());
    const PropertyDef* block = nullptr;
    const bool isOwn = &owner == &object || owner.ownerObject() == &object;
    // Whether the object is the one that stands before a state.
    bool isMeant = isOwn;
    for (int index = 0; index < pairs.size(); ++index) {
        const QString& value = pairs[index].value;
        const PropertyDef* def = cursor.next(pairs, index);
        if (std::exchange(block, cursor.block()) != block)
            isMeant = isOwn;
        if (def && def->code == PropertyTypeCode::ObjId)
            isMeant = value == QString::number(object.id()) ||
                      (isOwn && meansItself(block ? block->id : QString(), def->id, value));
        else if (def && def->code == PropertyTypeCode::StateName && value == from &&
                 (isOwnState(*def) ? isOwn : isMeant))
            renamed.append({index, to});
        else if (isOwn && def && block && isCases(block->id, def->id) && renamedCases(value, from, to) != value)
            renamed.append({index, renamedCases(value, from, to)});
    }
    return renamed;
}

} // namespace

bool isOwnState(const PropertyDef& def) {
    return def.rel.isEmpty() && (def.id == "go" || def.id == "state");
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

QVector<const SceneObject*> renameState(PropertyOwner& object, PropertyOwner& state, const QString& name,
                                        const std::function<bool(const SceneObject&)>& mayChange) {
    const QString former = state.getName();
    // Of several with one name, as a merge may leave them, the game takes the first.
    const auto& states = object.states();
    const auto meant = std::ranges::find_if(states, [&](const auto& each) { return each->getName() == former; });
    const bool isMeant = meant != states.end() && meant->get() == &state;
    state.changeProperty("id", name);
    if (!isMeant)
        return {};
    QVector<const SceneObject*> left;
    for (SceneObject* user : object.context().document().currentLayout()->allObjects()) {
        walkOwners(*user, false, [&](PropertyOwner& owner) {
            const auto values = renamedValues(object, owner, owner.properties(), former, name);
            const auto added = renamedValues(object, owner, owner.addedProperties(), former, name);
            if (values.isEmpty() && added.isEmpty())
                return;
            // Special data is changed by its own editor alone.
            if (owner.kind() == ItemKind::SpecialData || !mayChange(*user)) {
                if (!left.contains(user))
                    left << user;
                return;
            }
            for (const auto& [index, value] : values)
                owner.changeProperty(index, value);
            for (const auto& [index, value] : added)
                owner.changeAddedProperty(index, value);
        });
    }
    return left;
}

} // namespace tessarine::level
