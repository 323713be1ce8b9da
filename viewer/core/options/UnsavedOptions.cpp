/*
 * Holds the options that could not be saved in a service of the engine. set() also asks for
 * another save soon, and of() hands them to whoever builds a layout.
 */
#include "viewer/core/options/UnsavedOptions.h"

#include "viewer/core/options/SaveSoon.h"

namespace tessarine::viewer {

GDataPtr UnsavedOptions::of(const Engine& engine) {
    const auto* unsaved = engine.services.find<UnsavedOptions>();
    return unsaved ? unsaved->m_options : nullptr;
}

void UnsavedOptions::set(Engine& engine, GDataPtr options) {
    if (options)
        saveSoon(engine);
    // With nothing to keep and nothing to clear, no service is created.
    if (options || of(engine))
        engine.services.registerService<UnsavedOptions>().m_options = std::move(options);
}

} // namespace tessarine::viewer
