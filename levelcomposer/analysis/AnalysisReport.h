#pragma once

#include "common/environment/Progress.h"

#include <QStringList>

namespace tessarine::level {

/// Where the steps of an analysis write their lines and tell how far they have come.
struct AnalysisReport {
    Progress& progress;
    QStringList lines;

    [[nodiscard]] static QString rule() {
        constexpr int kRuleLength = 40;
        return {kRuleLength, '='};
    }
    void addTitle(const QString& title) { lines << rule() + title + rule(); }

    /// False once the user has cancelled.
    [[nodiscard]] bool step() const {
        progress.advance();
        return !progress.cancelled();
    }
};

} // namespace tessarine::level
