# What all folders share: the compiler's settings and the rules by which a folder becomes a library.

include(CTest)
include(GoogleTest)

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

option(TOVRIN_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)

# They are errors with CMAKE_COMPILE_WARNING_AS_ERROR: not for who wants to play, as a newer compiler may find more.
add_compile_options(-Wall -Wextra)
if(TOVRIN_SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
    # Some distributions build with these, and so end where others go on by luck.
    add_compile_definitions(_GLIBCXX_ASSERTIONS QT_FORCE_ASSERTS)
    # Among the checks that the sanitizers add, GCC takes the idle members of a std::variant for values in use.
    add_compile_options($<$<CXX_COMPILER_ID:GNU>:-Wno-maybe-uninitialized>)
endif()

# Finds ways through the program by the code that each input reaches.
option(TOVRIN_FUZZ "Build the fuzzers with libFuzzer, where the compiler has it" OFF)
if(TOVRIN_FUZZ)
    include(CheckCXXSourceCompiles)
    set(CMAKE_REQUIRED_FLAGS -fsanitize=fuzzer)
    check_cxx_source_compiles("extern \"C\" int LLVMFuzzerTestOneInput(const char*, unsigned long) { return 0; }"
                              HAS_LIBFUZZER)
    unset(CMAKE_REQUIRED_FLAGS)
    if(HAS_LIBFUZZER)
        add_compile_options(-fsanitize=fuzzer-no-link -w) # the warnings that count are GCC's
    endif()
endif()

# Several work trees share what one of them has compiled.
find_program(CCACHE ccache)
if(CCACHE AND NOT CMAKE_CXX_COMPILER_LAUNCHER)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
        CCACHE_PCH_EXTSUM=1 CCACHE_DEPEND=1 CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
    add_compile_options($<$<CXX_COMPILER_ID:GNU>:-fpch-preprocess>)
endif()

# What is tested has to be quick, not the tests. With less inlining GCC takes the idle members of a std::variant for
# values in use.
function(set_test_options target)
    target_compile_options(${target} PRIVATE $<$<CONFIG:Release>:-Og>
                           $<$<AND:$<CONFIG:Release>,$<CXX_COMPILER_ID:GNU>>:-Wno-maybe-uninitialized>)
endfunction()

# What nearly every file reads of Qt and the standard library is compiled once for each set of Qt's modules.
function(add_precompiled name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "HEADERS;USES")
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/${name}.cpp CONTENT "")
    add_library(${name} STATIC ${CMAKE_BINARY_DIR}/${name}.cpp)
    target_link_libraries(${name} PRIVATE ${arg_USES})
    target_precompile_headers(${name} PRIVATE ${arg_HEADERS})
    refuse_widgets(${name})
    # Spares ccache the reading of 150 MB for each file: only the distribution's headers are in there.
    string(SHA256 sum "${arg_HEADERS} ${CMAKE_CXX_COMPILER_VERSION} ${Qt6_VERSION} ${GTest_VERSION}")
    file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/CMakeFiles/${name}.dir/cmake_pch.hxx.gch.sum CONTENT ${sum})
endfunction()

# The headers of all Qt modules lie side by side. With this mark those of the widgets don't compile.
function(refuse_widgets target)
    target_compile_definitions(${target} PRIVATE QTWIDGETSGLOBAL_H)
endfunction()

function(add_precompiled_headers)
    set(core <algorithm> <array> <cmath> <functional> <map> <memory> <optional> <unordered_map> <utility> <vector>
             <QByteArray> <QHash> <QMetaMethod> <QMetaType> <QObject> <QPointer> <QString> <QStringList>)
    set(gui ${core} <QColor> <QFont> <QImage> <QPainter> <QRegion>)
    add_precompiled(precompiled_core USES Qt6::Core HEADERS ${core})
    add_precompiled(precompiled_gui USES Qt6::Gui HEADERS ${gui})
    if(BUILD_TESTING)
        add_precompiled(precompiled_tests USES GTest::gtest HEADERS <gtest/gtest.h>)
        add_precompiled(precompiled_core_tests USES Qt6::Core GTest::gtest HEADERS ${core} <gtest/gtest.h>)
        add_precompiled(precompiled_gui_tests USES Qt6::Gui GTest::gtest HEADERS ${gui} <gtest/gtest.h>)
        foreach(name tests core_tests gui_tests)
            set_test_options(precompiled_${name})
        endforeach()
    endif()
endfunction()

# Gives the target, whose libraries are known by now, the headers that fit them. The suffix "_tests" is for those with
# the options of tests: the compiler wants the same ones here and there.
function(use_precompiled target)
    set(modules "")
    set(suffix ${ARGN})
    collect_modules(${target} modules)
    if(Qt6::Widgets IN_LIST modules)
        return()
    endif()
    refuse_widgets(${target})
    if(Qt6::Gui IN_LIST modules)
        target_precompile_headers(${target} REUSE_FROM precompiled_gui${suffix})
    elseif(Qt6::Core IN_LIST modules)
        target_precompile_headers(${target} REUSE_FROM precompiled_core${suffix})
    elseif(suffix)
        target_precompile_headers(${target} REUSE_FROM precompiled_tests)
    endif()
endfunction()

# All that the target links, also through others.
function(collect_modules target outModules)
    set(modules ${${outModules}})
    get_target_property(libraries ${target} LINK_LIBRARIES)
    foreach(library IN LISTS libraries)
        if(library IN_LIST modules)
            continue()
        endif()
        list(APPEND modules ${library})
        if(TARGET ${library} AND NOT library MATCHES "::")
            collect_modules(${library} modules)
        endif()
    endforeach()
    set(${outModules} ${modules} PARENT_SCOPE)
endfunction()

# The folder with all its subfolders. Units have one flat set of names, so each subfolder is on the include path:
# one named "private" only on the library's own, and no two units of the program may share a name.
function(collect_units outSources outFolders outPrivateFolders)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS *.cpp *.h)
    set(folders ${CMAKE_CURRENT_SOURCE_DIR})
    set(privateFolders "")
    foreach(source IN LISTS sources)
        cmake_path(GET source PARENT_PATH folder)
        if(folder MATCHES "/private$")
            list(APPEND privateFolders ${folder})
        else()
            list(APPEND folders ${folder})
        endif()
        refuse_second_unit(${source})
    endforeach()
    list(REMOVE_DUPLICATES folders)
    list(REMOVE_DUPLICATES privateFolders)
    set(${outSources} ${sources} PARENT_SCOPE)
    set(${outFolders} ${folders} PARENT_SCOPE)
    set(${outPrivateFolders} ${privateFolders} PARENT_SCOPE)
endfunction()

# A header that two folders have would be found by the order of the include path.
function(refuse_second_unit source)
    cmake_path(GET source FILENAME name)
    if(NOT name MATCHES "[.]h$")
        return()
    endif()
    string(TOLOWER ${name} key)
    get_property(first GLOBAL PROPERTY UNIT_${key})
    if(first AND NOT first STREQUAL source)
        message(FATAL_ERROR "Two units have one name: ${first} and ${source}")
    endif()
    set_property(GLOBAL PROPERTY UNIT_${key} ${source})
endfunction()

# Most of the compiler's work is reading headers. Together, eight units read them once; names in their unnamed namespaces
# must differ then. Alone, each unit shows whether it includes what it needs.
option(TOVRIN_TOGETHER "Compile the units of a layer together, eight at a time" OFF)

# Hides the units of the target from the compiler behind files that include eight of them each. The paths in those are
# relative, so that work trees can share the result.
function(compile_together target)
    if(NOT TOVRIN_TOGETHER)
        return()
    endif()
    get_target_property(units ${target} SOURCES)
    list(FILTER units INCLUDE REGEX "^${CMAKE_CURRENT_SOURCE_DIR}/.*[.]cpp$")
    set_source_files_properties(${units} PROPERTIES HEADER_FILE_ONLY ON)
    set(number 0)
    while(units)
        list(SUBLIST units 0 8 batch)
        list(REMOVE_ITEM units ${batch})
        list(TRANSFORM batch REPLACE "^${CMAKE_CURRENT_SOURCE_DIR}/(.*)$" "#include \"\\1\"\n")
        list(JOIN batch "" includes)
        math(EXPR number "${number} + 1")
        set(file ${CMAKE_CURRENT_BINARY_DIR}/${target}-${number}.cpp)
        file(CONFIGURE OUTPUT ${file} CONTENT "${includes}")
        target_sources(${target} PRIVATE ${file})
    endwhile()
    target_include_directories(${target} PRIVATE ${CMAKE_CURRENT_SOURCE_DIR})
    target_compile_options(${target} PRIVATE $<$<CXX_COMPILER_ID:GNU>:-Wno-subobject-linkage>) # takes included units for headers
endfunction()

# CMake runs the meta-object compiler again when a file has changed, but not when one has been added.
function(run_moc target sources)
    set_target_properties(${target} PROPERTIES AUTOMOC ON)
    set(list ${CMAKE_CURRENT_BINARY_DIR}/${target}-sources.txt)
    set(known "")
    if(EXISTS ${list})
        file(READ ${list} known)
    endif()
    if(NOT known STREQUAL sources)
        file(WRITE ${list} "${sources}")
        file(REMOVE ${CMAKE_CURRENT_BINARY_DIR}/${target}_autogen/timestamp)
    endif()
endfunction()

# add_layer(<name> [QT] [ALONE] [EXCEPT <file>] [USES <library>...]): the current folder as one static library. QT runs
# the meta-object compiler. ALONE is for units that can never be compiled together.
function(add_layer name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "QT;ALONE" "EXCEPT" "USES")
    collect_units(sources folders privateFolders)
    list(REMOVE_ITEM sources "${CMAKE_CURRENT_SOURCE_DIR}/${arg_EXCEPT}")
    add_library(${name} STATIC ${sources})
    set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
    if(arg_QT)
        run_moc(${name} "${sources}")
    endif()
    target_include_directories(${name} PUBLIC ${folders} PRIVATE ${privateFolders})
    target_link_libraries(${name} PUBLIC ${arg_USES})
    use_precompiled(${name})
    if(NOT arg_ALONE)
        compile_together(${name})
    endif()
endfunction()

# add_layer_tests(<name> [QT] [USES <library>...]): the current folder as one test program, each case known to CTest.
function(add_layer_tests name)
    cmake_parse_arguments(PARSE_ARGV 1 arg "QT" "" "USES")
    collect_units(sources folders privateFolders)
    add_executable(${name} ${sources})
    if(arg_QT)
        run_moc(${name} "${sources}")
    endif()
    target_include_directories(${name} PRIVATE ${folders} ${privateFolders})
    set_test_options(${name})
    target_link_libraries(${name} PRIVATE ${arg_USES} GTest::gtest)
    if(NOT arg_QT)
        target_link_libraries(${name} PRIVATE GTest::gtest_main)
    endif()
    use_precompiled(${name} _tests)
    compile_together(${name})
    gtest_discover_tests(${name} TEST_PREFIX "${name}." DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 600
                         PROPERTIES TIMEOUT 1200)
endfunction()
