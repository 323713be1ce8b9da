#pragma once

#include "viewer/core/Engine.h"
#include "viewer/social/common/Lists.h"

// The objects of this folder fill tables, texts and icons that their parameters name. Any of those may be missing, or
// stand on a screen that was not visited yet.

namespace tessarine::viewer {
class GTable;
} // namespace tessarine::viewer

namespace tessarine::viewer::social {

/// The part of a text row that follows the name.
inline constexpr int kDescriptionPart = 1;

/// The object that a parameter names, initialised; null when there is no `T`.
template <typename T = GObject>
[[nodiscard]] T* linked(const GObject& owner, std::string_view key) {
    T* object = owner.getParamObject<T>(key);
    if (object)
        object->ensureInit();
    return object;
}

void showText(const GObject& owner, std::string_view key, std::string_view text);
/// A player's, as it is written.
void showName(const GObject& owner, std::string_view key, std::string_view name);
void showTextRow(const GObject& owner, std::string_view key, int row, int part = 0);
void showImage(const GObject& owner, std::string_view key, int image);
void showValue(const GObject& owner, std::string_view key, std::int64_t value);
void setVisible(const GObject& owner, std::string_view key, bool visible);
void enterLinkedState(GObject& owner, std::string_view key, std::string_view state);

/// The icon of a text row, or -1.
[[nodiscard]] int iconOfRow(const Engine& engine, int row);
void addIconOfRow(ResourceLists& lists, const Engine& engine, int row);
/// The text of the row that a parameter names, or its second form.
[[nodiscard]] std::string textOfParam(const GObject& owner, std::string_view key, bool secondForm = false);

// Those that take a table do nothing without one.

void clearTable(GTable* table);
/// Leaves cells that all show one row template, as many as there is room for, below one that shows `heading`, if any.
void refillRows(GTable* table, GObject* rowTemplate, std::size_t count, GObject* heading = nullptr);
/// Leaves one cell with its icon for each text row.
void showIcons(GTable* table, std::span<const int> rows);

} // namespace tessarine::viewer::social
