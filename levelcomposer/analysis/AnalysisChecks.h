#pragma once

#include <QSettings>
#include <QString>

#include <array>

namespace tessarine::level {

/// Which checks an analysis makes, and their options.
struct AnalysisChecks {
    bool machines = false;
    bool objects = false;
    bool shared = false;
    bool screens = false;
    /// The object count also lists the types that no object has.
    bool allObjects = false;
    /// A machine's first state is reported when it is empty, like any other.
    bool firstState = false;
    /// The object count covers only what is selected in the tree.
    bool selectedObjectsInfo = false;

    /// Every check, on the whole layout.
    [[nodiscard]] static AnalysisChecks all() { return {true, true, true, true, true, true, false}; }
    [[nodiscard]] bool any() const { return machines || objects || shared || screens; }

    /// The form in which a log begins with them. A name that the text lacks is off.
    [[nodiscard]] QString flagsText() const;
    [[nodiscard]] static AnalysisChecks fromFlagsText(const QString& text);

    /// What was never stored is on.
    [[nodiscard]] static AnalysisChecks readAnalyserOptions(const QSettings& store);
    void writeAnalyserOptions(QSettings& store) const;

    bool operator==(const AnalysisChecks&) const = default;
};

struct AnalysisFlag {
    bool AnalysisChecks::*member;
    /// In a log, and of its check box.
    const char* name;
    /// Null for a flag that is not remembered.
    const char* settingsKey;
};

inline constexpr std::array<AnalysisFlag, 7> kAnalysisFlags{{
    {&AnalysisChecks::machines, "checkBoxMachines", "analyser_m_machines"},
    {&AnalysisChecks::objects, "checkBoxObjects", "analyser_m_objects"},
    {&AnalysisChecks::shared, "checkBoxShared", "analyser_m_shared"},
    {&AnalysisChecks::screens, "checkBoxScreens", "analyser_m_screens"},
    {&AnalysisChecks::allObjects, "checkBoxAllObjects", "analyser_m_allobjects"},
    {&AnalysisChecks::firstState, "checkBoxFirstState", "analyser_m_firststate"},
    {&AnalysisChecks::selectedObjectsInfo, "checkBoxSelectedObjectsInfo", nullptr},
}};

} // namespace tessarine::level
