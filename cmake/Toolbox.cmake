# What the lists of this project share: compiler settings, floors, tests.

if(NOT CMAKE_CXX_COMPILER_LAUNCHER)
    find_program(CCACHE ccache)
    if(CCACHE)
        cmake_path(GET CMAKE_SOURCE_DIR PARENT_PATH beside)
        set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${beside} CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1
            CCACHE_PCH_EXTSUM=1
            CCACHE_SLOPPINESS=pch_defines,time_macros,locale
            ${CMAKE_CURRENT_LIST_DIR}/cached.sh)
    endif()
endif()
if(NOT CMAKE_CROSSCOMPILING)  # compilers for other processors bring a linker that fits
    find_program(MOLD mold)
endif()
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

if(SANITIZE)
    # As on many phones, a plain char has no sign.
    add_compile_options(-fsanitize=address,undefined,float-cast-overflow -fno-sanitize-recover=all
                        -fno-omit-frame-pointer -funsigned-char -g1 -O1)
    add_link_options(-fsanitize=address,undefined)
endif()

set(GAME_WARNINGS -Wall -Wextra -Wno-unused-parameter -Werror=return-type -Werror=format-security)

# game_floor(NAME DIR LINKS ...): every source below DIR becomes the static library NAME. New files are
# found by themselves. Headers are included by their floor: "engine/Node.h", "systems/EventSystem.h".
# MANY_MESSAGES: most sources use messages; what all generated headers include is then precompiled for them.
function(game_floor name dir)
    cmake_parse_arguments(ARG "MANY_MESSAGES" "" "LINKS" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${dir}/*.cpp)
    if(sources)
        add_library(${name} STATIC ${sources})
        target_compile_options(${name} PRIVATE ${GAME_WARNINGS})
        if(ARG_MANY_MESSAGES)
            target_precompile_headers(${name} REUSE_FROM messages)
        elseif(name STREQUAL engine OR name STREQUAL messages)
            target_precompile_headers(${name} PRIVATE <cmake/Common.h>)
        else()
            target_precompile_headers(${name} REUSE_FROM engine)
        endif()
        set(scope PUBLIC)
    else()
        add_library(${name} INTERFACE)
        set(scope INTERFACE)
    endif()
    target_include_directories(${name} ${scope} ${CMAKE_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/Classes)
    target_link_libraries(${name} ${scope} ${ARG_LINKS})
endfunction()

# game_tests(NAME LINKS ...): every source in this folder's NAME becomes the program test_NAME, whose cases
# are run one by one. tests/TestPaths.h says where they find the source tree and where they may write.
function(game_tests name)
    cmake_parse_arguments(ARG "" "" "LINKS" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${name}/*.cpp)
    if(NOT sources)
        return()
    endif()
    add_executable(test_${name} ${sources})
    target_compile_options(test_${name} PRIVATE ${GAME_WARNINGS})
    target_precompile_headers(test_${name} PRIVATE <cmake/Common.h> <gtest/gtest.h>)
    target_link_libraries(test_${name} PRIVATE ${ARG_LINKS} test_paths GTest::gtest GTest::gtest_main GTest::gmock)
    gtest_discover_tests(test_${name} DISCOVERY_MODE PRE_TEST TEST_PREFIX "${name}."
                         WORKING_DIRECTORY ${CMAKE_BINARY_DIR} PROPERTIES TIMEOUT 120)
endfunction()
include(GoogleTest)

# secret_setting(NAME TEXT): a setting that lives in the build folder only; random unless given.
function(secret_setting name text)
    if(NOT ${name})
        string(RANDOM LENGTH 27 secret)
        set(${name} ${secret} CACHE STRING "${text}" FORCE)
    endif()
endfunction()

# find_jdk(): sets JDK to the folder of a Java development kit, whose headers, compiler and virtual machine are
# then used together. The one that scripts/setup.sh installs comes first, whatever else a machine has;
# -DJDK=... takes another one.
function(find_jdk)
    file(GLOB installed /usr/lib/jvm/java-17-openjdk-*)
    find_path(JDK include/jni.h HINTS ${installed} ENV JAVA_HOME REQUIRED)
endfunction()
