/*
 * Answers from ObjectStates.xml which states a type has built in and whether it carries its
 * children. The file is read once, on the first question, into a static that both functions share,
 * so a later change to it shows only after a restart.
 */
#include "project/model/types/BuiltInStates.h"

#include "common/environment/Folders.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"

#include <QDebug>
#include <QHash>
#include <QSet>

namespace tessarine::level {
namespace {

struct RuntimeTypes {
    QHash<QString, QList<BuiltInState>> states;
    QSet<QString> leavingChildren;
};

RuntimeTypes readTypes() {
    RuntimeTypes types;
    const auto root = readXmlFile(systemDir() + "ObjectStates.xml");
    if (!root) {
        // The empty result is kept for the whole run: no type has states, and every type carries
        // its children.
        qWarning().noquote() << reasonOf(root);
        return types;
    }
    for (const auto& type : (*root)->children()) {
        for (const XmlElement* state : type->children("state"))
            types.states[type->name()].append({state->attribute("name"), state->attribute("hint")});
        // Only the value "0" is recorded, so a type that the file does not list counts as carrying
        // its children.
        if (type->attribute("carriesChildren") == "0")
            types.leavingChildren.insert(type->name());
    }
    return types;
}

const RuntimeTypes& runtimeTypes() {
    static const RuntimeTypes types = readTypes();
    return types;
}

} // namespace

QList<BuiltInState> builtInStates(const QString& type) {
    return runtimeTypes().states.value(type);
}

bool carriesChildren(const QString& type) {
    return !runtimeTypes().leavingChildren.contains(type);
}

} // namespace tessarine::level
