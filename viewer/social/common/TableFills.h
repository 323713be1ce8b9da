#pragma once

#include "viewer/core/services/IGService.h"
#include "viewer/widgets/table/GTable.h"

#include <functional>

namespace tessarine::viewer::social {

/// Fills tables. A script may fill one as it opens its screen, whose visit then builds the table anew, so that it is
/// filled once more.
class TableFills final : public IGService {
public:
    using Fill = std::function<void(GTable&)>;

    explicit TableFills(const Engine& engine) : m_engine(engine) {}

    /// Clears the table first. Nothing happens without one.
    static void fill(GTable* table, Fill rows);

    void update(int elapsedMs) override;
    void onReload() override { m_recent.clear(); }

private:
    struct Recent {
        Handle<GTable> table;
        int initCount = 0;
        Fill rows;
    };

    const Engine& m_engine;
    /// Until it is known whether a visit follows.
    std::vector<Recent> m_recent;
};

} // namespace tessarine::viewer::social
