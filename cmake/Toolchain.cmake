# Language level, warnings, sanitizers, and the tools that make building quick.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_OPTIMIZE_DEPENDENCIES ON)
# Without this, a library's generated Qt sources wait for every library that it links.
set(CMAKE_AUTOGEN_ORIGIN_DEPENDS OFF)

include_directories(${PROJECT_SOURCE_DIR})

if(CMAKE_CXX_COMPILER_ID MATCHES "GNU|Clang")
    # Every target gets the flags that Qt and SDL ask for, so that all can share the precompiled headers.
    if(WIN32)
        add_compile_definitions(UNICODE _UNICODE NOMINMAX)
        # GCC 12 crashes in this optimisation when it compiles for Windows.
        add_compile_options(-fno-ipa-cp)
        # Some libraries guard their stacks.
        string(APPEND CMAKE_CXX_STANDARD_LIBRARIES " -lssp")
        # The resource compiler takes none of these options.
        set(CMAKE_RC_COMPILE_OBJECT "<CMAKE_RC_COMPILER> -O coff <SOURCE> <OBJECT>")
        # By its own script, the linker keeps the table of all functions, and so even those that nothing calls.
        execute_process(COMMAND ${CMAKE_CXX_COMPILER} -Wl,--verbose -nostdlib OUTPUT_VARIABLE script ERROR_QUIET)
        string(REGEX REPLACE "^.*=====+\n(.*)\n=====+.*$" "\\1" script "${script}")
        string(REPLACE "KEEP(*(.pdata*))" "*(.pdata*)" script "${script}")
        file(CONFIGURE OUTPUT linker.ld CONTENT "${script}" @ONLY)
        # The stack is as large as on Linux.
        add_link_options(LINKER:-T,${PROJECT_BINARY_DIR}/linker.ld LINKER:--stack,0x800000)
    else()
        add_compile_options(-fPIC)
    endif()
    add_compile_options(-pthread -Wall -Wextra -Wnon-virtual-dtor -Wno-missing-field-initializers)
    add_link_options(-pthread)
    if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU" AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 13)
        # GCC 12 reports these falsely inside std::string and std::optional when it optimises.
        add_compile_options(-Wno-restrict -Wno-maybe-uninitialized)
    endif()
    if(TESSARINE_WERROR)
        add_compile_options(-Werror)
    endif()
    if(TESSARINE_SANITIZE)
        set(sanitizers -fsanitize=address,undefined,float-cast-overflow)
        add_compile_options(${sanitizers} -fno-sanitize-recover=all -fno-omit-frame-pointer)
        add_compile_definitions(_GLIBCXX_ASSERTIONS)
        add_link_options(${sanitizers})
    endif()
    if(TESSARINE_FUZZ)
        add_compile_options(-fsanitize=fuzzer-no-link)
    endif()

    find_program(MOLD_PROGRAM mold)
    if(MOLD_PROGRAM AND NOT CMAKE_CROSSCOMPILING)
        add_link_options(-fuse-ld=mold)
    endif()
endif()

find_program(CCACHE_PROGRAM ccache)
if(CCACHE_PROGRAM AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
    # Depend mode never runs the preprocessor, which would undo what the precompiled headers save.
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_DEPEND=1 CCACHE_PCH_EXTSUM=1
        CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE_PROGRAM})
endif()
