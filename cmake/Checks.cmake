# The tests, the benchmarks, the gallery, and the host program that they and ./run use.

# The desktop driver and the plain style, for every program that uses windows without a display.
add_library(desktop STATIC ${SHARED_TEST_SOURCES})
target_include_directories(desktop PUBLIC ${CMAKE_SOURCE_DIR})
target_link_libraries(desktop PUBLIC gui)
target_link_libraries(bench_editor PRIVATE desktop product)
target_link_libraries(tests_editor PRIVATE desktop product)

# The gallery. Its pages register themselves, so they are linked as objects.
file(GLOB_RECURSE pages CONFIGURE_DEPENDS tests/gallery/*.cpp)
list(FILTER pages EXCLUDE REGEX "/Main\\.cpp$")
add_library(gallery_pages OBJECT ${pages})
target_link_libraries(gallery_pages PUBLIC desktop product)
add_executable(gallery tests/gallery/Main.cpp)
target_link_libraries(gallery PRIVATE gallery_pages)
target_link_libraries(tests_gui PRIVATE gallery_pages)
target_link_libraries(bench_gui PRIVATE gallery_pages)

# The whole product, used at random.
add_executable(random-use tests/random/Main.cpp tests/random/WindowKinds.cpp)
target_link_libraries(random-use PRIVATE desktop product)
add_test(NAME random-use COMMAND random-use)

# The host program, and the small plug-in on which it is tested.
add_folder(host LINKS windows vst2 vst3 LIBRARIES PkgConfig::SNDFILE ZLIB::ZLIB)
add_executable(brisalto-host host/Main.cpp)
target_link_libraries(brisalto-host PRIVATE host)
add_plugin(TestGain tests/gain/TestGain.cpp)
target_link_libraries(TestGain PRIVATE vst2 vst3)
add_dependencies(tests_host brisalto-host TestGain Brisalto)
target_compile_definitions(tests_host PRIVATE
    HOST_PROGRAM="$<TARGET_FILE:brisalto-host>" TEST_BUNDLE="${CMAKE_BINARY_DIR}/TestGain.vst3"
    PRODUCT_BUNDLE="${CMAKE_BINARY_DIR}/Brisalto.vst3")

# A small plug-in with all that the product's library has, played by the same host.
add_product(TestPlugin tests/plugin/library)
add_dependencies(tests_plugin TestPlugin)
target_link_libraries(tests_plugin PRIVATE host)
target_link_libraries(tests_product PRIVATE host desktop)

# The product as users get it: installed, and in a host on an X server.
add_dependencies(tests_product brisalto-host Brisalto)
set_source_files_properties(tests/product/InstalledBrisaltoTest.cpp PROPERTIES COMPILE_DEFINITIONS
    "CMAKE_PROGRAM=\"${CMAKE_COMMAND}\";BUILD_FOLDER=\"${CMAKE_BINARY_DIR}\"")
add_dependencies(bench_host Brisalto)
target_include_directories(bench_host PRIVATE ${CMAKE_SOURCE_DIR})
target_compile_definitions(bench_host PRIVATE
    PRODUCT_BUNDLE="${CMAKE_BINARY_DIR}/Brisalto.vst3" CHORD_SETTINGS="${CMAKE_SOURCE_DIR}/resources/chord.xml")

# The product's benchmark keeps the user's files in a scratch folder, as tests do.
target_include_directories(bench_product PRIVATE ${CMAKE_SOURCE_DIR})

# The benchmark of the screen starts an X server as the tests do.
target_include_directories(bench_windows PRIVATE ${CMAKE_SOURCE_DIR})

# One with a window, for the tests of editors inside a host.
add_product(TestEditor tests/embedded LINKS gui)
add_dependencies(tests_host TestEditor)
target_compile_definitions(tests_host PRIVATE EDITOR_BUNDLE="${CMAKE_BINARY_DIR}/TestEditor.vst3")

# The transform's benchmark compares itself with FFTW where that is installed.
pkg_check_modules(FFTW IMPORTED_TARGET fftw3f)
if(FFTW_FOUND)
    target_link_libraries(bench_ipp PRIVATE PkgConfig::FFTW)
    target_compile_definitions(bench_ipp PRIVATE HAS_FFTW)
endif()

# Each file of tests/fuzz is a program for libFuzzer, which comes with Clang: see the preset "fuzz".
if(FUZZ)
    file(GLOB fuzzers CONFIGURE_DEPENDS tests/fuzz/*.cpp)
    foreach(source ${fuzzers})
        get_filename_component(name ${source} NAME_WE)
        add_executable(fuzz_${name} ${source})
        target_include_directories(fuzz_${name} PRIVATE ${CMAKE_SOURCE_DIR})
        target_link_libraries(fuzz_${name} PRIVATE gui -fsanitize=fuzzer)
    endforeach()
    target_sources(fuzz_StyleFile PRIVATE tests/gui/style/SmallDefinition.cpp)
    target_link_libraries(fuzz_StyleFile PRIVATE desktop)
endif()

write_include_rules()
