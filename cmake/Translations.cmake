# Compiles translations/*.ts into bin/translations/.

get_target_property(qmake Qt5::qmake IMPORTED_LOCATION)
get_filename_component(qt_tools ${qmake} DIRECTORY)
find_program(TESSARINE_LRELEASE lrelease PATHS ${qt_tools} /usr/lib/qt5/bin NO_DEFAULT_PATH REQUIRED)

file(GLOB translations CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/translations/*.ts)
foreach(source IN LISTS translations)
    get_filename_component(name ${source} NAME_WE)
    set(compiled ${PROJECT_BINARY_DIR}/${name}.qm)
    add_custom_command(OUTPUT ${compiled} DEPENDS ${source} VERBATIM
        COMMAND ${TESSARINE_LRELEASE} -silent ${source} -qm ${compiled})
    tessarine_ship_file(${compiled} translations/${name}.qm)
endforeach()
