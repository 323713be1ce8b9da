#pragma once

#include <QByteArray>
#include <QString>
#include <QVector>

namespace tessarine::level {

/// One value of an item. Every value is text; its form is given by the property's definition.
struct Property {
    QString id;
    QString value;
    bool operator==(const Property&) const = default;
};

} // namespace tessarine::level

Q_DECLARE_TYPEINFO(tessarine::level::Property, Q_MOVABLE_TYPE);

namespace tessarine::level {

/// (id, "b") opens a block, and the next (same id, "e") closes it.
inline const QString kBlockBegin = QStringLiteral("b");
inline const QString kBlockEnd = QStringLiteral("e");

/// Whether the id is that of a catalogue group: "_G_" and its running number.
[[nodiscard]] inline bool isGroupId(const QString& id) {
    return id.size() > 2 && id[0] == '_' && id[1] == 'G' && id[2] == '_';
}

/// Ordered pairs. Ids may repeat; a look-up by id takes the first.
class PropertyList : public QVector<Property> {
public:
    using QVector<Property>::QVector;
    PropertyList() = default;
    PropertyList(QVector<Property> pairs) : QVector<Property>(std::move(pairs)) {}

    /// -1 when there is none, and for an empty id.
    [[nodiscard]] int propertyIndex(const QString& id) const;
    [[nodiscard]] bool containsProperty(const QString& id) const { return propertyIndex(id) >= 0; }
    /// Empty when there is none.
    [[nodiscard]] QString value(const QString& id) const;
    /// False, and nothing is added, when there is none.
    bool setValue(const QString& id, const QString& value);
    [[nodiscard]] bool isValidIndex(int index) const { return index >= 0 && index < size(); }

    /// The end marker of the block that opens or closes at `index`, or -1.
    [[nodiscard]] int findBlockEnd(int index) const;
    /// The block that opens at `index`, with both markers; empty when none does.
    [[nodiscard]] PropertyList getPropertyBlock(int index) const;
    void insertProperties(int index, const PropertyList& pairs);
};

/// The clipboard form of a list.
[[nodiscard]] QByteArray serializeProperties(const PropertyList& pairs);
/// Empty for damaged bytes.
[[nodiscard]] PropertyList deserializeProperties(const QByteArray& bytes);

} // namespace tessarine::level
