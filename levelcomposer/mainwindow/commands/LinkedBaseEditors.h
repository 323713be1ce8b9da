/*
 * Binds the abstract `BaseEditors` to the running programs by way of the `Workbench`, which must
 * outlive this object.
 */
#pragma once

#include "levelcomposer/exchange/BaseEditors.h"
#include "levelcomposer/mainwindow/workbench/Workbench.h"

namespace tessarine::level {

/// The real AssetComposer and TextComposer, each behind an `ImportResourceDialog`.
class LinkedBaseEditors : public BaseEditors {
public:
    explicit LinkedBaseEditors(const Workbench& bench) : m_bench(bench) {}

    // Empty when the user leaves the dialog without accepting it. `source` tells AssetComposer
    // whether the path is a hidden config.
    [[nodiscard]] std::optional<ImportedResources> importResources(const QString& path, Source source) override;
    [[nodiscard]] std::optional<IdMap> importTexts(const QString& path, const IdMap& resourceIds,
                                                   Source source) override;

private:
    const Workbench& m_bench;
};

} // namespace tessarine::level
