# The options that every target shares.

set(CMAKE_C_STANDARD 99)
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

# Options on the command line, where clangd and ccache can see them.
foreach(language C CXX)
    set(CMAKE_${language}_USE_RESPONSE_FILE_FOR_INCLUDES OFF)
endforeach()

find_program(CCACHE ccache)
if(CCACHE)
    # Relative paths let several checkouts share one cache.
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${PROJECT_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()

# The resource compiler reports the headers that a script includes only through its preprocessor.
set(CMAKE_DEPFILE_FLAGS_RC "--preprocessor-arg=-MD --preprocessor-arg=-MF --preprocessor-arg=<DEP_FILE> \
--preprocessor-arg=-MT --preprocessor-arg=<OBJECT>")
set(CMAKE_RC_FLAGS "--codepage=65001")

include_directories(${PROJECT_SOURCE_DIR} ${PROJECT_SOURCE_DIR}/lib/include)
add_compile_definitions(WIN32_LEAN_AND_MEAN NOMINMAX _WIN32_WINNT=0x0601
    $<IF:$<BOOL:${ORVEX_RELEASE}>,NDEBUG,_GLIBCXX_ASSERTIONS>)
add_compile_options(
    "$<$<COMPILE_LANGUAGE:C,CXX>:-Os;$<IF:$<BOOL:${ORVEX_RELEASE}>,-flto,-g1>;-pipe;-fstack-protector-strong>"
    "$<$<COMPILE_LANGUAGE:C,CXX>:-Wall;-Wextra;-Wformat-security;-Wno-missing-field-initializers;-Werror>")
add_link_options(LINKER:--dynamicbase,--nxcompat,--enable-stdcall-fixup)

# Unused code is dropped by optimizing at link time. The linker's --gc-sections drops next to nothing from a Windows
# binary: the unwind tables, which it keeps, refer to every function.
if(ORVEX_RELEASE)
    set(CMAKE_AR ${CMAKE_CXX_COMPILER_AR})
    set(CMAKE_RANLIB ${CMAKE_CXX_COMPILER_RANLIB})
    add_link_options(-Os -flto -flto-partition=one -s)
endif()
