#pragma once

#include "levelcomposer/dialogs/options/ProjectOptionsContext.h"
#include "levelcomposer/dialogs/options/ProjectOptionsWidget.h"

#include <optional>

class QCheckBox;
class QListWidget;
class QTabWidget;
class QTableWidget;

namespace tessarine::level {

/// The page that says what is loaded ahead, by screen and by button, and where packs are downloaded from.
class OptionsDialog : public ProjectOptionsWidget {
    Q_OBJECT

public:
    explicit OptionsDialog(const ProjectOptionsContext& context);

    [[nodiscard]] bool checkOptions() override;
    void saveOptions() override;

private:
    /// Names its button by id: the object itself may be read anew before the row is saved.
    struct ButtonRow {
        int buttonId;
        QCheckBox* preload;
        bool wasChecked;
    };

    QWidget* createScreensTab();
    QWidget* createButtonsTab();
    QWidget* createPackagesTab();
    void addButtonRow(QTableWidget& table, const Screen& screen, SceneObject& button);
    void addPackageRow(const QString& id, const QString& link);

    [[nodiscard]] QList<int> preloadedScreens() const;
    void saveScreens();
    void saveButtons();
    /// Nothing, after a warning, when an id or a link is wrong.
    [[nodiscard]] std::optional<QMap<int, QString>> checkedPackages() const;

    const ProjectOptionsContext& m_context;
    QTabWidget* m_tabs;
    QPointer<Screen> m_screen;
    QListWidget* m_screens;
    QList<int> m_formerPreloads;
    std::vector<ButtonRow> m_buttons;
    QTableWidget* m_packages;
    const QMap<int, QString> m_formerPackages;
    QMap<int, QString> m_checkedPackages;
};

} // namespace tessarine::level
