# room(<name> [DIR <folder below src>] [PARTS <folders in it>] [USES <rooms>] [LIBS <public libraries>] [INNER <private libraries>]
#      [SHARES <how many parts of its tests run side by side>])
#
# One folder is one static library and, from its *_test.cpp, one test program <name>_test.
# A room's headers are seen through a folder that holds only a link to that room, so an include
# of a room that USES does not name fails to build.
# The property ROOMS lists all: for the client, its tests and the check of its views.
function(room name)
  cmake_parse_arguments(R "" "DIR;SHARES" "PARTS;USES;LIBS;INNER" ${ARGN})
  if(NOT R_DIR)
    set(R_DIR ${name})
  endif()
  set(here ${CMAKE_SOURCE_DIR}/src/${R_DIR})
  list(TRANSFORM R_PARTS PREPEND ${here}/)
  list(TRANSFORM R_PARTS APPEND /*.cpp)
  file(GLOB sources CONFIGURE_DEPENDS ${here}/*.cpp ${R_PARTS})
  set(tests ${sources})
  list(FILTER sources EXCLUDE REGEX "_test\\.cpp$")
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")

  set(window ${CMAKE_BINARY_DIR}/include/${name})
  cmake_path(GET R_DIR PARENT_PATH above)
  file(MAKE_DIRECTORY ${window}/${above})
  file(CREATE_LINK ${here} ${window}/${R_DIR} SYMBOLIC)

  add_library(${name} STATIC ${sources})
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
  target_include_directories(${name} PUBLIC ${window})
  compile_together(${name})
  set_property(GLOBAL APPEND PROPERTY ROOMS ${name})
  target_link_libraries(${name} PUBLIC ${R_USES} ${R_LIBS} fmt::fmt PRIVATE ${R_INNER})

  if(tests)
    add_executable(${name}_test ${tests})
    target_link_libraries(${name}_test PRIVATE ${name} ${R_INNER} GTest::gmock GTest::gtest_main)
    add_tests(${name} ${R_SHARES})
    if(TARGET lobby)  # from there on, tests play against the servers of this machine
      target_link_libraries(${name}_test PRIVATE standin_servers)
    endif()
  endif()
endfunction()

# devtools(<room>): what only developers use, from the room's folder of that name, as <room>_devtools. The room's tests
# have it; players' builds don't.
function(devtools name)
  file(GLOB sources CONFIGURE_DEPENDS devtools/*.cpp)
  add_library(${name}_devtools OBJECT EXCLUDE_FROM_ALL ${sources})
  compile_together(${name}_devtools)
  target_link_libraries(${name}_devtools PRIVATE ${name})
  target_link_libraries(${name}_test PRIVATE ${name}_devtools)
endfunction()

# For the sanitisers and ./play, several files are compiled in one go: that takes half as long. So no two files of a room may
# have a local name in common, which tools/twice_named finds.
option(TOGETHER "Compile several files in one go")
function(compile_together target)
  if(TOGETHER)
    set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_BATCH_SIZE 8)
    target_compile_options(${target} PRIVATE -Wno-subobject-linkage)
  endif()
endfunction()

add_library(test_start OBJECT cmake/test_start.cpp)

# Registers <name>_test, whole or in shares. A long one is cut, so that ./check ends soon.
function(add_tests name)
  compile_together(${name}_test)
  target_link_libraries(${name}_test PRIVATE test_start)
  if(NOT ARGN)
    add_test(NAME ${name} COMMAND ${name}_test)
    prepare_test(${name})
    return()
  endif()
  foreach(share RANGE 1 ${ARGN})
    add_test(NAME ${name}_${share} COMMAND ${name}_test)
    math(EXPR index "${share} - 1")
    prepare_test(${name}_${share} "GTEST_TOTAL_SHARDS=${ARGN}" "GTEST_SHARD_INDEX=${index}")
    set_tests_properties(${name}_${share} PROPERTIES COST ${ARGN}0)  # the long ones first
  endforeach()
endfunction()

# Without a screen, from the tree's top, and deaf to what libraries leak. The search for leaks only guesses where a loaded
# library keeps its threads' variables, and now and then crashes on a wrong guess: it finds them through the loader instead.
function(prepare_test name)
  set_tests_properties(${name} PROPERTIES
    TIMEOUT 1500
    WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
    ENVIRONMENT "${ARGN};SDL_VIDEODRIVER=offscreen;ASAN_OPTIONS=intercept_tls_get_addr=0;TSAN_OPTIONS=suppressions=${CMAKE_SOURCE_DIR}/cmake/tsan.supp;LSAN_OPTIONS=print_suppressions=0:suppressions=${CMAKE_SOURCE_DIR}/cmake/lsan.supp")
endfunction()
