# The folder that the game reads stands beside its programs: data files as they are in content/, pictures as
# atlases, and typefaces. The target "content" brings it up to date.

set(CONTENT ${CMAKE_BINARY_DIR}/content)
set(SWITCHER_PICTURE_DENSITY 1 CACHE STRING "Pixels of a picture for each pixel of a screen that is 1080 wide")

file(GLOB folders CONFIGURE_DEPENDS LIST_DIRECTORIES true ${CMAKE_SOURCE_DIR}/content/*)
file(MAKE_DIRECTORY ${CONTENT}/pictures)
foreach(folder IN LISTS folders)
  get_filename_component(name ${folder} NAME)
  if(NOT name MATCHES "^(fonts|pictures|sounds|instruments)$")
    file(CREATE_LINK ${folder} ${CONTENT}/${name} SYMBOLIC)
  endif()
endforeach()

# Typefaces come from Debian's packages.
find_file(ROUND_FONT Quicksand-Bold.ttf PATHS /usr/share/fonts/truetype/quicksand REQUIRED NO_DEFAULT_PATH)
find_file(MORE_LETTERS_FONT DejaVuSans-Bold.ttf PATHS /usr/share/fonts/truetype/dejavu REQUIRED NO_DEFAULT_PATH)
configure_file(${ROUND_FONT} ${CONTENT}/fonts/round.ttf COPYONLY)
configure_file(${MORE_LETTERS_FONT} ${CONTENT}/fonts/more-letters.ttf COPYONLY)

game_library(tools/bake USES engine/stage)
add_executable(bake-pictures ${CMAKE_SOURCE_DIR}/tools/BakePictures.cpp)
target_link_libraries(bake-pictures PRIVATE tools_bake)

# A change of the engine links the tool anew but draws no picture again.
file(GLOB_RECURSE pictures CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/pictures/*.svg)
add_custom_command(
  OUTPUT ${CONTENT}/pictures/index.json
  COMMAND bake-pictures ${CMAKE_SOURCE_DIR}/content/pictures ${CONTENT}/pictures ${SWITCHER_PICTURE_DENSITY}
  DEPENDS ${pictures} ${CMAKE_SOURCE_DIR}/tools/bake/Pictures.cpp
  VERBATIM)

# Common letters, so that the game draws only rare ones.
add_executable(bake-letters ${CMAKE_SOURCE_DIR}/tools/BakeLetters.cpp)
target_link_libraries(bake-letters PRIVATE tools_bake)
add_custom_command(
  OUTPUT ${CONTENT}/fonts/round.letters
  COMMAND bake-letters ${CONTENT}/fonts/round.ttf ${CONTENT}/fonts/round.letters
  DEPENDS ${ROUND_FONT} ${CMAKE_SOURCE_DIR}/tools/bake/Letters.cpp ${CMAKE_SOURCE_DIR}/engine/stage/Typeface.cpp
          ${CMAKE_SOURCE_DIR}/engine/stage/DistanceField.cpp
  VERBATIM)

add_executable(bake-sound ${CMAKE_SOURCE_DIR}/tools/BakeSound.cpp)
target_link_libraries(bake-sound PRIVATE engine_stage_sound)
file(GLOB_RECURSE sounds CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/content/sounds
     ${CMAKE_SOURCE_DIR}/content/sounds/*.json)
file(GLOB instruments CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/content/instruments/*.json)
set(cooked)
foreach(sound IN LISTS sounds)
  string(REGEX REPLACE "\\.json$" "" name ${sound})
  add_custom_command(
    OUTPUT ${CONTENT}/sounds/${name}.wav
    COMMAND bake-sound ${CMAKE_SOURCE_DIR}/content ${name} ${CONTENT}/sounds/${name}.wav
    DEPENDS ${CMAKE_SOURCE_DIR}/content/sounds/${sound} ${instruments}
            ${CMAKE_SOURCE_DIR}/engine/stage/sound/SoundRecipe.cpp
    VERBATIM)
  list(APPEND cooked ${CONTENT}/sounds/${name}.wav)
endforeach()

add_custom_target(content ALL DEPENDS ${CONTENT}/pictures/index.json ${CONTENT}/fonts/round.letters ${cooked})
