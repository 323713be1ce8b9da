# Writes the object catalogue: the frame, with the entries in its "objects" section and every <use part="name"/>
# replaced by the content of name.part.xml.

cmake_minimum_required(VERSION 3.25)
include(${inputs})

# `chain` holds the parts that are being expanded around this file.
function(expand file chain result)
    file(READ ${file} text)
    string(REGEX MATCHALL "<use part=\"[^\"]*\" */>" uses "${text}")
    foreach(use IN LISTS uses)
        string(REGEX REPLACE ".*\"(.*)\".*" "\\1" name "${use}")
        if(NOT DEFINED part_${name})
            message(FATAL_ERROR "${file} uses the part \"${name}\", but there is no ${name}.part.xml")
        elseif(name IN_LIST chain)
            message(FATAL_ERROR "${file}: the part \"${name}\" uses itself")
        endif()
        expand(${part_${name}} "${chain};${name}" content)
        string(REPLACE "${use}" "${content}" text "${text}")
    endforeach()
    set(${result} "${text}" PARENT_SCOPE)
endfunction()

foreach(file IN LISTS parts)
    get_filename_component(name ${file} NAME_WE)
    if(DEFINED part_${name})
        message(FATAL_ERROR "Two parts are named \"${name}\": ${part_${name}} and ${file}")
    endif()
    set(part_${name} ${file})
endforeach()

set(objects "")
foreach(file IN LISTS entries)
    expand(${file} "" entry)
    string(APPEND objects "${entry}")
endforeach()

expand(${frame} "" text)
string(REPLACE "@sets_version@" "${sets_version}" text "${text}")
string(REPLACE "@objects@" "${objects}" text "${text}")
file(WRITE ${catalogue} "${text}")
