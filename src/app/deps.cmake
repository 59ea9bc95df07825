# Phones load the client as a library. All of device/jni must be in it, as only Java calls that code.
if(TARGET device_jni AND CLIENT_LIBRARY)
  add_library(client_library SHARED EXCLUDE_FROM_ALL ${CMAKE_SOURCE_DIR}/src/app/main/client.cpp)
  set_target_properties(client_library PROPERTIES OUTPUT_NAME client)
  target_link_libraries(client_library PRIVATE app "$<LINK_LIBRARY:WHOLE_ARCHIVE,device_jni>")
endif()
