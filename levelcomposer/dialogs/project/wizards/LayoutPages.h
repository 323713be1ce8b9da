#pragma once

#include "common/environment/Prompts.h"
#include "levelcomposer/dialogs/forms/CheckList.h"
#include "project/settings/LayoutSets.h"

#include <QCoreApplication>

namespace tessarine::level {

/// The two wizard pages on which layouts are chosen: the displays, then the stores and ways of distribution.
class LayoutPages {
    Q_DECLARE_TR_FUNCTIONS(LayoutPages)

public:
    /// The catalogue outlives the pages, which the wizard that shows them owns.
    explicit LayoutPages(const LayoutSets& sets);

    void reset();
    /// Every combination of what is ticked.
    [[nodiscard]] std::vector<LayoutChoice> choices() const;

    /// Whether something is ticked in each list of the page. Tells the user what is missing.
    [[nodiscard]] bool checkDisplays(Prompts& prompts) const;
    [[nodiscard]] bool checkStores(Prompts& prompts) const;

    CheckList* const layoutTypes = new CheckList("layoutTypeListWidget");
    CheckList* const marketTypes = new CheckList("marketTypeListWidget");
    CheckList* const distributionTypes = new CheckList("distributionTypeListWidget");
    QWidget* const displayPage;
    QWidget* const storePage;

private:
    const LayoutSets& m_sets;
};

} // namespace tessarine::level
