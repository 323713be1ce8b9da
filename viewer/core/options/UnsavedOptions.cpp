#include "viewer/core/options/UnsavedOptions.h"

#include "viewer/core/options/GOptions.h"

namespace tessarine::viewer {

GDataPtr UnsavedOptions::of(const Engine& engine) {
    const auto* unsaved = engine.services.find<UnsavedOptions>();
    return unsaved ? unsaved->m_options : nullptr;
}

void UnsavedOptions::set(Engine& engine, GDataPtr options) {
    if (options || of(engine))
        engine.services.registerService<UnsavedOptions>(engine).m_options = std::move(options);
}

void UnsavedOptions::update(int elapsedMs) {
    constexpr int kPauseMs = 5000;
    if (!m_options || (m_elapsed += elapsedMs) < kPauseMs)
        return;
    m_elapsed = 0;
    if (GOptions* options = m_engine.options())
        (void)options->save(nullptr, CloudSave::No, "it failed before");
}

} // namespace tessarine::viewer
