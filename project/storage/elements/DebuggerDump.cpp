#include "project/storage/elements/DebuggerDump.h"

#include "project/storage/elements/ElementReader.h"

namespace tessarine::level {

std::unique_ptr<SceneObject> parseDebuggerObject(ModelContext& context, const XmlElement& element) {
    auto object =
        std::make_unique<SceneObject>(context, -element.intAttribute("id", -1), "machine", element.attribute("nm"));
    ElementReader reader(context);
    for (const XmlElement* state : element.children("st"))
        reader.loadState(*object, *state);
    return object;
}

std::unique_ptr<ObjectState> parseDebuggerStates(ModelContext& context, const XmlElement& element,
                                                 QVariantMap actualValues, const QString& timestamp) {
    PropertyList pairs{{"id", "params"}};
    for (const auto& [name, declared] : element.attributes()) {
        const QVariant actual = actualValues.take(name);
        if (name == "id")
            pairs.first().value = QString("state %1 at %2").arg(declared, timestamp);
        else
            pairs.append({name, actual.isValid() ? QString("%1 (%2)").arg(declared, actual.toString()) : declared});
    }
    for (auto value = actualValues.cbegin(); value != actualValues.cend(); ++value)
        pairs.append({value.key(), value->toString()});

    auto state = std::make_unique<ObjectState>(context, pairs.first().value);
    state->setProperties(std::move(pairs));
    return state;
}

} // namespace tessarine::level
