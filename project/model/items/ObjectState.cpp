/*
 * A named property owner with the fixed id 0, which can be copied within its context and reports
 * renames.
 */
#include "project/model/items/ObjectState.h"

namespace tessarine::level {

ObjectState::ObjectState(ModelContext& context, const QString& name)
    : PropertyOwner(context, ItemKind::State, 0, kStatesType, name) {}

std::unique_ptr<ObjectState> ObjectState::clone() const {
    auto copy = std::make_unique<ObjectState>(context(), getName());
    copy->copyDataFrom(*this);
    return copy;
}

bool ObjectState::setName(const QString& name) {
    // An unchanged name neither marks the project modified nor sends the signal.
    if (name != getName()) {
        setNameWithoutCheck(name);
        setProjectModified();
        emit context().nameChanged(this);
    }
    return true;
}

} // namespace tessarine::level
