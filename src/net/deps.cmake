find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
target_link_libraries(${target} PRIVATE CURL::libcurl OpenSSL::Crypto)
