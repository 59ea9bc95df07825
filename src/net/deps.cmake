# Boost 1.74 uses std::result_of otherwise, which C++20 removed and the phones' standard library lacks.
target_compile_definitions(${target} PUBLIC BOOST_ASIO_HAS_STD_INVOKE_RESULT)
find_package(CURL REQUIRED)
find_package(OpenSSL REQUIRED)
target_link_libraries(${target} PRIVATE CURL::libcurl OpenSSL::Crypto)
