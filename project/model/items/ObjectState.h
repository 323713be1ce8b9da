#pragma once

#include "project/model/items/PropertyOwner.h"

namespace tessarine::level {

/// The property with the names that a state had, between commas. What players have saved may ask for it by these.
inline const QString kFormerNames = QStringLiteral("was");

/// One named state of a scene object. Its main list holds its settings, and its added list its script.
class ObjectState : public PropertyOwner {
    Q_OBJECT

public:
    ObjectState(ModelContext& context, const QString& name);

    /// A copy that belongs to no object yet.
    [[nodiscard]] std::unique_ptr<ObjectState> clone() const;
    /// Takes any name, and records no history.
    bool setName(const QString& name) override;
};

} // namespace tessarine::level
