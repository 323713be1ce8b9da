#pragma once

#include "common/formats/xml/XmlElement.h"
#include "project/model/items/Layout.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/storage/elements/Saver.h"

#include <array>
#include <functional>

namespace tessarine::level {

// An exported item may refer to screens and objects that stay behind. Its file describes them, since in another project
// their ids may belong to strangers, or to items that are yet to come.

/// `projectFile` and `layout` are those that the items come from.
void writeLinkedItems(Saver& saver, const QList<PropertyOwner*>& items, const QString& projectFile,
                      const Layout& layout);
/// The same for one object, which stays behind itself.
void writeHolder(Saver& saver, const SceneObject& object, const QString& projectFile, const Layout& layout);

/// Ids of screens and objects outside an import.
class LinkedItems {
public:
    /// `itemFile` is the root of the file, and the rest is what it is imported into.
    LinkedItems(const XmlElement& itemFile, const QString& projectFile, const Layout& layout);

    /// Whether this project has the item that the file means.
    [[nodiscard]] bool isHere(int id) const;
    /// Whether it has all of them. A file without such a list, as older versions write it, counts as this project's.
    [[nodiscard]] bool areAllHere() const;
    /// Whether texts and resources have their numbers here. A project that was saved under another name shares them,
    /// and a colleague's copy of this one has the same; a game that began as a copy has its own by now.
    [[nodiscard]] bool hasSameBases() const;
    /// For the user: its name, if the file tells it, and the id.
    [[nodiscard]] QString describe(int id) const;

private:
    [[nodiscard]] const XmlElement* find(int id) const;

    const XmlElement* m_list;
    const Layout& m_layout;
    QString m_projectFile;
};

/// Calls `visit` for each reference of these two kinds in an item and all that it holds, with the one that has it in
/// its properties, states or special data.
void visitReferences(const PropertyOwner& item, std::array<ReferenceKind, 2> kinds,
                     const std::function<void(const PropertyOwner&, int)>& visit);

inline constexpr std::array kToItems{ReferenceKind::Screen, ReferenceKind::Object};

} // namespace tessarine::level
