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
    const QString id = at(index).id;
    const auto nextOfId = [&](int from) {
        while (from < size() && at(from).id != id)
            ++from;
        return from;
    };
    const int next = nextOfId(index + (at(index).value == kBlockEnd ? 0 : 1));
    const int following = nextOfId(next + 1);
    // A block may hold a value of its own name, such as a pack that is called "e".
    if (following < size() && at(next).value == kBlockEnd && at(following).value == kBlockEnd)
        return following;
    return indexOf({id, kBlockEnd}, index);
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
