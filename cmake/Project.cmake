# What all folders share: the compiler's settings and the rules by which a folder becomes a library.

include(CTest)
include(GoogleTest)

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

option(TOVRIN_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)

add_compile_options(-Wall -Wextra -Werror)
if(TOVRIN_SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
    # Among the checks that the sanitizers add, GCC takes the idle members of a std::variant for values in use.
    add_compile_options(-Wno-maybe-uninitialized)
endif()

# The folder with all its subfolders; units have one flat set of names, so each subfolder is on the include path.
function(collect_units outSources outFolders)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp *.h)
    set(folders ${CMAKE_CURRENT_SOURCE_DIR})
    foreach(source IN LISTS sources)
        cmake_path(GET source PARENT_PATH folder)
        list(APPEND folders ${folder})
    endforeach()
    list(REMOVE_DUPLICATES folders)
    set(${outSources} ${sources} PARENT_SCOPE)
    set(${outFolders} ${folders} PARENT_SCOPE)
endfunction()

# add_layer(<name> [QT] [EXCEPT <file>] [USES <library>...]): the current folder as one static library. QT runs the
# meta-object compiler.
function(add_layer name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "QT" "EXCEPT" "USES")
    collect_units(sources folders)
    list(REMOVE_ITEM sources "${CMAKE_CURRENT_SOURCE_DIR}/${arg_EXCEPT}")
    add_library(${name} STATIC ${sources})
    set_target_properties(${name} PROPERTIES AUTOMOC ${arg_QT} LINKER_LANGUAGE CXX)
    target_include_directories(${name} PUBLIC ${folders})
    target_link_libraries(${name} PUBLIC ${arg_USES})
    # The headers of all Qt modules lie side by side. Without this mark those of the widgets don't compile.
    if(arg_QT AND NOT Qt6::Widgets IN_LIST arg_USES)
        target_compile_definitions(${name} PRIVATE QTWIDGETSGLOBAL_H)
    endif()
endfunction()

# add_layer_tests(<name> [QT] [USES <library>...]): the current folder as one test program, each case known to CTest.
function(add_layer_tests name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "QT" "" "USES")
    collect_units(sources folders)
    add_executable(${name} ${sources})
    set_target_properties(${name} PROPERTIES AUTOMOC ${arg_QT})
    target_include_directories(${name} PRIVATE ${folders})
    target_link_libraries(${name} PRIVATE ${arg_USES} GTest::gtest)
    if(NOT arg_QT)
        target_link_libraries(${name} PRIVATE GTest::gtest_main)
    endif()
    gtest_discover_tests(${name} TEST_PREFIX "${name}." DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60
                         PROPERTIES TIMEOUT 300)
endfunction()
