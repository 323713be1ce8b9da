# The data that lies beside the programs in bin/.

add_custom_target(shipped_files ALL)

# Copies one file to `destination`, a path below bin/.
function(tessarine_ship_file source destination)
    string(MAKE_C_IDENTIFIER "ship_${destination}" target)
    _tessarine_copy_rule(${source} ${destination})
    add_custom_target(${target} DEPENDS ${TESSARINE_BIN_DIR}/${destination})
    add_dependencies(shipped_files ${target})
endfunction()

# Copies every file of a folder, but those named after it, to `destination`, a path below bin/.
function(tessarine_ship_folder source destination)
    file(GLOB_RECURSE names CONFIGURE_DEPENDS RELATIVE ${source} ${source}/*)
    if(ARGN)
        list(REMOVE_ITEM names ${ARGN})
    endif()
    set(copies)
    foreach(name IN LISTS names)
        _tessarine_copy_rule(${source}/${name} ${destination}/${name})
        list(APPEND copies ${TESSARINE_BIN_DIR}/${destination}/${name})
    endforeach()
    string(MAKE_C_IDENTIFIER "ship_${destination}" target)
    add_custom_target(${target} DEPENDS ${copies})
    add_dependencies(shipped_files ${target})
endfunction()

function(_tessarine_copy_rule source destination)
    add_custom_command(OUTPUT ${TESSARINE_BIN_DIR}/${destination} DEPENDS ${source} VERBATIM
        COMMAND ${CMAKE_COMMAND} -E copy ${source} ${TESSARINE_BIN_DIR}/${destination})
endfunction()

tessarine_ship_folder(${PROJECT_SOURCE_DIR}/docs docs)
if(WIN32)
    # A new project exports for the first of the platforms, which is the one it is made on.
    file(READ ${PROJECT_SOURCE_DIR}/system/Platform.sets platforms)
    string(REGEX REPLACE "(\n[^\n]*\"Linux\"[^\n]*)(\n[^\n]*\"Windows\"[^\n]*)" "\\2\\1" platforms "${platforms}")
    file(CONFIGURE OUTPUT Platform.sets CONTENT "${platforms}" @ONLY)
    tessarine_ship_file(${PROJECT_BINARY_DIR}/Platform.sets system/Platform.sets)
    tessarine_ship_folder(${PROJECT_SOURCE_DIR}/system system Platform.sets scripts/build.sh scripts/build_layout.sh)

    # What the Viewer loads, and Export starts, only when a game needs it.
    tessarine_ship_file(${TESSARINE_WINDOWS_LIBRARIES}/bin/libcurl.dll libcurl.dll)
    tessarine_ship_file(${TESSARINE_WINDOWS_LIBRARIES}/bin/ffmpeg.dll ffmpeg.dll)
    tessarine_ship_file(${TESSARINE_WINDOWS_LIBRARIES}/bin/ffmpeg.exe system/ffmpeg/bin/ffmpeg.exe)
else()
    tessarine_ship_folder(${PROJECT_SOURCE_DIR}/system system scripts/build.cmd scripts/build_layout.cmd)
endif()

# LevelComposer writes this script when it needs it. Tests have left some that start nothing.
file(REMOVE ${TESSARINE_BIN_DIR}/tools/start_viewer.sh ${TESSARINE_BIN_DIR}/tools/start_viewer.bat)
