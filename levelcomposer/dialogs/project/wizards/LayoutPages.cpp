/*
 * Fills three tick lists from the layout catalogue and turns the ticked rows back into layout
 * choices. The rows stand in catalogue order, so a row number serves as the index into the
 * catalogue. The wizards call `reset` to fill the lists afresh, a check before a page is left, and
 * `choices` for the result.
 */
#include "levelcomposer/dialogs/project/wizards/LayoutPages.h"

#include "common/ui/Controls.h"
#include "project/model/Messages.h"

namespace tessarine::level {

namespace {

template <typename Type>
QStringList namesOf(const std::vector<Type>& types) {
    QStringList names;
    for (const Type& type : types)
        names << type.nm;
    return names;
}

bool requireChoice(const CheckList& list, Message complaint, Prompts& prompts) {
    const bool chosen = !list.checkedRows().isEmpty();
    if (!chosen)
        showError(prompts, message(complaint));
    return chosen;
}

} // namespace

// The lists are declared before the pages and so exist when the pages are built around them.
LayoutPages::LayoutPages(const LayoutSets& sets)
    : displayPage(headedPage(tr("Select device orientation profile."), layoutTypes)),
      storePage(headedPage(tr("Select application store and type of distribution."),
                           rowWidget({marketTypes, distributionTypes}))),
      m_sets(sets) {
    reset();
}

void LayoutPages::reset() {
    layoutTypes->setNames(namesOf(m_sets.layoutTypes()));
    marketTypes->setNames(namesOf(m_sets.marketTypes()));
    distributionTypes->setNames(namesOf(m_sets.distributionTypes()));
    int row = 0;
    // Items exist only once `setNames` has run, so the tooltips come last.
    for (const LayoutTypeDef& type : m_sets.layoutTypes())
        layoutTypes->item(row++)->setToolTip(QString("%1 x %2").arg(type.w).arg(type.h));
}

// Two displays, three stores and one distribution give six choices, with the display changing
// slowest. If one list has no ticks, the result is empty.
std::vector<LayoutChoice> LayoutPages::choices() const {
    std::vector<LayoutChoice> all;
    for (const int display : layoutTypes->checkedRows()) {
        for (const int market : marketTypes->checkedRows()) {
            for (const int distribution : distributionTypes->checkedRows())
                all.push_back({m_sets.layoutTypes()[display], m_sets.marketTypes()[market],
                               m_sets.distributionTypes()[distribution]});
        }
    }
    return all;
}

bool LayoutPages::checkDisplays(Prompts& prompts) const {
    return requireChoice(*layoutTypes, Message::NoOrientationSelected, prompts);
}

bool LayoutPages::checkStores(Prompts& prompts) const {
    const bool hasStore = requireChoice(*marketTypes, Message::NoStoreSelected, prompts);
    // The call stands left of `&&` so that a missing store does not keep the second complaint from
    // being shown.
    return requireChoice(*distributionTypes, Message::NoDistributionSelected, prompts) && hasStore;
}

} // namespace tessarine::level
