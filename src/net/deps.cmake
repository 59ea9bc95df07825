find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(utf8cpp REQUIRED)
target_link_libraries(${target} PRIVATE CURL::libcurl OpenSSL::Crypto utf8::cpp)
