#pragma once

#include "common/formats/xml/XmlElement.h"
#include "project/model/items/ObjectState.h"
#include "project/model/items/SceneObject.h"

#include <QVariantMap>

#include <memory>

namespace tessarine::level {

// What a running game reports of a state machine, as items that the states editor can show. They join no project.

/// Its id is the negative of the reported one, so that it is never taken for the project's own object.
[[nodiscard]] std::unique_ptr<SceneObject> parseDebuggerObject(ModelContext& context, const XmlElement& element);

/// Lists the declared parameters, each with its present value in brackets, and then the values without a declaration.
[[nodiscard]] std::unique_ptr<ObjectState> parseDebuggerStates(ModelContext& context, const XmlElement& element,
                                                               QVariantMap actualValues, const QString& timestamp);

} // namespace tessarine::level
