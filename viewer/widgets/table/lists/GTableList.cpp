/*
 * Takes the table named by "table" when the list starts and has it cleared for this list.
 */
#include "viewer/widgets/table/lists/GTableList.h"

#include <algorithm>

namespace tessarine::viewer {

void GTableList::readParams() {
    // A negative "kind" counts as 0.
    m_kind = std::max(getParamInt("kind", 1), 0);
}

void GTableList::start() {
    GObject::start();
    m_table = getParamObject<GTable>("table");
    if (m_table)
        m_table->clearFor(*this);
    else if (params().has("table"))
        log("GTableList::start() wrong tbl=%d", getParamInt("table"));
    else
        log("GTableList::start() tbl=-1");
}

} // namespace tessarine::viewer
