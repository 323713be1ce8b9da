#pragma once

#include "textcomposer/app/session/FileChooser.h"

namespace tessarine::texts {

/// Chooses files with the standard dialogs, over the active window.
class DialogFileChooser : public FileChooser {
public:
    [[nodiscard]] QString fileToOpen(const QString& title, const QString& filter) override;
    /// A name without an extension gets that of the filter.
    [[nodiscard]] QString fileToSave(const QString& title, const QString& filter) override;
};

} // namespace tessarine::texts
