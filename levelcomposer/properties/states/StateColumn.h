#pragma once

#include "levelcomposer/properties/states/StateMachinePropertyBrowser.h"

class QLabel;

namespace tessarine::level {

/// One state in the states editor: its name over its browser.
class StateColumn : public QWidget {
    Q_OBJECT

public:
    StateColumn(const PanelContext& context, ObjectState& state, bool editable, QWidget* parent);

    [[nodiscard]] StateMachinePropertyBrowser& browser() const { return *m_browser; }
    /// Null once the state is destroyed.
    [[nodiscard]] ObjectState* state() const { return m_browser->objectState(); }
    void setCurrent(bool current);
    /// Shows the state's present name and comment.
    void updateHeader();
    /// As wide as the editor's settings ask for, and at least as wide as its buttons need.
    [[nodiscard]] QSize sizeHint() const override;

signals:
    /// The user turned to this column.
    void entered();

protected:
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    int m_wantedWidth;
    QLabel* m_header;
    StateMachinePropertyBrowser* m_browser;
};

} // namespace tessarine::level
