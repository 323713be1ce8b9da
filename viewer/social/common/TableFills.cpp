/*
 * Fills a table at once and keeps the row function, so that a later update can repeat the fill if
 * the table was initialised again meanwhile.
 */
#include "viewer/social/common/TableFills.h"

#include "viewer/core/Engine.h"

namespace tessarine::viewer::social {

void TableFills::fill(GTable* table, Fill rows) {
    if (!table)
        return;
    // The button that asks for it may be in one of the rows.
    table->liftCellProtection();
    table->clear();
    rows(*table);
    auto& fills = table->engine().services.registerService<TableFills>(table->engine());
    std::erase_if(fills.m_recent, [&](const Recent& each) { return each.table.get() == table; });
    fills.m_recent.push_back({table, table->initCount(), std::move(rows)});
}

void TableFills::update(int) {
    const bool visitMayFollow = m_engine.navigation.nextScreenId >= 0;
    // The list is swapped out first, so a row function that calls fill() adds to a fresh list, not
    // to the one being walked.
    for (const Recent& each : std::exchange(m_recent, {})) {
        GTable* table = each.table;
        if (table && table->initCount() != each.initCount)
            each.rows(*table);
        else if (table && visitMayFollow)
            m_recent.push_back(each);
    }
}

} // namespace tessarine::viewer::social
