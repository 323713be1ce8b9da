#pragma once

#include <QListWidget>

namespace tessarine::texts {

/// All languages, each with a check box.
class LanguageList : public QListWidget {
public:
    explicit LanguageList(QWidget* parent = nullptr);

    [[nodiscard]] QStringList checkedCodes() const;
    void check(const QStringList& codes);
    /// Gives these languages a green mark and the others a blank one.
    void markEnabled(const QStringList& codes);

    /// Wide enough for every name.
    [[nodiscard]] QSize minimumSizeHint() const override;
};

} // namespace tessarine::texts
