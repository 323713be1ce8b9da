#pragma once

#include "levelcomposer/dialogs/options/ProjectOptionsContext.h"
#include "levelcomposer/dialogs/options/ProjectOptionsWidget.h"

#include <optional>

class QCheckBox;
class QListWidget;
class QTableWidget;

namespace tessarine::level {

/// The page that says what is loaded ahead, by screen and by button, and where packs are downloaded from.
class OptionsDialog : public ProjectOptionsWidget {
    Q_OBJECT

public:
    explicit OptionsDialog(const ProjectOptionsContext& context);

    void saveOptions() override;

private:
    struct ButtonRow {
        QPointer<SceneObject> button;
        QCheckBox* preload;
    };

    QWidget* createScreensTab();
    QWidget* createButtonsTab();
    QWidget* createPackagesTab();
    void addButtonRow(QTableWidget& table, const Screen& screen, SceneObject& button);
    void addPackageRow(const QString& id, const QString& link);

    void saveScreens();
    void saveButtons();
    /// Nothing, after a warning, when an id or a link is wrong.
    [[nodiscard]] std::optional<QMap<int, QString>> checkedPackages() const;

    const ProjectOptionsContext& m_context;
    QPointer<Screen> m_screen;
    QListWidget* m_screens;
    std::vector<ButtonRow> m_buttons;
    QTableWidget* m_packages;
};

} // namespace tessarine::level
