#include "project/model/PropertyList.h"

#include <QDataStream>

namespace tessarine::level {

int PropertyList::propertyIndex(const QString& id) const {
    if (id.isEmpty())
        return -1;
    const Property* pairs = constData();
    for (int index = 0, count = size(); index < count; ++index) {
        if (pairs[index].id == id)
            return index;
    }
    return -1;
}

QString PropertyList::value(const QString& id) const {
    const int index = propertyIndex(id);
    return index < 0 ? QString() : at(index).value;
}

bool PropertyList::setValue(const QString& id, const QString& value) {
    const int index = propertyIndex(id);
    if (index >= 0)
        (*this)[index].value = value;
    return index >= 0;
}

int PropertyList::findBlockEnd(int index) const {
    if (!isValidIndex(index))
        return -1;
    int end = -1;
    for (int next = index; next < size(); ++next) {
        if (at(next).id != at(index).id)
            continue;
        // A block may hold a value of its own name, such as a pack that is called "e", so the last of several counts.
        if (at(next).value == kBlockEnd)
            end = next;
        else if (end >= 0)
            break;
    }
    return end;
}

PropertyList PropertyList::getPropertyBlock(int index) const {
    const int last = findBlockEnd(index);
    if (last < 0 || at(index).value != kBlockBegin)
        return {};
    return {begin() + index, begin() + last + 1};
}

void PropertyList::insertProperties(int index, const PropertyList& pairs) {
    const int place = isValidIndex(index) ? index : size();
    *this = mid(0, place) + pairs + mid(place);
}

QByteArray serializeProperties(const PropertyList& pairs) {
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    stream << static_cast<quint32>(pairs.size());
    for (const Property& pair : pairs)
        stream << pair.id << pair.value;
    return bytes;
}

PropertyList deserializeProperties(const QByteArray& bytes) {
    QDataStream stream(bytes);
    quint32 count = 0;
    stream >> count;
    PropertyList pairs;
    for (quint32 index = 0; index < count; ++index) {
        Property pair;
        stream >> pair.id >> pair.value;
        if (stream.status() != QDataStream::Ok)
            return {};
        pairs.append(pair);
    }
    return pairs;
}

} // namespace tessarine::level
