#pragma once

#include "assetcomposer/base/TProject.h"

namespace tessarine::assets {

/// One search of the resource tree.
struct TFindParams {
    enum class Mode { Name, FileName, Id };
    /// How a name is compared; file names and ids must be equal.
    enum class Match { StartsWith, Contains, EndsWith, Equals };

    Mode mode = Mode::Name;
    Match match = Match::StartsWith;
    bool down = true;
    bool caseSensitive = false;
    QString text;
    /// The search begins after, or before, this item; null for the whole tree.
    TTreeItem* start = nullptr;
};

/// The neighbour in tree order, or null at either end.
[[nodiscard]] TTreeItem* nextItem(const TTreeItem& item, bool forward);

/// The first match, or null. A search of the whole tree passes over its first item when that is `current`.
[[nodiscard]] TTreeItem* findItem(TProject& project, const TFindParams& params, const TTreeItem* current = nullptr);

} // namespace tessarine::assets
