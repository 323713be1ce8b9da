#pragma once

#include <QWidget>

namespace tessarine::level {

/// One page of the project options. It is made for one showing, with the values of that moment.
class ProjectOptionsWidget : public QWidget {
public:
    /// Called on OK before any page is saved. False, after a warning, keeps the dialog open for a correction.
    [[nodiscard]] virtual bool checkOptions() { return true; }
    /// Called on OK: writes the edited values to where they belong.
    virtual void saveOptions() = 0;
};

} // namespace tessarine::level
