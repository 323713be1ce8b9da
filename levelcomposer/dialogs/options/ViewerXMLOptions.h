#pragma once

#include "common/files/qt/KnownFile.h"
#include "levelcomposer/dialogs/options/ProjectOptionsWidget.h"
#include "project/settings/DeviceProfiles.h"

class QCheckBox;
class QComboBox;
class QLineEdit;
class QListWidget;
class QPushButton;

namespace tessarine::level {

/// The page with the rules that fit the game to a device's screen.
class ViewerXMLOptions : public ProjectOptionsWidget {
    Q_OBJECT

public:
    /// A file that cannot be read leaves the page disabled, and is never written over.
    ViewerXMLOptions(const QString& path, Prompts& prompts);

    /// Offers to apply what was typed for a rule.
    [[nodiscard]] bool checkOptions() override;
    void saveOptions() override;

private:
    struct SettingControls {
        QComboBox* mode;
        QLineEdit* value;
    };

    QWidget* createSetting(ViewerRule::Setting setting, const QStringList& modes);
    QWidget* createButtons();
    QPushButton* createButton(const char* name, const QString& iconName, const QString& text,
                              std::function<void()> action);
    void showRules(int currentRow);
    /// What was typed for the former rule is asked about first.
    void turnTo(int index);
    /// For the one that is selected by now. Stays where wrong values are to be applied.
    void leaveRule();
    void showRule(int index);
    void fillForm(const ViewerRule& rule);
    [[nodiscard]] QStringList typedTexts() const;
    /// For the rule at `index`, or for a new one below 0. Nothing, after a warning, when the bounds are wrong.
    [[nodiscard]] std::optional<ViewerRule> ruleFromForm(int index) const;
    /// Gives the form's values to the rule at `index`, or to a new one below 0. False, after a warning, for wrong ones.
    bool applyForm(int index);
    void moveRule(int steps);

    KnownFile m_file;
    Prompts& m_prompts;
    std::optional<DeviceProfiles> m_profiles;
    QListWidget* m_rules;
    int m_shownRule = -1;
    /// What the form held when it was last filled or applied.
    QStringList m_appliedTexts;
    QLineEdit* m_name;
    QLineEdit* m_from;
    QLineEdit* m_to;
    QCheckBox* m_progressBar;
    std::array<SettingControls, ViewerRule::SettingCount> m_settings{};
    QPushButton* m_change = nullptr;
    QPushButton* m_delete = nullptr;
    QPushButton* m_up = nullptr;
    QPushButton* m_down = nullptr;
};

} // namespace tessarine::level
