#pragma once

#include "viewer/games/hiddenobject/CellRef.h"

namespace tessarine::viewer::hidden {

/// A cell of the list with what it names: one object, or all that share a text or an icon.
struct ListEntry {
    /// What a text cell says, as long as no anomaly has taken letters from it.
    [[nodiscard]] std::string caption() const {
        return unfound > 1 ? formatText("%s x%d", text.c_str(), unfound) : text;
    }
    /// Also false while the copy of a template plays its farewell.
    [[nodiscard]] bool isInPlay() const { return cell && cell->hiding == TableCell::Hiding::No; }

    CellRef cell;
    std::string text;
    int icon = kNoId;
    int unfound = 0;
    /// The object that was found last takes the cell away when it arrives.
    Handle<GObject> closer;
};

} // namespace tessarine::viewer::hidden
