#pragma once

#include "levelcomposer/properties/ExtendedPropertyBrowser.h"

namespace tessarine::level {

class TreeModelStat;

/// The properties of an event or a param. Its edits can be undone, a name is checked as in the tree, and a param takes
/// a scene object that is dropped anywhere on it.
class PropertyBrowserStat : public ExtendedPropertyBrowser {
    Q_OBJECT

public:
    PropertyBrowserStat(const PanelContext& context, TreeModelStat& events);

protected:
    void writeValue(SpecialData& specialData, const SpecialAddress& address, const QString& id,
                    const QString& value) override;
    void dragMoveEvent(QDragMoveEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    /// The row of a param's object, when the drag is of an object that it takes; else null.
    [[nodiscard]] PropertyRow* objectRowFor(const QDropEvent& event) const;

    TreeModelStat& m_events;
};

} // namespace tessarine::level
