# Every folder of code is one library. Its tests are one program, and so are its benchmarks.

# The owner of GoogleTest's precompiled header, which all test programs reuse.
if(BUILD_TESTING)
    add_executable(gtest_header ${CMAKE_SOURCE_DIR}/tests/Main.cpp)
    target_link_libraries(gtest_header PRIVATE GTest::gtest)
    target_precompile_headers(gtest_header PRIVATE <gtest/gtest.h>)
endif()

# add_folder(path [LINKS folder...] [LIBRARIES library...])
# LINKS names the folders that files of this one may include; what those may include is passed on.
function(add_folder path)
    cmake_parse_arguments(FOLDER "" "" "LINKS;LIBRARIES" ${ARGN})
    get_filename_component(name ${path} NAME)
    get_filename_component(root ${path} DIRECTORY)

    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${path}/*.cpp)
    list(FILTER sources EXCLUDE REGEX "/Main\\.cpp$") # belongs to a program alone
    if(sources)
        add_library(${name} STATIC ${sources})
        set(scope PUBLIC)
    else()
        add_library(${name} INTERFACE)
        set(scope INTERFACE)
    endif()
    target_include_directories(${name} ${scope} ${CMAKE_SOURCE_DIR}/${root})
    target_link_libraries(${name} ${scope} ${FOLDER_LINKS} ${FOLDER_LIBRARIES})

    set(allowed ${name})
    foreach(link ${FOLDER_LINKS})
        get_property(passed_on GLOBAL PROPERTY INCLUDES_OF_${link})
        list(APPEND allowed ${passed_on})
    endforeach()
    list(REMOVE_DUPLICATES allowed)
    set_property(GLOBAL PROPERTY INCLUDES_OF_${name} ${allowed})
    list(JOIN allowed " " allowed)
    set_property(GLOBAL APPEND PROPERTY INCLUDE_RULES "${path} ${allowed}")

    if(BUILD_TESTING)
        add_folder_program(tests ${name} GTest::gtest)
        add_folder_program(bench ${name} benchmark::benchmark_main)
    endif()
endfunction()

# The program of all files below tests/NAME or bench/NAME, when there are any. SHARED_TEST_SOURCES names those that
# form a library for several programs instead.
function(add_folder_program kind name library)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${kind}/${name}/*.cpp)
    list(REMOVE_ITEM sources "" ${SHARED_TEST_SOURCES})
    if(NOT sources)
        return()
    endif()
    add_executable(${kind}_${name} ${sources})
    target_link_libraries(${kind}_${name} PRIVATE ${name} ${library})
    if(kind STREQUAL tests)
        if(NOT EXISTS ${CMAKE_SOURCE_DIR}/tests/${name}/Main.cpp)
            target_sources(${kind}_${name} PRIVATE ${CMAKE_SOURCE_DIR}/tests/Main.cpp)
        endif()
        get_property(includes GLOBAL PROPERTY INCLUDES_OF_${name})
        if(core IN_LIST includes)
            target_sources(${kind}_${name} PRIVATE ${CMAKE_SOURCE_DIR}/tests/SystemExceptions.cpp)
        endif()
        target_include_directories(${kind}_${name} PRIVATE ${CMAKE_SOURCE_DIR})
        target_precompile_headers(${kind}_${name} REUSE_FROM gtest_header)
        gtest_discover_tests(${kind}_${name} DISCOVERY_MODE PRE_TEST TEST_PREFIX "${name}." )
    endif()
endfunction()

# A plug-in library in its bundle, NAME.vst3. VST 2 hosts open the library inside.
function(add_plugin name)
    add_library(${name} MODULE ${ARGN})
    set_target_properties(${name} PROPERTIES PREFIX ""
        LIBRARY_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/${name}.vst3/Contents/x86_64-linux)
    target_link_options(${name} PRIVATE -Wl,--no-undefined)
endfunction()

# What hosts look up in a product's library; nothing inside refers to it.
set(HOST_ENTRIES VSTPluginMain GetPluginFactory ModuleEntry ModuleExit InitDll ExitDll YLibraryDLLInitialize)

# add_product(name path [LINKS folder...] [EXPORTS entry...])
# The plug-in library of the product that the folder's code creates. It exports the entries of src/plugin, and those
# of its effects that are named, alone.
function(add_product name path)
    cmake_parse_arguments(PRODUCT "" "" "LINKS;EXPORTS" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${path}/*.cpp)
    add_plugin(${name} ${sources})
    target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(${name} PRIVATE plugin ${PRODUCT_LINKS})

    # Older VST 2 hosts look for main. The linker separates names as CMake does.
    set(entries ${HOST_ENTRIES} ${PRODUCT_EXPORTS})
    set(exports ${CMAKE_BINARY_DIR}/${name}-entries.map)
    file(CONFIGURE OUTPUT ${exports} CONTENT "{ global: main; ${entries}; local: *; };\n")
    list(TRANSFORM entries PREPEND -Wl,--require-defined= OUTPUT_VARIABLE required)
    target_link_options(${name} PRIVATE ${required} -Wl,--defsym=main=VSTPluginMain
        -Wl,--version-script=${exports})
    set_target_properties(${name} PROPERTIES LINK_DEPENDS ${exports})
endfunction()

# Puts the product where hosts look: its bundle for VST 3, the library alone for VST 2.
function(install_product name)
    install(TARGETS ${name} LIBRARY DESTINATION lib/vst)
    install(TARGETS ${name} LIBRARY DESTINATION lib/vst3/${name}.vst3/Contents/x86_64-linux)
endfunction()

set(DRAWING_MODULES ${CMAKE_SOURCE_DIR}/resources/pictures/drawing.py ${CMAKE_SOURCE_DIR}/resources/pictures/packing.py)

# Draws the pictures of resources/ and puts them into the library as one archive.
function(embed_pictures library)
    set(script ${CMAKE_SOURCE_DIR}/resources/pictures/make-archive.py)
    set(archive ${CMAKE_BINARY_DIR}/EmbeddedArchive.cpp)
    add_custom_command(OUTPUT ${archive} COMMAND Python3::Interpreter -B ${script} ${archive}
        DEPENDS ${script} ${DRAWING_MODULES})
    target_sources(${library} PRIVATE ${archive})
endfunction()

# The same for those that follow the zoom, in twice their size.
function(embed_large_pictures library)
    set(script ${CMAKE_SOURCE_DIR}/resources/pictures/make-archive.py)
    set(archive ${CMAKE_BINARY_DIR}/LargePictures.cpp)
    add_custom_command(OUTPUT ${archive} COMMAND Python3::Interpreter -B ${script} --large ${archive}
        DEPENDS ${script} ${DRAWING_MODULES})
    target_sources(${library} PRIVATE ${archive})
endfunction()

# Has a script draw icons as alpha masks, into the files that follow, and puts them into the library.
function(embed_mask_icons library script)
    set(folder ${CMAKE_SOURCE_DIR}/resources/pictures)
    set(outputs ${ARGN})
    list(TRANSFORM outputs PREPEND ${CMAKE_BINARY_DIR}/)
    add_custom_command(OUTPUT ${outputs} COMMAND Python3::Interpreter -B ${folder}/${script} ${outputs}
        DEPENDS ${folder}/${script} ${folder}/make-mask.py ${DRAWING_MODULES})
    target_sources(${library} PRIVATE ${outputs})
endfunction()

# Puts the texts of resources/documentation into the library.
function(embed_documentation library)
    set(script ${CMAKE_SOURCE_DIR}/resources/text/embed-documentation.py)
    set(output ${CMAKE_BINARY_DIR}/BuiltInDocumentation.cpp)
    file(GLOB texts CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/resources/documentation/*.txt)
    add_custom_command(OUTPUT ${output} COMMAND Python3::Interpreter -B ${script} ${output} ${texts}
        DEPENDS ${script} ${texts})
    target_sources(${library} PRIVATE ${output})
endfunction()

# Draws the style "Default" and puts it into the library. Default.yrf has the same bytes, for people who make styles.
# The style carries the typeface Inter, whose licence is installed with it.
function(embed_style library)
    find_path(INTER_FOLDER Inter-Regular.otf PATHS /usr/share/fonts/opentype/inter)
    find_file(INTER_LICENCE copyright PATHS /usr/share/doc/fonts-inter NO_DEFAULT_PATH)
    if(NOT INTER_FOLDER OR NOT INTER_LICENCE)
        message(FATAL_ERROR "The style needs the typeface Inter and its licence: install the package fonts-inter.")
    endif()
    install(FILES ${INTER_LICENCE} DESTINATION share/doc/${PROJECT_NAME} RENAME Inter-licence.txt)

    file(GLOB modules CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/resources/style/*.py)
    set(outputs ${CMAKE_BINARY_DIR}/BuiltInStyle.cpp ${CMAKE_BINARY_DIR}/Default.yrf)
    add_custom_command(OUTPUT ${outputs}
        COMMAND Python3::Interpreter -B ${CMAKE_SOURCE_DIR}/resources/style/make-style.py ${INTER_FOLDER} ${outputs}
        DEPENDS ${modules} ${DRAWING_MODULES})
    target_sources(${library} PRIVATE ${CMAKE_BINARY_DIR}/BuiltInStyle.cpp)
endfunction()

# Hands the rules to the test that checks every file's includes against them.
function(write_include_rules)
    get_property(rules GLOBAL PROPERTY INCLUDE_RULES)
    list(JOIN rules "\n" rules)
    file(WRITE ${CMAKE_BINARY_DIR}/include-rules.txt "${rules}\n")
    add_test(NAME includes COMMAND ${CMAKE_SOURCE_DIR}/scripts/check-includes ${CMAKE_BINARY_DIR}/include-rules.txt
        WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
endfunction()
