#pragma once

#include "levelcomposer/properties/browser/CommonPropertyBrowser.h"
#include "levelcomposer/properties/browser/PropertyValues.h"

class QMenu;

namespace tessarine::level {

/// The base of every property panel: an editor for each property type, references shown by name, drops from the
/// other editors, and the keys and menu entries of references. A subclass adds its rows in `fillProperties`, and
/// says for each where the value is read and where an edit is written.
class BasePropertyBrowser : public CommonPropertyBrowser {
    Q_OBJECT

public:
    using Reader = std::function<QString()>;

    explicit BasePropertyBrowser(const PanelContext& context, QWidget* parent = nullptr);

    /// A browser that is not editable shows its values and takes no edit.
    void setEditable(bool editable);
    [[nodiscard]] bool isEditable() const { return m_editable; }
    /// The screen whose objects are offered for object ids, in place of the current one.
    void setContextObject(Screen* screen) { m_values.setContextObject(screen); }

    /// Builds all rows again.
    void updatePropertyBrowser();

    /// Of the current row; null and empty when there is none.
    [[nodiscard]] const PropertyDef* currentPropertyDef() const;
    [[nodiscard]] QString currentPropertyValue() const;

    [[nodiscard]] QList<PropertyChoice> choicesFor(const PropertyRow& row) const override;
    /// Adds the entries that apply to the current row.
    virtual void fillContextMenu(QMenu& menu);

protected:
    virtual void fillProperties() = 0;
    /// The object that the rows belong to, or null.
    [[nodiscard]] virtual PropertyOwner* subject() const = 0;
    /// The Delete key: clears a single resource or text reference, and takes an entry out of a list.
    virtual void deletePropertyValue(PropertyRow& row);

    /// Adds the row of a value. Warns and gives null for a type that has no editor.
    PropertyRow* createProperty(const PropertyDef& def, Reader read, PropertyRow::Writer write, PropertyRow* parent);
    PropertyRow* createGroupProperty(const PropertyDef& def, PropertyRow* parent);
    /// Without `press` the button is greyed out.
    PropertyRow* createButtonProperty(const PropertyDef& def, const QString& caption, const QIcon& picture,
                                      std::function<void()> press, PropertyRow* parent);
    /// The heading of a list of blocks, with the button that adds one.
    PropertyRow* createAddButtonProperty(const PropertyDef& def, std::function<void()> add, PropertyRow* parent);
    /// Shows the values that were changed elsewhere, without building the rows again.
    void refreshValues();
    [[nodiscard]] bool confirmDeletion() const;
    /// Opens a menu below the value of the current row.
    void execBelowCurrentRow(QMenu& menu);

    [[nodiscard]] const PanelContext& context() const { return m_context; }
    [[nodiscard]] PropertyValues& values() { return m_values; }

    void showValue(PropertyRow& row) override;
    void keyPressEvent(QKeyEvent* event) override;
    void contextMenuEvent(QContextMenuEvent* event) override;
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dragMoveEvent(QDragMoveEvent* event) override;
    void dropEvent(QDropEvent* event) override;

    /// Writes a value that a dialog gave into the current row, if that is still a row of this property.
    void commitToCurrentRow(const QString& propertyId, const QString& value);
    /// Writes the value into every row of that type, as one undo step.
    void commitToEveryRow(PropertyTypeCode code, const QString& value);
    [[nodiscard]] virtual bool takesDrop(const PropertyRow* row, const QMimeData* data) const;

private:
    void showEntries(PropertyRow& list);
    void chooseColor();
    void chooseObject();
    /// The row that a drop at this point would go to: an entry stands for its list.
    [[nodiscard]] PropertyRow* dropTargetAt(QPoint position) const;
    void dropIds(PropertyRow& row, const QList<int>& ids);
    void dropOnAllObjectIds(int objectId);

    PanelContext m_context;
    PropertyValues m_values;
    std::vector<std::pair<PropertyRow*, Reader>> m_readers;
    bool m_editable = true;
};

} // namespace tessarine::level
