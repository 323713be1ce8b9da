#pragma once

#include "levelcomposer/tree/core/commands/ItemQuestions.h"

#include <QDialog>
#include <QPointer>

#include <map>

class QDialogButtonBox;
class QLabel;
class QLineEdit;

namespace tessarine::level {

/// Asks for the name of a new folder, screen or scene, and for the size of a scene.
class CreateItemDialog : public QDialog {
    Q_OBJECT

public:
    explicit CreateItemDialog(ItemKind kind, QWidget* parent = nullptr);

    /// Offers the layout's size, and selects the name that was typed last time.
    void prepare(const Layout& layout);
    [[nodiscard]] NewItem newItem() const;

protected:
    void changeEvent(QEvent* event) override;

private:
    void checkOkEnable();
    void retranslate();

    ItemKind m_kind;
    QLabel* m_nameLabel;
    QLabel* m_widthLabel;
    QLabel* m_heightLabel;
    QLineEdit* m_name;
    QLineEdit* m_width;
    QLineEdit* m_height;
    QDialogButtonBox* m_buttons;
};

/// Asks through one dialog for each kind of item.
class CreateItemDialogs : public ItemQuestions {
public:
    /// The dialogs become children of `window`.
    explicit CreateItemDialogs(QWidget* window) : m_window(window) {}

    [[nodiscard]] std::optional<NewItem> askNewItem(ItemKind kind, const Layout& layout) override;

private:
    QWidget* m_window;
    std::map<ItemKind, QPointer<CreateItemDialog>> m_dialogs;
};

} // namespace tessarine::level
