# The build for players: what it is told, and the folder that it is shipped in.
option(SECURE_SERVERS "For players: every server through wss and https, and nothing make-believe")
set(CONTENT_SERVER "" CACHE STRING "Where updates are published: https://host/folder/; empty: on this machine")
set(LOG_SERVER "" CACHE STRING "Where logs are sent in: https://host, to port 18091 unless it names one; empty: nowhere")

# Only main.cpp knows: all else is the same in every build.
set_target_properties(cardroom PROPERTIES SECURE_SERVERS ${SECURE_SERVERS})
set_property(SOURCE main.cpp PROPERTY COMPILE_DEFINITIONS SECURE_SERVERS=$<BOOL:$<TARGET_PROPERTY:SECURE_SERVERS>>
  CONTENT_SERVER="${CONTENT_SERVER}" LOG_SERVER="${LOG_SERVER}")

if(SECURE_SERVERS)
  set(servers assets/lua_table/server_ip/server_ip.txt)
  set(key assets/resources/deviceVerify.txt)
  set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${servers} ${CMAKE_SOURCE_DIR}/${key})
  if(NOT CONTENT_SERVER)
    message(WARNING "SECURE_SERVERS needs a CONTENT_SERVER: once there is an update, this client will not start any more")
  endif()
  file(READ ${CMAKE_SOURCE_DIR}/${servers} text)
  if(text MATCHES "//127\\.0\\.0\\.1")
    message(WARNING "${servers} still names the log-in server of development: this client will log in at 127.0.0.1")
  endif()
  file(READ ${CMAKE_SOURCE_DIR}/${key} text)
  if(text MATCHES "<Modulus>rK1wvo3GWWBQsj6UjsBmUHOp")
    message(WARNING "${key} is still the key of development: real servers will turn this client's devices away")
  endif()
endif()

install(TARGETS cardroom DESTINATION cardroom)
install(DIRECTORY ${CMAKE_BINARY_DIR}/content/packaged DESTINATION cardroom)
install(DIRECTORY ${CMAKE_SOURCE_DIR}/assets/resources DESTINATION cardroom/assets)

# For the tests, the same program as players have it.
get_target_property(sources cardroom SOURCES)
get_target_property(rooms cardroom LINK_LIBRARIES)
add_executable(cardroom_for_players ${sources})
target_link_libraries(cardroom_for_players PRIVATE ${rooms})
set_target_properties(cardroom_for_players PROPERTIES SECURE_SERVERS ON)
add_executable(installed_test installed_test.cpp)
target_compile_definitions(installed_test PRIVATE CLIENT="$<TARGET_FILE:cardroom_for_players>"
  CONTENT="${CMAKE_BINARY_DIR}/content" INSTALL="${CMAKE_COMMAND} --install ${CMAKE_CURRENT_BINARY_DIR}")
target_link_libraries(installed_test PRIVATE boot melds standin_servers GTest::gmock GTest::gtest_main)
add_dependencies(installed_test cardroom cardroom_for_players content)
add_tests(installed)
