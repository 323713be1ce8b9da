#pragma once

// Pieces that several dialogs are made of.

#include "common/environment/Prompts.h"

#include <QDialogButtonBox>
#include <QLineEdit>
#include <QListWidget>

#include <functional>

namespace tessarine::texts {

/// OK and Cancel, which accept and reject the dialog.
[[nodiscard]] QDialogButtonBox* okCancelButtons(QDialog* dialog);

/// A path with a button beside it that asks for one.
class PathField : public QWidget {
public:
    /// An empty answer of `browse` changes nothing.
    PathField(const std::function<QString()>& browse, QWidget* parent, const QString& buttonText = "...");

    [[nodiscard]] QString path() const { return m_edit->text().trimmed(); }
    [[nodiscard]] QLineEdit& edit() const { return *m_edit; }
    /// Warns when no file is named, or a missing one that must exist.
    [[nodiscard]] bool namesFile(bool mustExist, Prompts& prompts) const;

private:
    QLineEdit* m_edit;
};

/// All languages, each with a check box.
class LanguageList : public QListWidget {
public:
    explicit LanguageList(QWidget* parent);

    [[nodiscard]] QStringList checkedCodes() const;
    void check(const QStringList& codes);
    /// Gives these languages a green mark and the others a blank one.
    void markEnabled(const QStringList& codes);
};

} // namespace tessarine::texts
