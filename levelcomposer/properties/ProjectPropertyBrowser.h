#pragma once

#include "levelcomposer/properties/OwnerPropertyBrowser.h"

namespace tessarine::level {

class ObjectEditorDialogs;

/// The property panel of the items that are selected in the project tree.
class ProjectPropertyBrowser : public OwnerPropertyBrowser {
    Q_OBJECT

public:
    ProjectPropertyBrowser(const PanelContext& context, ObjectEditorDialogs& editors, QWidget* parent = nullptr);

    /// Null empties the panel.
    void setOwner(PropertyOwner* owner);
    /// Items of one type, edited together. A value in which they differ is shown empty.
    void setOwners(const QList<PropertyOwner*>& owners) { bindOwners(owners); }
    /// Builds the panel again; needed only after values were changed without a signal, or the language changed.
    void updateContent() { bindOwners(shownOwners()); }

    /// Opens the editor of the object that is shown, if it has one.
    void propertyBrowserDoubleClicked();
    /// Imports a hidden-object configuration and writes its id into every property of that kind.
    void importHiddenCFG();

    /// Adds the types that the object can be given, by their groups.
    void fillTypeMenu(QMenu& menu);
    /// Refuses, with a message, a second object of a single type and any change to or from a corrupt object.
    void changeType(const QString& tag);

signals:
    /// The user turned to the panel: the objects of this item's scene should be offered for dragging.
    void draggableListSceneChanged(tessarine::level::PropertyOwner* owner);

protected:
    void fillProperties() override;
    [[nodiscard]] PropertyOwner* subject() const override { return owner(); }
    void createAddList(const PropertyDef& def, PropertyRow* parent) override;
    void createMainProperty(const PropertyDef& def, PropertyRow* parent) override;
    void writeMainValue(PropertyOwner& item, const PropertyDef& def, const QString& value) override;
    void equipRow(PropertyRow& row) override;
    [[nodiscard]] bool takesDrop(const PropertyRow* row, const QMimeData* data) const override;
    void mousePressEvent(QMouseEvent* event) override;
    void changeEvent(QEvent* event) override;

private:
    [[nodiscard]] SceneObject* shownObject() const { return qobject_cast<SceneObject*>(owner()); }
    void splineEditorButtonClicked();

    ObjectEditorDialogs& m_editors;
};

} // namespace tessarine::level
