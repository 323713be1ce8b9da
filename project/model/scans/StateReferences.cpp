#include "project/model/scans/StateReferences.h"

#include "project/model/ProjectDocument.h"
#include "project/model/ValueCodec.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/model/types/BuiltInStates.h"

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

/// Whether a machine sets states of the other object, and so may be its guest.
bool isGuestOf(const PropertyOwner& machine, const PropertyOwner& other) {
    bool isNamed = false;
    walkValues(machine, false, [&](const WalkedValue& found) {
        isNamed |= found.def.code == PropertyTypeCode::ObjId && found.value == QString::number(other.id());
    });
    return isNamed;
}

/// Whether a parameter of an object names a state of the machine, as its "First state" does, or the "State" of a timer
/// for it.
bool takesStateOf(const PropertyOwner& machine, const PropertyOwner& taker, const QString& parameter) {
    // The object whose state it is stands above it.
    QString objectId;
    for (const Property& pair : taker.properties()) {
        const PropertyDef* def = taker.definitions().find(pair.id);
        if (def && def->code == PropertyTypeCode::ObjId)
            objectId = pair.value;
        else if (def && pair.id == parameter)
            return def->code == PropertyTypeCode::StateName &&
                   (isOwnState(*def) ? &taker == &machine : objectId == QString::number(machine.id()));
    }
    return false;
}

/// What names a machine's state in one list.
struct Namings {
    /// By their places, with the new name in them.
    QList<std::pair<int, QString>> renamed;
    /// Whether a state of that name is given to a guest or to a whole group, which may also be others than the machine.
    bool isForOthers = false;
    /// Whether it leads to the machine without a script, as an economy does to its windows. The game has these enter
    /// states of fixed names.
    bool isLedByGame = false;
};

Namings namingsIn(const PropertyOwner& machine, const PropertyOwner& owner, const PropertyList& pairs,
                  const QString& from, const QString& to) {
    enum class Who { Another, Machine, Guest, Group };
    Namings found;
    DefinitionCursor cursor(owner.definitions());
    const PropertyDef* block = nullptr;
    const PropertyOwner& object = owner.ownerObject() ? *owner.ownerObject() : owner;
    const Who self = &object == &machine ? Who::Machine : Who::Another;
    const auto whoIs = [&](const PropertyDef& def, const QString& id) {
        if (id == QString::number(machine.id()) ||
            (self == Who::Machine && meansItself(block ? block->id : QString(), def.id, id)))
            return Who::Machine;
        if (id == QString::number(kGuestObject))
            return Who::Guest;
        return id.toInt() > 0 && id == machine.value("gr") ? Who::Group : Who::Another;
    };
    // What stands above a state or a value.
    Who target = self;
    int targetId = kNoId;
    QString parameter;
    // Whose state a value is that is given to the parameter.
    const auto whoIsGiven = [&] {
        if (target != Who::Another)
            return takesStateOf(machine, machine, parameter) ? target : Who::Another;
        const PropertyOwner* taker = findTarget(owner, targetId);
        return taker && takesStateOf(machine, *taker, parameter) ? Who::Machine : Who::Another;
    };
    for (int index = 0; index < pairs.size(); ++index) {
        const QString& value = pairs[index].value;
        const PropertyDef* def = cursor.next(pairs, index);
        if (std::exchange(block, cursor.block()) != block) {
            target = self;
            parameter.clear();
        }
        if (!def)
            continue;
        if (def->code == PropertyTypeCode::ObjId) {
            target = whoIs(*def, value);
            targetId = value.toInt();
            found.isLedByGame |= owner.kind() != ItemKind::State && target == Who::Machine && self != Who::Machine;
        } else if (def->code == PropertyTypeCode::ObjParam) {
            parameter = value;
        } else if (self == Who::Machine && block && isCases(block->id, def->id)) {
            if (const QString cases = renamedCases(value, from, to); cases != value)
                found.renamed.append({index, cases});
        } else if (value == from) {
            Who who = Who::Another;
            if (def->code == PropertyTypeCode::StateName)
                who = isOwnState(*def) ? self : target;
            else if (isGiven(*def, block))
                who = whoIsGiven();
            if (who == Who::Machine)
                found.renamed.append({index, to});
            found.isForOthers |= who == Who::Group || (who == Who::Guest && isGuestOf(machine, object));
        }
    }
    return found;
}

PropertyList withValues(PropertyList pairs, const QList<std::pair<int, QString>>& values) {
    for (const auto& [index, value] : values)
        pairs[index].value = value;
    return pairs;
}

ObjectState* stateNamed(const PropertyOwner& object, const QString& name) {
    const auto found = std::ranges::find_if(object.states(), [&](const auto& each) { return each->getName() == name; });
    return found == object.states().end() ? nullptr : found->get();
}

/// As the user finds it.
QString placeOf(const SceneObject& object, const Layout& layout) {
    const QString place = object.holdingScene()->getName() + '/' + object.getName();
    return &layout == object.context().document().currentLayout() ? place : layout.getName() + '/' + place;
}

/// What names a machine's state, in all layouts.
struct Namers {
    bool exist = false;
    /// What goes on naming the former.
    QStringList left;
};

/// Renames the machine's state in whatever names it in the layout.
void followState(Layout& layout, const SceneObject& machine, const QString& from, const QString& to,
                 const std::function<bool(const SceneObject&)>& mayChange, Namers& namers) {
    const Layout& current = *machine.context().document().currentLayout();
    const bool isCurrent = &layout == &current;
    for (SceneObject* user : layout.allObjects()) {
        // In another layout, what is synchronised follows with that.
        if (!isCurrent && !user->isLocal())
            continue;
        bool isLeft = false;
        walkOwners(*user, false, [&](PropertyOwner& owner) {
            const Namings main = namingsIn(machine, owner, owner.properties(), from, to);
            const Namings added = namingsIn(machine, owner, owner.addedProperties(), from, to);
            isLeft |= main.isForOthers || added.isForOthers;
            namers.exist |= main.isLedByGame || added.isLedByGame;
            if (main.renamed.isEmpty() && added.renamed.isEmpty())
                return;
            namers.exist = true;
            // A scene is locked in all layouts at once.
            const SceneObject* here = isCurrent ? user : current.getSceneById(user->holdingScene()->id());
            // Special data is changed by its own editor alone.
            if (owner.kind() == ItemKind::SpecialData || !here || !mayChange(*here)) {
                isLeft = true;
            } else if (isCurrent) {
                for (const auto& [index, value] : main.renamed)
                    owner.changeProperty(index, value);
                for (const auto& [index, value] : added.renamed)
                    owner.changeAddedProperty(index, value);
            } else {
                layout.changeWithEdit(*user, [&] {
                    owner.setProperties(withValues(owner.properties(), main.renamed));
                    owner.setAddedProperties(withValues(owner.addedProperties(), added.renamed));
                });
            }
        });
        if (isLeft)
            namers.left << placeOf(*user, layout);
    }
    namers.exist = namers.exist || !namers.left.isEmpty();
}

/// Renames the state in another layout, where the machine has it for itself, and whatever names it there.
void renameElsewhere(Layout& layout, const SceneObject& object, const QString& from, const QString& to,
                     const std::function<bool(const SceneObject&)>& mayChange, Namers& namers) {
    layout.restoreState();
    SceneObject* machine = layout.findTwin(object);
    if (!machine)
        return;
    if (machine->isLocal()) {
        ObjectState* state = stateNamed(*machine, from);
        if (!state)
            return;
        if (stateNamed(*machine, to)) {
            namers.left << placeOf(*machine, layout);
            return;
        }
        layout.changeWithEdit(*machine, [&] { state->setNameWithoutCheck(to); });
    }
    followState(layout, *machine, from, to, mayChange, namers);
}

/// What players have saved may ask for a state by a name that it had, as far as anything has named it. A name is that
/// of the state that had it last.
void noteFormerName(Layout& layout, const SceneObject& object, const QString& from, const QString& to, bool isKnown) {
    const bool isCurrent = &layout == object.context().document().currentLayout();
    SceneObject* machine = layout.findTwin(object);
    if (!machine || (!isCurrent && !machine->isLocal()) || stateNamed(*machine, from))
        return;
    const auto note = [&] {
        for (const auto& state : machine->states()) {
            QStringList names = state->value(kFormerNames).split(',', Qt::SkipEmptyParts);
            names.removeAll(from);
            names.removeAll(to);
            if (isKnown && state->getName() == to)
                names << from;
            if (isCurrent)
                state->changeProperty(kFormerNames, names.join(','));
            else
                state->setPropertyValueSilently(kFormerNames, names.join(','));
        }
    };
    if (isCurrent)
        note();
    else
        layout.changeWithEdit(*machine, note);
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

QStringList renameState(SceneObject& object, PropertyOwner& state, const QString& name,
                        const std::function<bool(const SceneObject&)>& mayChange) {
    const QString former = state.getName();
    // Of several with one name, as a merge may leave them, the game takes the first.
    const bool isMeant = stateNamed(object, former) == &state;
    state.changeProperty("id", name);
    if (!isMeant)
        return {};
    const ProjectDocument& document = object.context().document();
    Namers namers;
    for (const auto& layout : document.layouts()) {
        if (layout.get() == document.currentLayout())
            followState(*layout, object, former, name, mayChange, namers);
        else
            renameElsewhere(*layout, object, former, name, mayChange, namers);
    }
    // One that the Viewer gives every object goes on meaning that.
    const bool isBuiltIn = std::ranges::count(builtInStates(object.type()), former, &BuiltInState::name) > 0;
    for (const auto& layout : document.layouts())
        noteFormerName(*layout, object, former, name, namers.exist && !isBuiltIn);
    return namers.left;
}

} // namespace tessarine::level
