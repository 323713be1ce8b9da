#pragma once

#include "levelcomposer/properties/PanelContext.h"

#include <QToolButton>

namespace tessarine::level {

/// A tool button on which texts from TextComposer can be dropped, in order to find where they are used.
class ToolButtonAcceptingDrop : public QToolButton {
    Q_OBJECT

public:
    explicit ToolButtonAcceptingDrop(const PanelContext& context, QWidget* parent = nullptr);

signals:
    /// Once for each dropped text of the project's own base.
    void textDropped(int textId);

protected:
    void dragEnterEvent(QDragEnterEvent* event) override;
    void dropEvent(QDropEvent* event) override;

private:
    PanelContext m_context;
};

} // namespace tessarine::level
