# The few functions that every folder's CMakeLists.txt is written with. A target is named after its folder:
# common/files is common_files, tests/common/files is test_common_files.

find_package(PkgConfig REQUIRED)
find_package(Qt5 5.15 REQUIRED COMPONENTS Core Gui Widgets Network Xml Svg)
if(TESSARINE_TESTS)
    find_package(GTest REQUIRED)
    find_package(Qt5 5.15 REQUIRED COMPONENTS Test)
    include(GoogleTest)
endif()
if(TESSARINE_TESTS AND TESSARINE_BENCHMARKS)
    find_package(benchmark REQUIRED)
    add_custom_target(benchmarks)
endif()

set(TESSARINE_BIN_DIR ${PROJECT_BINARY_DIR}/bin)
# Builds every program with the files that ship beside it.
add_custom_target(programs)

# Makes the imported target PkgConfig::<name> for an installed library.
function(tessarine_package name)
    if(NOT TARGET PkgConfig::${name})
        pkg_check_modules(${name} QUIET REQUIRED IMPORTED_TARGET GLOBAL ${name})
    endif()
endfunction()

# A static library of every source in this folder and its plain sub-folders.
#   QT    Core, Gui or Widgets: how much of Qt the library may use. Without it, none.
#   LINK  what it uses.
function(tessarine_library)
    cmake_parse_arguments(arg "" "QT" "LINK" ${ARGN})
    _tessarine_folder_name(target)
    _tessarine_sources(sources)
    set(compiled ${sources})
    list(FILTER compiled INCLUDE REGEX "\\.cpp$")
    if(NOT compiled)
        list(APPEND sources ${PROJECT_SOURCE_DIR}/cmake/pch/Empty.cpp)
    endif()
    add_library(${target} STATIC ${sources})
    target_link_libraries(${target} PUBLIC ${arg_LINK})
    _tessarine_use_qt(${target} "${arg_QT}")
    if(target MATCHES "^tests_")
        target_link_libraries(${target} PUBLIC GTest::gmock)
    endif()
    _tessarine_precompile(${target} "${arg_QT}" "")
endfunction()

# A program in bin/, made of this folder's sources. Takes the arguments of tessarine_library.
function(tessarine_program name)
    cmake_parse_arguments(arg "" "QT" "LINK" ${ARGN})
    _tessarine_executable(${name} ${TESSARINE_BIN_DIR} "${arg_QT}" ${arg_LINK})
    _tessarine_precompile(${name} "${arg_QT}" "")
    add_dependencies(${name} shipped_files)
    add_dependencies(programs ${name})
endfunction()

# A loadable library, lib<name>.so, made of this folder's sources.
#   FOLDER   where it goes below bin/.
#   EXPORTS  the only symbols that it shows; "*" matches any ending.
#   LINK     what it uses.
#   TARGET   the target's name, where two libraries share a file name.
function(tessarine_module name)
    cmake_parse_arguments(arg "" "FOLDER;TARGET" "EXPORTS;LINK" ${ARGN})
    set(target ${name})
    if(arg_TARGET)
        set(target ${arg_TARGET})
    endif()
    _tessarine_sources(sources)
    add_library(${target} MODULE ${sources})
    target_link_libraries(${target} PRIVATE ${arg_LINK})
    set_target_properties(${target} PROPERTIES OUTPUT_NAME ${name}
        LIBRARY_OUTPUT_DIRECTORY ${TESSARINE_BIN_DIR}/${arg_FOLDER})
    _tessarine_precompile(${target} "" "")

    set(script ${CMAKE_CURRENT_BINARY_DIR}/exports.map)
    list(JOIN arg_EXPORTS "; " exports)
    file(CONFIGURE OUTPUT ${script} CONTENT "{ global: ${exports}; local: *; };\n")
    target_link_options(${target} PRIVATE LINKER:--version-script=${script})
    set_property(TARGET ${target} APPEND PROPERTY LINK_DEPENDS ${script})
endfunction()

# The tests of this folder. With QT they run inside an application object, on no display.
#   PROGRAMS  the real programs that these tests start.
function(tessarine_tests)
    cmake_parse_arguments(arg "" "QT" "LINK;PROGRAMS" ${ARGN})
    _tessarine_folder_name(target)
    string(REGEX REPLACE "^tests_" "test_" target ${target})
    _tessarine_executable(${target} ${PROJECT_BINARY_DIR}/tests/bin "${arg_QT}" ${arg_LINK})
    if(arg_QT)
        target_link_libraries(${target} PRIVATE tests_support_main_qt Qt5::Test)
        _tessarine_precompile(${target} Widgets Test)
    else()
        target_link_libraries(${target} PRIVATE tests_support_main_plain)
        _tessarine_precompile(${target} "" Test)
    endif()
    add_dependencies(${target} shipped_files ${arg_PROGRAMS})
    string(REGEX REPLACE "^test_" "" prefix ${target})
    gtest_discover_tests(${target} TEST_PREFIX "${prefix}/" DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 120
        NO_PRETTY_VALUES)
endfunction()

# The benchmarks of this folder, built only on request. Takes the arguments of tessarine_tests.
function(tessarine_benchmark)
    cmake_parse_arguments(arg "" "QT" "LINK;PROGRAMS" ${ARGN})
    _tessarine_folder_name(target)
    string(REGEX REPLACE "^benchmarks_" "benchmark_" target ${target})
    _tessarine_executable(${target} ${PROJECT_BINARY_DIR}/benchmarks/bin "${arg_QT}" ${arg_LINK} benchmark::benchmark)
    if(arg_QT)
        target_link_libraries(${target} PRIVATE benchmarks_main)
    else()
        target_link_libraries(${target} PRIVATE benchmark::benchmark_main)
    endif()
    set_target_properties(${target} PROPERTIES EXCLUDE_FROM_ALL ON)
    add_dependencies(${target} shipped_files ${arg_PROGRAMS})
    add_dependencies(benchmarks ${target})
endfunction()

# Adds every folder of the source tree that has a CMakeLists.txt.
function(tessarine_add_folders)
    set(rooms common viewer project levelcomposer textcomposer assetcomposer export editorhub extensions plugin tools)
    if(TESSARINE_TESTS)
        list(APPEND rooms tests)
        if(TESSARINE_BENCHMARKS)
            list(APPEND rooms benchmarks)
        endif()
    endif()
    list(TRANSFORM rooms APPEND /CMakeLists.txt)
    file(GLOB_RECURSE lists CONFIGURE_DEPENDS RELATIVE ${PROJECT_SOURCE_DIR} ${rooms})
    foreach(list IN LISTS lists)
        get_filename_component(folder ${list} DIRECTORY)
        add_subdirectory(${folder})
    endforeach()
endfunction()

function(_tessarine_folder_name result)
    file(RELATIVE_PATH path ${PROJECT_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
    string(REPLACE "/" "_" name ${path})
    set(${result} ${name} PARENT_SCOPE)
endfunction()

# The sources below this folder, without those of sub-folders that are targets of their own.
function(_tessarine_sources result)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} *.cpp *.h *.ui)
    file(GLOB_RECURSE lists RELATIVE ${CMAKE_CURRENT_SOURCE_DIR} CMakeLists.txt)
    foreach(list IN LISTS lists)
        get_filename_component(folder ${list} DIRECTORY)
        if(folder)
            list(FILTER sources EXCLUDE REGEX "^${folder}/")
        endif()
    endforeach()
    set(${result} ${sources} PARENT_SCOPE)
endfunction()

function(_tessarine_executable target folder qt)
    _tessarine_sources(sources)
    add_executable(${target} ${sources})
    target_link_libraries(${target} PRIVATE ${ARGN})
    set_target_properties(${target} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${folder})
    _tessarine_use_qt(${target} "${qt}")
endfunction()

function(_tessarine_use_qt target qt)
    if(qt)
        target_link_libraries(${target} PUBLIC Qt5::${qt})
        set_target_properties(${target} PROPERTIES AUTOMOC ON)
    endif()
    if(qt STREQUAL "Widgets")
        set_target_properties(${target} PROPERTIES AUTOUIC ON)
    endif()
endfunction()

function(_tessarine_precompile target qt kind)
    if(qt)
        target_precompile_headers(${target} REUSE_FROM pch_Qt${qt}${kind})
    else()
        target_precompile_headers(${target} REUSE_FROM pch_Standard${kind})
    endif()
endfunction()

# Each header of cmake/pch is compiled once and shared by all targets of its kind.
function(_tessarine_add_precompiled header)
    add_library(pch_${header} OBJECT EXCLUDE_FROM_ALL ${PROJECT_SOURCE_DIR}/cmake/pch/Empty.cpp)
    target_precompile_headers(pch_${header} PRIVATE <cmake/pch/${header}.h>)
    target_link_libraries(pch_${header} PRIVATE ${ARGN})
    file(CONFIGURE OUTPUT CMakeFiles/pch_${header}.dir/cmake_pch.hxx.gch.sum CONTENT "${header} ${pch_fingerprint}")
endfunction()

# ccache reads this in place of a compiled header, which is huge and never comes out the same twice.
file(GLOB pch_headers ${PROJECT_SOURCE_DIR}/cmake/pch/*.h)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${pch_headers})
set(pch_fingerprint ${CMAKE_CXX_COMPILER_VERSION} ${Qt5_VERSION} ${GTest_VERSION})
foreach(header IN LISTS pch_headers)
    file(SHA1 ${header} hash)
    list(APPEND pch_fingerprint ${hash})
endforeach()

_tessarine_add_precompiled(Standard)
_tessarine_add_precompiled(QtCore Qt5::Core)
_tessarine_add_precompiled(QtGui Qt5::Gui)
_tessarine_add_precompiled(QtWidgets Qt5::Widgets)
if(TESSARINE_TESTS)
    _tessarine_add_precompiled(StandardTest GTest::gmock)
    _tessarine_add_precompiled(QtWidgetsTest Qt5::Widgets GTest::gmock)
endif()
