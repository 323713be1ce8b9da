#pragma once

#include "viewer/core/GObject.h"
#include "viewer/widgets/table/cells/CellText.h"

namespace tessarine::viewer {

/// One place of a table and what it shows. Whoever runs scripts while it uses a cell holds a share of it.
struct TableCell : std::enable_shared_from_this<TableCell> {
    enum class Kind { Nothing, Placeholder, Text, Image, Object, Reference, Template };
    enum class Hiding { No, Running, Finished };
    /// The bits of `mark`.
    static constexpr int kCrossed = 1;
    static constexpr int kAlternate = 2;

    explicit TableCell(GObject& table) : table(table), image(table.clip), overlay(table.clip) { reset(Kind::Nothing); }

    /// Forgets its images and marks.
    void reset(Kind newKind);
    /// Shows an object, which becomes a child of the table until the cell is released.
    void adopt(GObject& shown);
    /// Hands an adopted object back, or destroys the copy of a template.
    void release();
    void setMark(int bits);
    [[nodiscard]] GVec2f contentSize() const;
    [[nodiscard]] bool showsObject() const { return object && (kind == Kind::Object || kind == Kind::Reference); }

    GObject& table;
    Kind kind = Kind::Nothing;
    int column = -1;
    int row = -1;
    GClip image;
    /// Drawn unscaled over the content.
    GClip overlay;
    CellText text;
    /// What an object cell shows, or the cell's copy of a template.
    Handle<GObject> object;
    Handle<GObject> formerParent;
    /// The table's group of links that a tap opens.
    std::string linkGroup;
    std::optional<IGColor> color;
    int mark = 0;
    Hiding hiding = Hiding::No;
    bool selected = false;
};

} // namespace tessarine::viewer
