#pragma once

#include "project/model/types/PropertyDef.h"

#include <QTreeWidgetItem>

#include <functional>

namespace tessarine::level {

/// How the value of a row is edited.
enum class RowKind {
    /// A heading, or a value that is only shown.
    Label,
    Number,
    Text,
    /// One of a fixed set of values.
    Choice,
    /// Free text, with a list of likely values.
    Suggestions,
    Color,
    CheckBox,
    Button,
    /// Ids separated by commas. The entries are the row's children, and choosing a value appends it.
    List,
    ListEntry,
};

/// An entry of a choice: what is shown and what is stored, and a few words on it for the open list.
struct PropertyChoice {
    QString text;
    QString value;
    QString hint = {};
};

/// One line of a property browser. It holds its definition, and every edit of it ends in one call of `write`.
class PropertyRow : public QTreeWidgetItem {
public:
    using Writer = std::function<void(const QString& value)>;

    static constexpr int kNameColumn = 0;
    static constexpr int kValueColumn = 1;
    static constexpr int kNoBlock = -1;

    PropertyRow(const PropertyDef& definition, RowKind rowKind);

    [[nodiscard]] PropertyRow* parentRow() const { return static_cast<PropertyRow*>(parent()); }
    [[nodiscard]] PropertyRow* childRow(int index) const { return static_cast<PropertyRow*>(child(index)); }
    /// The row with that property id beside this one, or null.
    [[nodiscard]] const PropertyRow* sibling(const QString& id) const;
    /// Its value; empty when there is none.
    [[nodiscard]] QString siblingValue(const QString& id) const;
    [[nodiscard]] QStringList entries() const { return value.split(',', Qt::SkipEmptyParts); }
    /// The list with the id appended. Only a list of duplicate texts takes an id a second time.
    [[nodiscard]] QString withEntry(const QString& id) const;
    /// Whether an editor widget opens over the value.
    [[nodiscard]] bool opensEditor() const;
    void makeHeading();

    /// A copy without the nested definitions, so that a reloaded catalogue cannot leave the row dangling.
    PropertyDef def;
    RowKind kind;
    QString value;
    /// Empty for a row that cannot be changed.
    Writer write;
    /// What the button of a Button row, or the button inside a text field, does.
    std::function<void()> press;
    /// The icon of the button inside a text field.
    QString pressIcon;
    /// For the heading of a block and its rows: which block of the browser they belong to.
    int block = kNoBlock;
    /// Set where several objects are shown: whether each has a value of its own, so that the row shows none.
    std::function<bool()> mixed;
    [[nodiscard]] bool isMixed() const { return mixed && mixed(); }
};

} // namespace tessarine::level
