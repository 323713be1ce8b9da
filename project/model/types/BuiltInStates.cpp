#include "project/model/types/BuiltInStates.h"

#include "common/environment/Folders.h"
#include "common/files/qt/QtFiles.h"
#include "common/formats/xml/XmlText.h"

#include <QDebug>
#include <QHash>

namespace tessarine::level {
namespace {

QHash<QString, QList<BuiltInState>> readStates() {
    QHash<QString, QList<BuiltInState>> states;
    const auto root = readXmlFile(systemDir() + "ObjectStates.xml");
    if (!root) {
        qWarning().noquote() << reasonOf(root);
        return states;
    }
    for (const auto& type : (*root)->children()) {
        for (const XmlElement* state : type->children("state"))
            states[type->name()].append({state->attribute("name"), state->attribute("hint")});
    }
    return states;
}

} // namespace

QList<BuiltInState> builtInStates(const QString& type) {
    static const QHash<QString, QList<BuiltInState>> states = readStates();
    return states.value(type);
}

} // namespace tessarine::level
