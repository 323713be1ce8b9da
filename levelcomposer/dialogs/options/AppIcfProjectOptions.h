#pragma once

#include "levelcomposer/dialogs/forms/FormFields.h"
#include "levelcomposer/dialogs/options/ProjectOptionsWidget.h"
#include "project/settings/AppIcfOptions.h"
#include "project/settings/LoadingPictures.h"
#include "project/settings/ScreenSettings.h"

class QComboBox;
class QListWidget;
class QSpinBox;

namespace tessarine::level {

/// The page with the game's titles, switches, window size and memory budget, all kept in "app.icf".
class AppIcfProjectOptions : public ProjectOptionsWidget {
    Q_OBJECT

public:
    AppIcfProjectOptions(AppIcfOptions& icf, const QMap<int, QString>& imageNames, Prompts& prompts);

    /// Offers to take over a window size that was typed but not added.
    [[nodiscard]] bool checkOptions() override;
    void saveOptions() override;

private:
    QWidget* createGeneralTab();
    QWidget* createLayoutTab();
    QWidget* createLoadingTab(const QMap<int, QString>& imageNames);
    QWidget* memoryField(const char* name, QString& value);
    void selectCurrentSetting();
    void appendSetting(const QString& text);
    void saveSettingsList();
    [[nodiscard]] ScreenSetting typedSetting() const;
    void addTypedSetting();

    AppIcfOptions& m_icf;
    LoadingPictures m_loading;
    Prompts& m_prompts;
    FormFields m_fields;
    QListWidget* m_settings;
    QSpinBox* m_width;
    QSpinBox* m_height;
    QComboBox* m_orientation;
    /// What the three fields held when they were last added, or at first.
    ScreenSetting m_addedSetting;
    /// What was chosen in the list at first.
    QString m_shownSetting;
    /// The last one is current.
    QStringList m_chosenSettings;
};

} // namespace tessarine::level
