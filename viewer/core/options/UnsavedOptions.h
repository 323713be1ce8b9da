#pragma once

#include "viewer/core/Engine.h"

namespace tessarine::viewer {

/// The options that the disk has refused, until a save succeeds. A layout that is built anew goes on from them.
class UnsavedOptions : public IGService {
public:
    /// Null when all is on the disk.
    [[nodiscard]] static GDataPtr of(const Engine& engine);
    /// Null after a save that has succeeded. Others are soon tried again.
    static void set(Engine& engine, GDataPtr options);

private:
    GDataPtr m_options;
};

} // namespace tessarine::viewer
