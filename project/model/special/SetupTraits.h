#pragma once

#include "project/model/PropertyList.h"
#include "project/model/types/PropertyTypeCode.h"

namespace tessarine::level {

/// The id of a special block's name where the name is for the editor only and is left out of an export.
inline const QString kEditorNameKey = QStringLiteral("_nm_");

/// What differs between the kinds of special data.
struct SetupTraits {
    /// The id of the object's setup property, and the type of its special data.
    QString setupId;
    PropertyTypeCode editorCode;
    /// The name of the special data.
    QString name;
    /// How deep its blocks nest.
    int depth;
    /// The id of the pair that holds a block's display name; empty when blocks have none.
    QString nameKey;
    /// Whether a usage line of a particle or configuration resource names only the special data, not its object.
    bool shortParticleLine = true;
    bool shortConfigLine = true;
    /// Whether a usage line ends with the object's id.
    bool lineWithObjectId = true;
    /// The element that holds the blocks in a file; empty when they lie directly in the object's.
    QString wrapperElement;
    /// In place of `nameKey` below the first level, where that differs.
    QString nestedNameKey;

    /// The name key of the blocks that lie in `parents` others.
    [[nodiscard]] const QString& nameKeyBelow(int parents) const {
        return parents > 0 && !nestedNameKey.isEmpty() ? nestedNameKey : nameKey;
    }
};

/// Null for any other id.
[[nodiscard]] const SetupTraits* findSetupTraits(const QString& setupId);
/// Of the first setup property in an object's main list; else null.
[[nodiscard]] const SetupTraits* findSetupTraits(const PropertyList& properties);

} // namespace tessarine::level
