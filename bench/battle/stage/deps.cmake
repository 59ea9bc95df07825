target_link_libraries(${target} PRIVATE GTest::gmock)
