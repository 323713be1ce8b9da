#pragma once

#include "levelcomposer/properties/OwnerPropertyBrowser.h"
#include "project/model/items/ObjectState.h"

namespace tessarine::level {

/// The settings and the script of one state.
class StateMachinePropertyBrowser : public OwnerPropertyBrowser {
    Q_OBJECT

public:
    StateMachinePropertyBrowser(const PanelContext& context, ObjectState& state, bool editable, QWidget* parent);

    [[nodiscard]] ObjectState* objectState() const { return static_cast<ObjectState*>(owner()); }

    /// Adds an entry for each command of the catalogue; the chosen one goes after the block that opens at `after`.
    void fillCommandMenu(QMenu& menu, int after);
    /// The block after which a new command goes: the current one, or else the last.
    [[nodiscard]] int insertionBlock() const;
    /// These act on the current row: the value of an object id, or else the whole command.
    void copy();
    void paste();
    /// Moves the current command one place up (-1) or down (1).
    void moveCommand(int step);
    void startRenaming();

    void fillContextMenu(QMenu& menu) override;

signals:
    /// The button of a path was pressed.
    void splineRequested();

protected:
    void fillProperties() override;
    void createMainProperty(const PropertyDef& def, PropertyRow* parent) override;
    [[nodiscard]] PropertyOwner* subject() const override { return owner() ? owner()->ownerObject() : nullptr; }
    void writeMainValue(PropertyOwner& item, const PropertyDef& def, const QString& value) override;
    void equipRow(PropertyRow& row) override;
    bool event(QEvent* event) override;
    void keyPressEvent(QKeyEvent* event) override;

private:
    [[nodiscard]] bool isOnObjectId() const;
    /// The command on the clipboard, if this state's object knows it; else empty.
    [[nodiscard]] PropertyList copiedCommand() const;
    [[nodiscard]] int endOfBlock(int start) const;
    void editCases();
};

} // namespace tessarine::level
