# The install set of the Windows NT client, in build/set. Its setup.ini lists what the declarations ask for.
#
#   orvex_install_file(stage/orxbind.inf home)   for a staged file that is no binary; a binary says INSTALL home
#
# A file may have several places:
#
#   home               the client's home directory
#   apps orxws perf    the folders of these names in it
#   resources          its resource\USA
#   system             the system directory of Windows

add_custom_target(install_set)

function(orvex_install_file staged)
    cmake_path(GET staged FILENAME name)
    # What depends on the language lies in the location's folder, and is listed in the location's sections.
    if(staged MATCHES "/Resource/([^/]+)/")
        set(location ${CMAKE_MATCH_1})
        set(source ${location}/${name})
        set(variant _${location})
    else()
        set(source ${name})
    endif()
    orvex_stage_file(install_set ${PROJECT_BINARY_DIR}/${staged} set/FILES/${source})

    foreach(place IN LISTS ARGN)
        # A section names a source only once, so the places that go together have different sections.
        set(section master)
        if(place STREQUAL "home")
            set(destination ${name})
        elseif(place MATCHES "^(apps|orxws)$")
            set(destination ${place}/${name})
        elseif(place STREQUAL "resources" AND location)
            set(destination resource/${location}/${name})
        elseif(place STREQUAL "perf" AND location)
            set(section comms)
            set(destination perf/${name})
        elseif(place STREQUAL "system")
            set(section ws1)
            set(destination *${name})
        else()
            message(FATAL_ERROR "${staged} cannot be installed in ${place}")
        endif()
        string(REPLACE "/" "\\" entry "1:${source}=${destination}")
        set_property(TARGET install_set APPEND PROPERTY SECTION_${section}${variant} ${entry})
    endforeach()
endfunction()
