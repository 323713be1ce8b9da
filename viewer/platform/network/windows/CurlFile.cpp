/*
 * Names the Windows library file in which CurlLibrary looks up its functions.
 */
#include "viewer/base/SharedLibrary.h"
#include "viewer/platform/network/CurlLibrary.h"

namespace tessarine::viewer {

void* CurlLibrary::openLibrary() {
    return openSharedLibrary("libcurl.dll");
}

} // namespace tessarine::viewer
