#pragma once

// Builds the tree of a base from a document.

#include <QString>

namespace tessarine::assets {

class TRootBase;

/// The containers, folders and resources of the base's own document.
void loadResources(TRootBase& base);
/// The atlases of an exported base's document, with the pictures packed into them.
void loadAtlases(TRootBase& base);
/// Beside each image and animation of the base, the atlases of an export that hold it.
void loadAtlasLinks(TRootBase& base, const QString& exportProjectFile);

} // namespace tessarine::assets
