#pragma once

#include "viewer/core/Engine.h"

namespace tessarine::viewer {

/// The options that the disk has refused, until a save succeeds. A layout that is built anew goes on from them.
class UnsavedOptions : public IGService {
public:
    explicit UnsavedOptions(Engine& engine) : m_engine(engine) {}

    /// Null when all is on the disk.
    [[nodiscard]] static GDataPtr of(const Engine& engine);
    /// Null after a save that has succeeded.
    static void set(Engine& engine, GDataPtr options);

    /// Tries again now and then.
    void update(int elapsedMs) override;

private:
    Engine& m_engine;
    GDataPtr m_options;
    int m_elapsed = 0;
};

} // namespace tessarine::viewer
