# One call declares a binary, gives it its version record and manifest, and stages it.
#
#   orvex_add_library(NAME ...)   NAME.dll, exporting what NAME.def lists. Others link it as NAME;
#                                 the target that builds it is NAME_dll.
#   orvex_add_program(NAME ...)   NAME.exe
#   orvex_add_static(NAME ...)    code that is compiled into several binaries (takes SOURCES and LINK)
#
#   DESCRIPTION text   the version record's description
#   SOURCES files      default: every source in this folder and in those below it that have no CMakeLists.txt
#   LINK targets       LINK_NT and LINK_95 add to one build only
#   FOLDER path        where to stage it, relative to the build folder; default "stage"
#   TARGET name        for a program whose own name CMake has reserved
#   INSTALL places     where setup puts it, such as "apps" or "system"; see install_set.cmake
#   ALSO_95            stage the same binary for Windows 95 too
#   TWO_BUILDS         also build NAME_95 for Windows 95, from *_95.* in place of *_nt.*
#   SHARED_RUNTIME     use the shared C++ runtime, because C++ objects cross this binary's boundary; a staged
#                      binary that does is one of the administration tools
#   SELF_REGISTERING   tell installers, in the version record, that it has DllRegisterServer
#   CONSOLE            a program without windows of its own
#   TRANSIENT          a library that leaves the process when it is freed, because its user then deletes it

function(orvex_folder_sources result)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.c *.cpp *.rc *.def)
    file(GLOB_RECURSE lists CMakeLists.txt)
    list(REMOVE_ITEM lists ${CMAKE_CURRENT_SOURCE_DIR}/CMakeLists.txt)
    foreach(list IN LISTS lists)
        cmake_path(GET list PARENT_PATH folder)
        file(GLOB_RECURSE foreign ${folder}/*)
        list(REMOVE_ITEM sources ${foreign})
    endforeach()
    set(${result} ${sources} PARENT_SCOPE)
endfunction()

# Everything but the tests and the benchmarks.
add_custom_target(runnable)
function(_orvex_note_runnable target)
    cmake_path(RELATIVE_PATH CMAKE_CURRENT_SOURCE_DIR BASE_DIRECTORY ${PROJECT_SOURCE_DIR} OUTPUT_VARIABLE folder)
    if(NOT folder MATCHES "^(tests|benchmarks)")
        add_dependencies(runnable ${target})
    endif()
endfunction()

# What goes into a release.
add_custom_target(product)
function(_orvex_note_product target folder)
    if(folder MATCHES "^(stage|set|admin)")
        add_dependencies(product ${target})
    endif()
endfunction()

# Copies a file that the build makes, or a source file, to a path below the build folder.
function(orvex_stage_file target source destination)
    string(MAKE_C_IDENTIFIER "copy_${destination}" copy)
    add_custom_command(OUTPUT ${PROJECT_BINARY_DIR}/${destination}
        COMMAND ${CMAKE_COMMAND} -E rm -f ${PROJECT_BINARY_DIR}/${destination}
        COMMAND ${CMAKE_COMMAND} -E copy ${source} ${PROJECT_BINARY_DIR}/${destination}
        DEPENDS ${source})
    add_custom_target(${copy} ALL DEPENDS ${PROJECT_BINARY_DIR}/${destination})
    _orvex_note_runnable(${copy})
    _orvex_note_product(${copy} ${destination})
    if(target)
        add_dependencies(${target} ${copy})
    endif()
endfunction()

# The administration tools are gathered in build/admin, apart from the client that they need.
add_custom_target(admin_tools)
function(orvex_add_admin_file name)
    orvex_stage_file(admin_tools ${PROJECT_BINARY_DIR}/stage/${name} admin/${name})
endfunction()

add_custom_target(shared_runtime)
foreach(library libstdc++-6.dll libgcc_s_dw2-1.dll libwinpthread-1.dll)
    execute_process(COMMAND ${CMAKE_CXX_COMPILER} -print-file-name=${library}
        OUTPUT_VARIABLE path OUTPUT_STRIP_TRAILING_WHITESPACE)
    cmake_path(NORMAL_PATH path)
    if(ORVEX_RELEASE)
        add_custom_command(OUTPUT ${library} COMMAND ${CMAKE_STRIP} -o ${library} ${path} DEPENDS ${path})
        set(path ${PROJECT_BINARY_DIR}/${library})
    endif()
    orvex_stage_file(shared_runtime ${path} stage/${library})
    orvex_add_admin_file(${library})
endforeach()

# Reads `name`, `kind` and the parsed arguments of its caller.
function(_orvex_add_binary handle folder other_platform)
    set(sources ${arg_SOURCES})
    list(FILTER sources EXCLUDE REGEX "_${other_platform}\\.[a-z]+$")

    if(kind STREQUAL "dll")
        set(target ${handle}_dll)
        set(file_type VFT_DLL)
        add_library(${target} MODULE ${sources})
        set_target_properties(${target} PROPERTIES PREFIX "" DEFINE_SYMBOL "")
        # An import library made from undecorated names would not match the callers' decorated ones; the linker
        # matches them when it is given the library itself.
        add_library(${handle} INTERFACE)
        target_link_libraries(${handle} INTERFACE $<TARGET_FILE:${target}>)
        add_dependencies(${handle} ${target})
        if(ORVEX_RELEASE AND sources MATCHES "\\.def")
            target_link_options(${target} PRIVATE LINKER:--version-script=${PROJECT_SOURCE_DIR}/cmake/c_exports.map)
        endif()
    else()
        set(target ${handle})
        set(file_type VFT_APP)
        add_executable(${target} ${sources})
        if(NOT arg_CONSOLE)
            set_target_properties(${target} PROPERTIES WIN32_EXECUTABLE ON)
        endif()
    endif()

    configure_file(${PROJECT_SOURCE_DIR}/cmake/identity.rc.in ${handle}_identity.rc @ONLY)
    target_sources(${target} PRIVATE ${CMAKE_CURRENT_BINARY_DIR}/${handle}_identity.rc)
    target_include_directories(${target} PRIVATE $<$<COMPILE_LANGUAGE:RC>:${PROJECT_BINARY_DIR}>)
    target_link_libraries(${target} PRIVATE ${arg_LINK} ${ARGN})
    set_target_properties(${target} PROPERTIES OUTPUT_NAME ${name} LINKER_LANGUAGE CXX
        RUNTIME_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/${folder}
        LIBRARY_OUTPUT_DIRECTORY ${PROJECT_BINARY_DIR}/${folder})
    _orvex_note_runnable(${target})
    if(sources MATCHES "\\.c(pp)?(;|$)")
        target_link_libraries(${target} PRIVATE stack_guard)
    endif()
    if(kind STREQUAL "dll" AND sources MATCHES "\\.cpp" AND NOT arg_TRANSIENT)
        target_sources(${target} PRIVATE $<TARGET_OBJECTS:resident>)
        target_link_options(${target} PRIVATE LINKER:--entry=_StartResident@12)
    endif()
    _orvex_note_product(${target} ${folder})
    if(arg_SHARED_RUNTIME)
        add_dependencies(${target} shared_runtime)
    else()
        target_link_options(${target} PRIVATE -static)
        if(sources MATCHES "\\.cpp")
            target_link_libraries(${target} PRIVATE own_unwinder)
        endif()
    endif()
endfunction()

function(_orvex_add_deliverable kind name)
    cmake_parse_arguments(arg "ALSO_95;TWO_BUILDS;SHARED_RUNTIME;SELF_REGISTERING;CONSOLE;TRANSIENT"
        "DESCRIPTION;TARGET;FOLDER" "SOURCES;LINK;LINK_NT;LINK_95;INSTALL" ${ARGN})
    if(NOT arg_SOURCES)
        orvex_folder_sources(arg_SOURCES)
    endif()
    if(NOT arg_FOLDER)
        set(arg_FOLDER stage)
    endif()
    if(NOT arg_TARGET)
        set(arg_TARGET ${name})
    endif()
    string(REGEX REPLACE "^stage" "stage95" folder_95 ${arg_FOLDER})

    _orvex_add_binary(${arg_TARGET} ${arg_FOLDER} 95 ${arg_LINK_NT})
    if(arg_INSTALL)
        orvex_install_file(${arg_FOLDER}/${name}.${kind} ${arg_INSTALL})
    endif()
    if(arg_SHARED_RUNTIME AND arg_FOLDER STREQUAL "stage")
        orvex_add_admin_file(${name}.${kind})
    endif()
    if(arg_TWO_BUILDS)
        _orvex_add_binary(${name}_95 ${folder_95} nt ${arg_LINK_95})
    elseif(arg_ALSO_95)
        orvex_stage_file("" ${PROJECT_BINARY_DIR}/${arg_FOLDER}/${name}.${kind} ${folder_95}/${name}.${kind})
    endif()
endfunction()

function(orvex_add_library name)
    _orvex_add_deliverable(dll ${name} ${ARGN})
endfunction()

function(orvex_add_program name)
    _orvex_add_deliverable(exe ${name} ${ARGN})
endfunction()

function(orvex_add_static name)
    cmake_parse_arguments(arg "" "" "SOURCES;LINK" ${ARGN})
    if(NOT arg_SOURCES)
        orvex_folder_sources(arg_SOURCES)
    endif()
    add_library(${name} STATIC ${arg_SOURCES})
    target_link_libraries(${name} PUBLIC ${arg_LINK})
endfunction()
