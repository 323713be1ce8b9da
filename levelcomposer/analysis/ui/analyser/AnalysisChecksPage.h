#pragma once

#include "levelcomposer/analysis/AnalysisChecks.h"
#include "levelcomposer/analysis/ui/FormTexts.h"

#include <QCheckBox>

namespace tessarine::level {

/// The analyser's first tab: a check box for each check and option.
class AnalysisChecksPage : public QWidget {
    Q_OBJECT

public:
    AnalysisChecksPage();

    /// A box that is disabled still counts.
    [[nodiscard]] const AnalysisChecks& checks() const { return m_checks; }
    void setChecks(const AnalysisChecks& checks);

signals:
    void recalcClicked();
    void saveClicked();

private:
    QCheckBox* addBox(bool AnalysisChecks::*member, const char* text, bool AnalysisChecks::*needs = nullptr);
    void showChecks();

    FormTexts m_texts{*this, staticMetaObject.className()};
    AnalysisChecks m_checks;
    QCheckBox* m_all;
    std::vector<std::function<void()>> m_boxUpdates;
};

} // namespace tessarine::level
