#pragma once

#include "common/formats/xml/XmlElement.h"
#include "project/model/items/Layout.h"
#include "project/model/scans/PropertyWalk.h"
#include "project/storage/elements/Saver.h"
#include "project/storage/resources/ProjectResources.h"

#include <array>
#include <functional>

namespace tessarine::level {

// An exported item may refer to screens and objects that stay behind. Its file describes them, since in another project
// their ids may belong to strangers, or to items that are yet to come.

/// What items come from, or go to.
struct ItemProject {
    QString file;
    const Layout& layout;
    const ProjectResources& resources;
};

void writeLinkedItems(Saver& saver, const QList<PropertyOwner*>& items, const ItemProject& source);
/// The same for some pairs of a state or of special data, whose object stays behind too, as do the resources and texts.
void writeHolder(Saver& saver, const PropertyOwner& part, const PropertyList& pairs, const ItemProject& source);

/// Ids of screens and objects outside an import.
class LinkedItems {
public:
    /// `itemFile` is the root of the file.
    LinkedItems(const XmlElement& itemFile, const ItemProject& target);

    /// Whether this project has the item that the file means.
    [[nodiscard]] bool isHere(int id) const;
    /// Tells which ids among pairs for `part` mean the same here. Without a list, as older versions write the file, all
    /// do.
    [[nodiscard]] IsKnownId knownIds(const PropertyOwner& part, const PropertyList& pairs) const;
    /// For the user: its name, if the file tells it, and the id.
    [[nodiscard]] QString describe(int id) const;

private:
    [[nodiscard]] const XmlElement* find(int id) const;

    /// Whether this project is that of the file, or one of the two began as a copy: any birthmark that is here tells.
    /// Ids and names may be the same by chance. Where there is nothing else, those of the first item, which held the
    /// pairs, have to do.
    [[nodiscard]] bool isSameGame() const;
    /// Whether texts and resources are the same files. A colleague's copy of the project has its objects, and the same
    /// names under the ids; a game that began as a copy has others by now.
    [[nodiscard]] bool hasSameBases(const QString& names) const;

    const XmlElement* m_list;
    ItemProject m_target;
};

/// Calls `visit` for each reference of these two kinds in an item and all that it holds, with the one that has it in
/// its properties, states or special data.
void visitReferences(const PropertyOwner& item, std::array<ReferenceKind, 2> kinds,
                     const std::function<void(const PropertyOwner&, int)>& visit);

inline constexpr std::array kToItems{ReferenceKind::Screen, ReferenceKind::Object};

} // namespace tessarine::level
