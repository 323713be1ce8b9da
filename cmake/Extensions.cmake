# The mobile extensions: where jni.h comes from, and the function that each library's folder is written with.

add_custom_target(extensions)

add_library(jni_headers INTERFACE)
# An Android toolchain has its own jni.h. Elsewhere the JDK is the one of javac, so that compiler and JVM match.
if(NOT ANDROID)
    find_program(JAVAC_PROGRAM javac REQUIRED)
    file(REAL_PATH ${JAVAC_PROGRAM} javac)
    cmake_path(GET javac PARENT_PATH jdk_programs)
    cmake_path(GET jdk_programs PARENT_PATH TESSARINE_JDK)
    target_include_directories(jni_headers SYSTEM INTERFACE ${TESSARINE_JDK}/include ${TESSARINE_JDK}/include/linux)
endif()

# An Android library, bin/extensions/lib<name>.so, made of this folder's sources. Takes LINK.
function(tessarine_extension name)
    cmake_parse_arguments(arg "" "" "LINK" ${ARGN})
    tessarine_module(${name} FOLDER extensions EXPORTS RegisterExt LINK extensions_glue_java ${arg_LINK})
    # Java keeps calling its natives, whether or not the host has closed the library.
    target_link_options(${name} PRIVATE LINKER:-z,nodelete)
    if(ANDROID)
        target_link_libraries(${name} PRIVATE SDL2)
    endif()
    add_dependencies(extensions ${name})
endfunction()
