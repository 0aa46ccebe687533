#   orvex_add_test(NAME ...)   the GoogleTest program NAME_test, which CTest runs in a workstation of its own
#
#   NEEDS targets      what it loads or starts without linking it
#   BARE               its workstation has no client, but the install set and the administration tools
#
# and the arguments of orvex_add_program.

enable_testing()

set(ORVEX_GOOGLETEST /usr/src/googletest CACHE PATH "The sources of GoogleTest")
add_library(googletest STATIC
    ${ORVEX_GOOGLETEST}/googletest/src/gtest-all.cc ${ORVEX_GOOGLETEST}/googlemock/src/gmock-all.cc)
target_include_directories(googletest
    SYSTEM PUBLIC ${ORVEX_GOOGLETEST}/googletest/include ${ORVEX_GOOGLETEST}/googlemock/include
    PRIVATE ${ORVEX_GOOGLETEST}/googletest ${ORVEX_GOOGLETEST}/googlemock)
# Tests spend their time in the compiler, not in their own code.
target_compile_options(googletest PUBLIC $<$<COMPILE_LANGUAGE:CXX>:-O0 -Wa,-mbig-obj>)

function(orvex_add_test name)
    cmake_parse_arguments(arg "BARE" "" "NEEDS;LINK;SOURCES" ${ARGN})
    orvex_add_program(${name}_test CONSOLE FOLDER programs ${arg_UNPARSED_ARGUMENTS}
        SOURCES ${arg_SOURCES} LINK ${arg_LINK} test_support)
    add_dependencies(${name}_test workstation ${arg_NEEDS})
    if(arg_BARE)
        add_dependencies(${name}_test bare_workstation)
        set(bare --bare)
    endif()
    add_test(NAME ${name} COMMAND ${PROJECT_SOURCE_DIR}/tools/workstation --test ${bare} ${name}_test)
    # The workstation's own limit comes first, and ends it in good order.
    set_tests_properties(${name} PROPERTIES TIMEOUT 1200)
endfunction()

# What every lab workstation needs; the lab adds to it.
add_custom_target(workstation)
add_custom_target(bare_workstation)
add_dependencies(bare_workstation workstation install_set admin_tools)

# The program NAME_bench, which ./bench runs in a workstation of its own. Takes the arguments of orvex_add_test.
function(orvex_add_benchmark name)
    cmake_parse_arguments(arg "" "" "NEEDS;LINK" ${ARGN})
    orvex_add_program(${name}_bench CONSOLE FOLDER programs ${arg_UNPARSED_ARGUMENTS} LINK ${arg_LINK} bench_support)
    add_dependencies(${name}_bench workstation ${arg_NEEDS})
endfunction()
