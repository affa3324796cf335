# game_library(FOLDER USES ...): the sources of one folder as a library, with its tests and benchmarks.
# USES names folders and outside libraries. Sources and headers of folders that are not named stay out of
# reach, which keeps the layers in order: each library sees only the headers of what it uses.
#
# tests/FOLDER/*.cpp become the program FOLDER_tests, benchmarks/FOLDER/*.cpp the program FOLDER_benchmarks.
# Tests run in the root of the repository.
#
# TEST_PARTS N lets N processes share the tests of a folder that has many long ones.
#
# Most of a test file's compile time goes into headers and templates that its neighbours need too, so the
# compiler takes the test files of a folder four at a time. Two of them can't define the same name, not even in
# unnamed namespaces.

option(SWITCHER_JOIN_TESTS "Compile several test files at once" ON)

set(EXPOSED_HEADERS ${CMAKE_BINARY_DIR}/headers)

function(game_target_name folder result)
  string(REPLACE "/" "_" name ${folder})
  set(${result} ${name} PARENT_SCOPE)
endfunction()

# Whoever asks for the test "game" gets its parts, and it passes when they all do.
function(add_test_in_parts name count)
  math(EXPR last "${count} - 1")
  foreach(part RANGE ${last})
    add_test(NAME ${name}_part_${part} COMMAND ${name}_tests WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(${name}_part_${part} PROPERTIES FIXTURES_SETUP ${name}
                         ENVIRONMENT "GTEST_TOTAL_SHARDS=${count};GTEST_SHARD_INDEX=${part}")
  endforeach()
  add_test(NAME ${name} COMMAND ${CMAKE_COMMAND} -E true)
  set_tests_properties(${name} PROPERTIES FIXTURES_REQUIRED ${name})
endfunction()

function(game_library folder)
  cmake_parse_arguments(ARG "" "TEST_PARTS" "USES" ${ARGN})
  game_target_name(${folder} name)

  # Headers are included as "engine/base/Task.h". Links to the headers of each folder, without the folders
  # in it, let a library see just what it uses.
  file(REMOVE_RECURSE ${EXPOSED_HEADERS}/${name})
  file(MAKE_DIRECTORY ${EXPOSED_HEADERS}/${name}/${folder})
  file(GLOB headers CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/${folder}/*.h)
  foreach(header IN LISTS headers)
    file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${header} ${EXPOSED_HEADERS}/${name}/${header} SYMBOLIC)
  endforeach()

  set(uses)
  foreach(use IN LISTS ARG_USES)
    if(IS_DIRECTORY ${CMAKE_SOURCE_DIR}/${use})
      game_target_name(${use} use)
    endif()
    list(APPEND uses ${use})
  endforeach()

  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/Main.cpp$") # where a program begins
  if(sources)
    add_library(${name} STATIC ${sources})
    set(scope PUBLIC)
    use_precompiled(${name} common_headers)
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${name} ${scope} ${EXPOSED_HEADERS}/${name})
  target_link_libraries(${name} ${scope} ${uses})

  file(GLOB tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
  if(tests)
    add_executable(${name}_tests ${tests} ${CMAKE_SOURCE_DIR}/tests/Allocations.cpp)
    if(SWITCHER_SANITIZE MATCHES address)
      target_sources(${name}_tests PRIVATE ${CMAKE_SOURCE_DIR}/tests/KeepLibraries.cpp)
    endif()
    target_include_directories(${name}_tests PRIVATE ${CMAKE_SOURCE_DIR}/tests)
    target_link_libraries(${name}_tests PRIVATE ${name} GTest::gmock GTest::gtest_main)
    set_target_properties(${name}_tests PROPERTIES UNITY_BUILD ${SWITCHER_JOIN_TESTS} UNITY_BUILD_BATCH_SIZE 4)
    use_precompiled(${name}_tests common_test_headers)
    if(TARGET engine_stage) # whatever shows something reads content/
      add_dependencies(${name}_tests content)
    endif()
    if(ARG_TEST_PARTS)
      add_test_in_parts(${name} ${ARG_TEST_PARTS})
    else()
      add_test(NAME ${name} COMMAND ${name}_tests WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    endif()
  endif()

  file(GLOB benchmarks CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/benchmarks/${folder}/*.cpp)
  if(benchmarks)
    add_executable(${name}_benchmarks ${benchmarks})
    target_include_directories(${name}_benchmarks PRIVATE ${CMAKE_SOURCE_DIR}/benchmarks ${CMAKE_SOURCE_DIR}/tests)
    target_link_libraries(${name}_benchmarks PRIVATE ${name} benchmark::benchmark_main)
    use_precompiled(${name}_benchmarks common_headers)
    # Times under a sanitizer say nothing.
    if(SWITCHER_SANITIZE)
      set_target_properties(${name}_benchmarks PROPERTIES EXCLUDE_FROM_ALL ON)
    endif()
  endif()
endfunction()
