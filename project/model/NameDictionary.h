#pragma once

#include "common/environment/Prompts.h"

#include <QHash>
#include <QSet>

namespace tessarine::level {

class Layout;

/// Finds items by name, as scripts name them. Made from a layout when it is needed, so it is never out of date.
class NameDictionary {
public:
    NameDictionary() = default;
    /// Of the layout's screens, scenes and objects.
    explicit NameDictionary(const Layout& layout);

    /// An id has one name: a new one replaces the old.
    void addPairNameIdToDictionary(const QString& name, int id);
    /// Warns and gives -1 when no item or more than one has the name.
    [[nodiscard]] int getObjectIdByName(const QString& name, Prompts& prompts) const;

private:
    QHash<int, QString> m_names;
    QHash<QString, QSet<int>> m_ids;
};

} // namespace tessarine::level
