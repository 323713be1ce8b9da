#pragma once

// Pieces that several dialogs are made of.

#include "common/environment/Prompts.h"

#include <QListWidget>

namespace tessarine::texts {

/// Warns when no file is named, or a missing one that must exist.
[[nodiscard]] bool checkFileChosen(const QString& path, bool mustExist, Prompts& prompts);

/// All languages, each with a check box.
class LanguageList : public QListWidget {
public:
    explicit LanguageList(QWidget* parent = nullptr);

    [[nodiscard]] QStringList checkedCodes() const;
    void check(const QStringList& codes);
    /// Gives these languages a green mark and the others a blank one.
    void markEnabled(const QStringList& codes);
};

} // namespace tessarine::texts
