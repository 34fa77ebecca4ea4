# One object library per folder, found by its name; one test program per folder with tests.

set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/compile.sh ${CCACHE})
endif()
find_program(LLD ld.lld)
if(LLD)
  add_link_options(-fuse-ld=lld)
endif()

set(ORVEX_SANITIZE "" CACHE STRING "address or thread: build everything under that sanitizer")
if(ORVEX_SANITIZE)
  add_compile_options(-fsanitize=${ORVEX_SANITIZE} -fno-omit-frame-pointer)
  add_link_options(-fsanitize=${ORVEX_SANITIZE})
  # Protobuf's headers lay out its types by this, and the system's library is built without.
  add_compile_options(-U__SANITIZE_THREAD__)
endif()

# What the tests say to them.
set(ORVEX_SANITIZERS
    "LSAN_OPTIONS=suppressions=${CMAKE_SOURCE_DIR}/cmake/leaks.txt:print_suppressions=0:intercept_tls_get_addr=0"
    "TSAN_OPTIONS=suppressions=${CMAKE_SOURCE_DIR}/cmake/races.txt")
# Freed and fresh memory holds nonsense, so that whoever still reads it fails here too.
set(ORVEX_TEST_ENVIRONMENT ${ORVEX_SANITIZERS} "MALLOC_PERTURB_=199" "GLIBC_TUNABLES=glibc.malloc.tcache_count=0")

enable_testing()

find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
find_package(Protobuf REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
pkg_check_modules(SYSTEM REQUIRED IMPORTED_TARGET
    sqlite3 zlib openssl libcurl icu-uc icu-i18n pugixml sdl2 egl glesv2 libjpeg freetype2 harfbuzz fribidi fontconfig
    bullet zxing libavcodec libavformat libavutil libswresample libswscale)

add_library(orvex_settings INTERFACE)
target_include_directories(orvex_settings INTERFACE ${CMAKE_SOURCE_DIR})
target_compile_definitions(orvex_settings INTERFACE GLM_FORCE_RADIANS GLM_ENABLE_EXPERIMENTAL)
target_compile_options(orvex_settings INTERFACE -Wall -Wextra -Wno-missing-field-initializers -Wno-psabi -fpch-preprocess)
target_link_libraries(orvex_settings INTERFACE PkgConfig::SYSTEM protobuf::libprotobuf Threads::Threads)

add_library(precompiled OBJECT cmake/Precompiled.cpp)
target_link_libraries(precompiled PRIVATE orvex_settings)
target_precompile_headers(precompiled PRIVATE cmake/Precompiled.h)

# Most files of the folders named here read or write the largest messages; for all others, loading them costs
# more than it saves.
function(orvex_precompile target folder)
  if(folder MATCHES "^(services|standins)$")
    target_precompile_headers(${target} REUSE_FROM precompiled_messages)
  else()
    target_precompile_headers(${target} REUSE_FROM precompiled)
  endif()
endfunction()

set_property(GLOBAL PROPERTY ORVEX_FOLDERS "")

# The folders a folder needs, itself last.
function(orvex_closure out)
  set(result "")
  foreach(folder IN LISTS ARGN)
    get_property(closure GLOBAL PROPERTY ORVEX_CLOSURE_${folder})
    list(APPEND result ${closure})
  endforeach()
  list(REMOVE_DUPLICATES result)
  set(${out} ${result} PARENT_SCOPE)
endfunction()

function(orvex_register folder)
  orvex_closure(closure ${ARGN})
  if(TARGET ${folder})
    list(APPEND closure ${folder})
  endif()
  set_property(GLOBAL PROPERTY ORVEX_CLOSURE_${folder} "${closure}")
  set_property(GLOBAL APPEND PROPERTY ORVEX_FOLDERS ${folder})
endfunction()

# Links every object file of the named folders and of those they stand on.
function(orvex_link target)
  orvex_closure(closure ${ARGN})
  target_link_libraries(${target} PRIVATE orvex_settings ${closure})
endfunction()

# The classes of all schemas, and protocol/Forward.h, which only names them.
function(orvex_protocol folder)
  file(GLOB_RECURSE schemas RELATIVE ${CMAKE_SOURCE_DIR} CONFIGURE_DEPENDS ${folder}/*.proto)
  set(generated ${CMAKE_BINARY_DIR}/generated)
  set(names ${generated}/${folder}/Forward.h)
  set(sources ${names})
  file(MAKE_DIRECTORY ${generated}/${folder})
  foreach(schema IN LISTS schemas)
    string(REGEX REPLACE "proto$" "pb" classes ${generated}/${schema})
    add_custom_command(OUTPUT ${classes}.h ${classes}.cc VERBATIM COMMENT "Making the classes of ${schema}"
                       DEPENDS ${schema} ${CMAKE_SOURCE_DIR}/cmake/messages.sh WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
                       COMMAND cmake/messages.sh $<TARGET_FILE:protobuf::protoc> ${generated} ${schema})
    list(APPEND sources ${classes}.h ${classes}.cc)
  endforeach()
  add_custom_command(OUTPUT ${names} DEPENDS ${schemas} cmake/names.awk WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} VERBATIM
                     COMMAND awk -f cmake/names.awk ${schemas} > ${names}.new
                     COMMAND ${CMAKE_COMMAND} -E copy_if_different ${names}.new ${names})
  add_library(${folder} OBJECT ${sources})
  target_link_libraries(${folder} PUBLIC protobuf::libprotobuf)
  target_include_directories(${folder} SYSTEM PUBLIC ${generated})
  target_compile_options(${folder} PRIVATE -O1 -g0 -w)
  add_library(precompiled_messages OBJECT cmake/Precompiled.cpp)
  target_link_libraries(precompiled_messages PRIVATE orvex_settings ${folder})
  target_precompile_headers(precompiled_messages PRIVATE cmake/PrecompiledMessages.h)
  orvex_register(${folder})
endfunction()

function(orvex_folder folder)
  cmake_parse_arguments(F "" "" "DEPENDS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp ${folder}/*.h)
  list(FILTER sources EXCLUDE REGEX "/tests/")
  if(sources)
    add_library(${folder} OBJECT ${sources})
    set_target_properties(${folder} PROPERTIES LINKER_LANGUAGE CXX)
    orvex_closure(closure ${F_DEPENDS})
    target_link_libraries(${folder} PUBLIC orvex_settings ${closure})
    orvex_precompile(${folder} ${folder})
  endif()
  orvex_register(${folder} ${F_DEPENDS})
endfunction()

function(orvex_program name folder)
  cmake_parse_arguments(F "" "" "DEPENDS" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(sources)
    add_executable(${name} ${sources})
    orvex_link(${name} ${F_DEPENDS})
    target_precompile_headers(${name} REUSE_FROM precompiled)
  endif()
endfunction()

# A library that the program loads with its first web page; without its packages the game shows none. The
# browser's own memory is nobody's to check here.
function(orvex_browser program folder)
  pkg_check_modules(WEB IMPORTED_TARGET wpe-webkit-1.1 wpebackend-fdo-1.0 wayland-server)
  if(WEB_FOUND AND NOT ORVEX_SANITIZE)
    file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
    add_library(orvex-browser MODULE ${sources})
    set_target_properties(orvex-browser PROPERTIES PREFIX "")
    target_include_directories(orvex-browser PRIVATE ${CMAKE_SOURCE_DIR})
    target_link_libraries(orvex-browser PRIVATE PkgConfig::WEB)
    add_dependencies(${program} orvex-browser)
  endif()
endfunction()

# FOLDER/tests/*.cpp become the program FOLDER_tests; folders above the engine may use the stand-ins.
function(orvex_tests)
  get_property(folders GLOBAL PROPERTY ORVEX_FOLDERS)
  foreach(folder IN LISTS folders)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*/tests/*.cpp ${folder}/tests/*.cpp)
    if(sources)
      add_executable(${folder}_tests ${sources})
      if(folder MATCHES "^(engine|runtime)$")
        orvex_link(${folder}_tests ${folder})
      else()
        orvex_link(${folder}_tests ${folder} standins)
        add_dependencies(${folder}_tests orvex)  # which makes the texts that they play with
      endif()
      target_link_libraries(${folder}_tests PRIVATE GTest::gmock GTest::gtest_main)
      orvex_precompile(${folder}_tests ${folder})
      add_test(NAME ${folder} COMMAND ${folder}_tests --gtest_brief=1 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
      set_tests_properties(${folder} PROPERTIES TIMEOUT 600 ENVIRONMENT "${ORVEX_TEST_ENVIRONMENT}")
    endif()
  endforeach()
endfunction()

# The program itself has to do, without an error in its log, what a player does there.
function(orvex_plays script)
  add_test(NAME program COMMAND orvex --headless --do "${script}")
  set_tests_properties(program PROPERTIES TIMEOUT 600 ENVIRONMENT "${ORVEX_TEST_ENVIRONMENT}"
                       FAIL_REGULAR_EXPRESSION "error: ")
  add_test(NAME program_numbers COMMAND orvex --headless --do "wait soon")
  set_tests_properties(program_numbers PROPERTIES PASS_REGULAR_EXPRESSION "not a number: soon")
  add_test(NAME program_options COMMAND orvex --do "wait 1")
  set_tests_properties(program_options PROPERTIES PASS_REGULAR_EXPRESSION "need --headless")
endfunction()

function(orvex_benchmarks folder)
  file(GLOB sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  if(sources)
    add_executable(benchmarks ${sources})
    orvex_link(benchmarks standins)
    target_link_libraries(benchmarks PRIVATE benchmark::benchmark_main)
    target_precompile_headers(benchmarks REUSE_FROM precompiled)
  endif()
endfunction()

# The program itself makes the database of texts that is shipped with the game, whenever it or a text is new.
function(orvex_texts program folder)
  file(GLOB texts CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/texts/*.json)
  set_target_properties(${program} PROPERTIES LINK_DEPENDS "${texts}")
  add_custom_command(TARGET ${program} POST_BUILD VERBATIM COMMENT "Writing the texts' database"
                     COMMAND ${CMAKE_COMMAND} -E env ${ORVEX_SANITIZERS} $<TARGET_FILE:${program}> texts write)
endfunction()
