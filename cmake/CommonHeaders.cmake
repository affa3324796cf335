# Most of a file's compile time goes into headers that nearly all files include. A build with SWITCHER_PRECOMPILE
# compiles these once, and takes half as long. A compiler cache can't serve such a build, so this is for those that
# begin with an empty one.

option(SWITCHER_PRECOMPILE "Compile common headers once, and do without a compiler cache" OFF)

set(OWN_HEADERS
    engine/base/Container.h engine/base/Errors.h engine/base/FrameClock.h engine/base/Json.h engine/base/Record.h
    engine/stage/ComponentType.h engine/stage/Object.h engine/stage/Sprite.h engine/stage/SpriteRenderer.h
    engine/stage/Text.h engine/stage/interface/Controls.h engine/stage/motion/Clip.h
    core/Random.h core/audio/AudioService.h switcher/board/LevelData.h)
foreach(header IN LISTS OWN_HEADERS)
  if(NOT EXISTS ${CMAKE_SOURCE_DIR}/${header})
    message(FATAL_ERROR "${header} is one of the common headers, but not there")
  endif()
endforeach()

function(precompile_headers name)
  file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/Empty.cpp CONTENT "")
  add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/Empty.cpp)
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
  target_precompile_headers(${name} PRIVATE
    <algorithm> <array> <chrono> <cmath> <deque> <filesystem> <functional> <map> <memory> <numeric> <optional>
    <random> <ranges> <set> <span> <string> <unordered_map> <utility> <variant> <vector> <boost/describe.hpp>
    ${OWN_HEADERS} ${ARGN})
endfunction()

if(SWITCHER_PRECOMPILE)
  unset(CMAKE_CXX_COMPILER_LAUNCHER)
  add_compile_options(-pthread) # whoever shares compiled headers must agree on it
  precompile_headers(common_headers)
  precompile_headers(common_test_headers <gmock/gmock.h> <gtest/gtest.h>)
  target_link_libraries(common_test_headers PRIVATE GTest::gmock)
endif()

function(use_precompiled target headers)
  if(SWITCHER_PRECOMPILE)
    target_precompile_headers(${target} REUSE_FROM ${headers})
  endif()
endfunction()
