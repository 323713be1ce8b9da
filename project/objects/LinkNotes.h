#pragma once

#include "project/model/items/SceneObject.h"

namespace tessarine::level {

/// Tells which objects are meant by the links in an element, by the birthmark and the id of each.
inline const QString kLinkNote = QStringLiteral("linkedBirthmarks");

/// A birthmark as files have it, beside the id that tells whose it is.
[[nodiscard]] QString birthmarkText(quint64 birthmark, int id);

/// Writes what the links of an object mean, in the same elements as these.
class LinkNotes {
public:
    explicit LinkNotes(LinkedBirthmarks birthmarks = {}) : m_birthmarks(std::move(birthmarks)) {}

    /// Takes each value that is written. `def` is null for what the catalogue does not know.
    void add(const PropertyDef* def, const QString& value) {
        // Most objects have no links.
        if (!m_birthmarks.isEmpty())
            addLinks(def, value);
    }
    /// For the element that has these values; empty when there is nothing to tell.
    [[nodiscard]] QString take();

private:
    void addLinks(const PropertyDef* def, const QString& value);

    LinkedBirthmarks m_birthmarks;
    QStringList m_links;
};

} // namespace tessarine::level
