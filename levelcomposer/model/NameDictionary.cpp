/*
 * Turns the names of screens and objects into ids through two maps: id to name, and name to the
 * set of ids that bear it. The constructor fills them from a layout, and a lookup succeeds only if
 * exactly one id bears the name.
 */
#include "levelcomposer/model/NameDictionary.h"

#include "common/environment/Log.h"
#include "levelcomposer/model/Messages.h"
#include "levelcomposer/model/ValueCodec.h"
#include "levelcomposer/model/items/Layout.h"

namespace tessarine::level {
namespace {

constexpr int kLogThreshold = 3;

void logPair(const char* operation, const QString& name, int id) {
    if (logLevel() >= kLogThreshold)
        writeLog(QStringLiteral("%1 id:%2; name:%3").arg(operation, QString::number(id), name));
}

} // namespace

NameDictionary::NameDictionary(const Layout& layout) {
    for (const Screen* screen : layout.getScreens())
        addPairNameIdToDictionary(screen->getName(), screen->id());
    for (const SceneObject* object : layout.allObjects())
        addPairNameIdToDictionary(object->getName(), object->id());
}

void NameDictionary::addPairNameIdToDictionary(const QString& name, int id) {
    logPair("addPairNameIdToDictionary", name, id);
    // An id has one name at a time. When 7 goes from "door" to "gate", it first leaves the set of
    // "door", or a lookup of "door" would still find it.
    if (m_names.contains(id) && m_names[id] != name)
        removePairNameIdToDictionary(m_names[id], id);
    m_names[id] = name;
    m_ids[name].insert(id);
}

void NameDictionary::removePairNameIdToDictionary(const QString& name, int id) {
    logPair("removePairNameIdToDictionary", name, id);
    // The set may stay behind empty, which a lookup treats like an unknown name.
    m_ids[name].remove(id);
}

void NameDictionary::cleanDictionary() {
    writeLog(kLogThreshold, QStringLiteral("cleanDictionary"));
    m_names.clear();
    m_ids.clear();
}

int NameDictionary::getObjectIdByName(const QString& name, Prompts& prompts) const {
    // No id and several ids both end in kNoId, each with its own message.
    const QSet<int> ids = m_ids.value(name);
    if (ids.size() == 1)
        return *ids.begin();
    showError(prompts,
              message(ids.isEmpty() ? Message::ScriptObjectNotFound : Message::ScriptObjectNameAmbiguous).arg(name));
    return kNoId;
}

} // namespace tessarine::level
