#pragma once

#include "levelcomposer/editors/LevelPage.h"
#include "levelcomposer/editors/SpecialEditorDialog.h"

class QBoxLayout;
class QComboBox;
class QTabWidget;

namespace tessarine::level {

/// An editor with one tab for each kind of block of the first level. Above the tabs, each level has buttons that add
/// and delete its blocks, and below the first a box that chooses their kind.
class LevelDialog : public SpecialEditorDialog {
    Q_OBJECT

public:
    using PageFactory = BlockPage* (*)(const EditorPage::Binding& binding, const QString& kind);

    enum class Buttons {
        /// "Add 1", "Delete 1" and so on.
        Numbered,
        /// The same without "Delete 2".
        NumberedAddOnly,
        /// For reactions and their actions.
        Reactions,
        Icons,
    };

    /// The buttons that save the project and start the Viewer and the other editors.
    enum class Tools { None, Plain, WithCurrentText };

    /// All that tells one such editor from another.
    struct Design {
        Frame frame;
        /// The pages, and with `pageFactory` how many levels have buttons.
        LevelPage::Options page;
        Buttons buttons = Buttons::Numbered;
        Tools tools = Tools::Plain;
        /// Gives the page of a kind that needs another, and null for the rest.
        PageFactory pageFactory = nullptr;
    };

    LevelDialog(const EditorServices& services, const Design& design, QWidget* parent);

    /// Null while there is no tab.
    [[nodiscard]] BlockPage* currentPage() const;

protected:
    /// Lets a subclass add controls of its own: behind the buttons of the levels, and below their row.
    virtual void addControls(QLayout& /*buttonRow*/, QBoxLayout& /*rows*/) {}
    virtual void updateButtons();

    /// Of the current tab.
    [[nodiscard]] QString currentKind() const;

private:
    struct LevelControls {
        /// Null for the first level.
        QComboBox* kinds = nullptr;
        QPushButton* add = nullptr;
        QPushButton* remove = nullptr;
    };

    [[nodiscard]] QWidget* createContent(const EditorPage::Binding& binding) final;
    void addLevelControls(QLayout& buttonRow, int level);
    void addTools(QBoxLayout& buttonRow);
    void addPages(const EditorPage::Binding& binding);
    /// Offers the kinds that lie in those chosen above, from the level down, and has the page list the first of each.
    void offerKindsFrom(int level);
    void showCurrentPage();

    Design m_design;
    QPointer<QTabWidget> m_tabs;
    QStringList m_tabKinds;
    std::vector<LevelControls> m_levels;
};

} // namespace tessarine::level
