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

/// What names a machine's state in one list.
struct Namings {
    /// By their places, with the new name in them.
    QList<std::pair<int, QString>> renamed;
    /// Whether a script gives a state of that name to its guest, whoever that may be.
    bool isForGuest = false;
};

Namings namingsIn(const PropertyOwner& object, const PropertyOwner& owner, const PropertyList& pairs,
                  const QString& from, const QString& to) {
    Namings found;
    DefinitionCursor cursor(owner.definitions());
    const PropertyDef* block = nullptr;
    const bool isOwn = &owner == &object || owner.ownerObject() == &object;
    // Whether the object, or the guest, is the one that stands before a state.
    bool isMeant = isOwn;
    bool isGuest = false;
    for (int index = 0; index < pairs.size(); ++index) {
        const QString& value = pairs[index].value;
        const PropertyDef* def = cursor.next(pairs, index);
        if (std::exchange(block, cursor.block()) != block) {
            isMeant = isOwn;
            isGuest = false;
        }
        if (def && def->code == PropertyTypeCode::ObjId) {
            isMeant = value == QString::number(object.id()) ||
                      (isOwn && meansItself(block ? block->id : QString(), def->id, value));
            isGuest = value == QString::number(kGuestObject);
        } else if (def && def->code == PropertyTypeCode::StateName && value == from) {
            if (isOwnState(*def) ? isOwn : isMeant)
                found.renamed.append({index, to});
            else if (!isOwnState(*def) && isGuest)
                found.isForGuest = true;
        } else if (isOwn && def && block && isCases(block->id, def->id) && renamedCases(value, from, to) != value) {
            found.renamed.append({index, renamedCases(value, from, to)});
        }
    }
    return found;
}

PropertyList withValues(PropertyList pairs, const QList<std::pair<int, QString>>& values) {
    for (const auto& [index, value] : values)
        pairs[index].value = value;
    return pairs;
}

/// Whether the machine sets states of the other object, and so may be its guest.
bool isGuestOf(const PropertyOwner& machine, const SceneObject& other) {
    bool isNamed = false;
    walkValues(machine, false, [&](const WalkedValue& found) {
        isNamed |= found.def.code == PropertyTypeCode::ObjId && found.value == QString::number(other.id());
    });
    return isNamed;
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

/// Renames the machine's state in whatever names it in the layout. Gives what goes on naming the former.
QStringList followState(Layout& layout, const SceneObject& machine, const QString& from, const QString& to,
                        const std::function<bool(const SceneObject&)>& mayChange) {
    const Layout& current = *machine.context().document().currentLayout();
    const bool isCurrent = &layout == &current;
    QStringList left;
    for (SceneObject* user : layout.allObjects()) {
        // In another layout, what is synchronised follows with that.
        if (!isCurrent && !user->isLocal())
            continue;
        bool isLeft = false;
        walkOwners(*user, false, [&](PropertyOwner& owner) {
            const Namings main = namingsIn(machine, owner, owner.properties(), from, to);
            const Namings added = namingsIn(machine, owner, owner.addedProperties(), from, to);
            isLeft |= (main.isForGuest || added.isForGuest) && isGuestOf(machine, *user);
            if (main.renamed.isEmpty() && added.renamed.isEmpty())
                return;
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
            left << placeOf(*user, layout);
    }
    return left;
}

/// Renames the state in another layout, where the machine has it for itself, and whatever names it there.
QStringList renameElsewhere(Layout& layout, const SceneObject& object, const QString& from, const QString& to,
                            const std::function<bool(const SceneObject&)>& mayChange) {
    layout.restoreState();
    SceneObject* machine = layout.findTwin(object);
    if (!machine)
        return {};
    if (machine->isLocal()) {
        ObjectState* state = stateNamed(*machine, from);
        if (!state)
            return {};
        if (stateNamed(*machine, to))
            return {placeOf(*machine, layout)};
        layout.changeWithEdit(*machine, [&] { state->setNameWithoutCheck(to); });
    }
    return followState(layout, *machine, from, to, mayChange);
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
    QStringList left;
    for (const auto& layout : document.layouts()) {
        if (layout.get() == document.currentLayout())
            left << followState(*layout, object, former, name, mayChange);
        else
            left << renameElsewhere(*layout, object, former, name, mayChange);
    }
    return left;
}

} // namespace tessarine::level
