# Debian's compiler for 64-bit Windows, and the libraries that scripts/windows.sh has built.
set(CMAKE_SYSTEM_NAME Windows)
if(NOT CMAKE_SYSTEM_PROCESSOR)
    set(CMAKE_SYSTEM_PROCESSOR x86_64)
endif()
set(compiler ${CMAKE_SYSTEM_PROCESSOR}-w64-mingw32)
set(CMAKE_C_COMPILER ${compiler}-gcc-posix)
set(CMAKE_CXX_COMPILER ${compiler}-g++-posix)
set(CMAKE_RC_COMPILER ${compiler}-windres)

if(DEFINED ENV{XDG_CACHE_HOME})
    set(TESSARINE_WINDOWS_LIBRARIES $ENV{XDG_CACHE_HOME}/tessarine/windows/libraries)
else()
    set(TESSARINE_WINDOWS_LIBRARIES $ENV{HOME}/.cache/tessarine/windows/libraries)
endif()
set(CMAKE_PREFIX_PATH ${TESSARINE_WINDOWS_LIBRARIES})
set(CMAKE_FIND_ROOT_PATH ${TESSARINE_WINDOWS_LIBRARIES} /usr/${compiler})
set(CMAKE_FIND_ROOT_PATH_MODE_PROGRAM NEVER)
set(CMAKE_FIND_ROOT_PATH_MODE_LIBRARY ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_INCLUDE ONLY)
set(CMAKE_FIND_ROOT_PATH_MODE_PACKAGE ONLY)
set(ENV{PKG_CONFIG_LIBDIR} ${TESSARINE_WINDOWS_LIBRARIES}/lib/pkgconfig)
set(PKG_CONFIG_ARGN --static)

# Nothing has to lie beside a program. Only what it uses of a library becomes part of it. Some libraries want the
# functions that guard the stack, which the compiler adds only when it is asked.
set(CMAKE_C_FLAGS_INIT "-ffunction-sections -fdata-sections")
set(CMAKE_CXX_FLAGS_INIT "-ffunction-sections -fdata-sections")
set(CMAKE_EXE_LINKER_FLAGS_INIT "-static -s -fstack-protector -Wl,--gc-sections")
set(CMAKE_SHARED_LINKER_FLAGS_INIT "-static -s -fstack-protector -Wl,--gc-sections")
set(CMAKE_MODULE_LINKER_FLAGS_INIT "-static -s -fstack-protector -Wl,--gc-sections")

# Programs that the build itself starts, and the tests.
set(CMAKE_CROSSCOMPILING_EMULATOR ${CMAKE_CURRENT_LIST_DIR}/../scripts/windows/wine.sh)
