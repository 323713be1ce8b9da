/*
 * Collects, for the object links among the written values, a text that pairs the birthmark of the
 * linked object with its id.
 */
#include "project/objects/LinkNotes.h"

#include "project/model/ValueCodec.h"
#include "project/model/scans/PropertyWalk.h"

namespace tessarine::level {

QString birthmarkText(quint64 birthmark, int id) {
    // The birthmark is hexadecimal and the id decimal: 255 and 7 give "ff:7".
    return QString("%1:%2").arg(birthmark, 0, 16).arg(id);
}

void LinkNotes::addLinks(const PropertyDef* def, const QString& value) {
    if (!def || referenceTypeOf(def->code).kind != ReferenceKind::Object)
        return;
    // Taking the birthmark out of the map means that an id is noted once, however many values link
    // to it.
    for (const int id : idListFromText(value)) {
        // An object that is older than birthmarks shares its id with nothing new.
        if (const quint64 birthmark = m_birthmarks.take(id); birthmark != 0 && birthmark != static_cast<quint32>(id))
            m_links << birthmarkText(birthmark, id);
    }
}

QString LinkNotes::take() {
    // Leaves the list empty, so the next element starts without these links.
    return std::exchange(m_links, {}).join(' ');
}

} // namespace tessarine::level
