#pragma once

#include "viewer/widgets/table/GTable.h"

namespace tessarine::viewer {

/// The base of objects that present their entries in a table of the scene.
class GTableList : public GObject {
public:
    using GObject::GObject;

    /// Finds the table and empties it.
    void start() override;

protected:
    void readParams() override;
    static constexpr TypeCode kType{18};

    /// What it means is up to each list.
    int m_kind = 1;
    Handle<GTable> m_table;
};

} // namespace tessarine::viewer
