#include "plugin/Unloading.h"

#include <windows.h>

namespace tessarine::plugin {

void prepareForUnloading() {
    HMODULE ignored = nullptr;
    GetModuleHandleExW(GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS | GET_MODULE_HANDLE_EX_FLAG_PIN,
                       reinterpret_cast<const wchar_t*>(&prepareForUnloading), &ignored);
}

} // namespace tessarine::plugin
