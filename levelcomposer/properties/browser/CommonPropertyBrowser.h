#pragma once

#include "levelcomposer/properties/browser/PropertyRow.h"

#include <QSet>
#include <QTreeWidget>

#include <optional>

namespace tessarine::level {

/// A tree of names and values that is edited in place. It knows how each kind of row behaves under the mouse and the
/// keyboard, and leaves what the values mean to its subclasses.
class CommonPropertyBrowser : public QTreeWidget {
    Q_OBJECT

public:
    explicit CommonPropertyBrowser(QWidget* parent = nullptr);

    [[nodiscard]] PropertyRow* rowAt(const QModelIndex& index) const;
    [[nodiscard]] PropertyRow* currentRow() const { return static_cast<PropertyRow*>(currentItem()); }
    /// Every row, from top to bottom.
    [[nodiscard]] QList<PropertyRow*> rows() const;
    /// How wide it must be to show the texts of its buttons whole, beside the names.
    [[nodiscard]] int leastWidth() const;
    /// The width that the name of a row may take. A longer one goes on in another line.
    [[nodiscard]] int nameRoom(const PropertyRow& row) const;
    /// The first row of that property id, or null.
    [[nodiscard]] PropertyRow* findRow(const QString& id) const;
    /// Opens the value's field and gives it the keys, if it has one.
    void startEditing(const QString& id);

    /// The entries that the editor of a choice, suggestion or list row offers.
    [[nodiscard]] virtual QList<PropertyChoice> choicesFor(const PropertyRow& row) const = 0;

    /// Takes an edit: the row shows the value and writes it. The row may be gone afterwards.
    void commitValue(PropertyRow& row, const QString& value);
    /// Shows a value that was changed elsewhere.
    void setRowValue(PropertyRow& row, const QString& value);
    /// Takes over what is being typed, which can go on after that; call it before the project is saved or run.
    void commitPendingEdit();
    void pressCurrentRow();

signals:
    /// A value was edited in this browser.
    void propertyItemChanged();
    /// The Delete key was pressed on a row.
    void deleteItemValue(tessarine::level::PropertyRow* row);
    /// A double click on a name or beside the rows.
    void browserDoubleClicked();

protected:
    /// Has Copy and Paste take the row's value, where else the window would take a whole block.
    void copyValues() { m_copiesValues = true; }
    /// Sets the text and the icon of the value column from the row's value.
    virtual void showValue(PropertyRow& row) = 0;
    /// Adds the row at the end of `parent`, or of the top level.
    PropertyRow* addRow(const PropertyDef& def, RowKind kind, PropertyRow* parent);
    /// Makes the heading of that block current, and shows all of it.
    void selectBlock(int block);
    /// Replaces all rows by those that `fill` adds, keeping the current row, the folds and the scroll position.
    void rebuildRows(const std::function<void()>& fill);

    void mousePressEvent(QMouseEvent* event) override;
    void mouseReleaseEvent(QMouseEvent* event) override;
    void mouseDoubleClickEvent(QMouseEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;
    /// What is typed on a heading must not go on to a value that begins alike, and replace it.
    void keyboardSearch(const QString&) override {}
    bool event(QEvent* event) override;
    void resizeEvent(QResizeEvent* event) override;
    void updateGeometries() override;
    QModelIndex moveCursor(CursorAction action, Qt::KeyboardModifiers modifiers) override;
    void closeEditor(QWidget* editor, QAbstractItemDelegate::EndEditHint hint) override;

private:
    /// Opens the editor of the row, toggles its box or presses its button.
    void activate(PropertyRow& row, bool openList);
    void fitColumns();
    [[nodiscard]] QWidget* openEditor() const;
    [[nodiscard]] PropertyRow* valueRowAt(QPoint position) const;

    QPersistentModelIndex m_pressed;
    QSet<QString> m_folded;
    /// Of the width, once the user has moved the border between the columns.
    std::optional<double> m_nameShare;
    int m_widestName = 0;
    int m_widestWord = 0;
    int m_widestButton = 0;
    bool m_fittingColumns = false;
    bool m_copiesValues = false;
};

} // namespace tessarine::level
