#include "project/model/NameDictionary.h"

#include "common/environment/Log.h"
#include "common/environment/LogLevels.h"
#include "project/model/Messages.h"
#include "project/model/ValueCodec.h"
#include "project/model/items/Layout.h"

namespace tessarine::level {

NameDictionary::NameDictionary(const Layout& layout) {
    for (const Screen* screen : layout.getScreens())
        addPairNameIdToDictionary(screen->getName(), screen->id());
    for (const SceneObject* object : layout.allObjects())
        addPairNameIdToDictionary(object->getName(), object->id());
}

void NameDictionary::addPairNameIdToDictionary(const QString& name, int id) {
    if (logLevel() >= kNameLogLevel)
        writeLog(QStringLiteral("addPairNameIdToDictionary id:%1; name:%2").arg(QString::number(id), name));
    if (m_names.contains(id))
        m_ids[m_names[id]].remove(id);
    m_names[id] = name;
    m_ids[name].insert(id);
}

int NameDictionary::getObjectIdByName(const QString& name, Prompts& prompts) const {
    const QSet<int> ids = m_ids.value(name);
    if (ids.size() == 1)
        return *ids.begin();
    showError(prompts,
              message(ids.isEmpty() ? Message::ScriptObjectNotFound : Message::ScriptObjectNameAmbiguous).arg(name));
    return kNoId;
}

} // namespace tessarine::level
