/*
 * Loads libcurl once, on the first call of get(), and remembers a failure for the rest of the run.
 */
#include "viewer/platform/network/CurlLibrary.h"

#include "viewer/base/SharedLibrary.h"

namespace tessarine::viewer {

const CurlLibrary* CurlLibrary::get() {
    static const CurlLibrary library;
    static const bool usable = library.m_complete && library.global_init(CURL_GLOBAL_DEFAULT) == CURLE_OK;
    return usable ? &library : nullptr;
}

void* CurlLibrary::find(const char* name) {
    void* function = m_library ? findFunction(m_library, name) : nullptr;
    // A single missing function makes the whole library count as not installed.
    m_complete = m_complete && function;
    return function;
}

} // namespace tessarine::viewer
