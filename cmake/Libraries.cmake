find_package(PkgConfig REQUIRED)
find_package(Threads REQUIRED)
find_package(Protobuf REQUIRED)
find_package(OpenSSL REQUIRED)
find_package(ICU REQUIRED COMPONENTS uc i18n data)
find_package(CURL REQUIRED)
find_package(fmt REQUIRED)
find_package(spdlog REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)
find_package(SQLite3 REQUIRED)
pkg_check_modules(PACKAGES REQUIRED IMPORTED_TARGET
    sdl2 SDL2_mixer SDL2_image x11 cairo pangocairo librsvg-2.0 pugixml)

add_library(libraries INTERFACE)
target_include_directories(libraries INTERFACE ${CMAKE_SOURCE_DIR})
target_compile_definitions(libraries INTERFACE BOOST_JSON_NO_LIB BOOST_ERROR_CODE_HEADER_ONLY
    GTEST_HAS_PTHREAD=1)
target_link_libraries(libraries INTERFACE PkgConfig::PACKAGES protobuf::libprotobuf OpenSSL::Crypto OpenSSL::SSL
    ICU::uc ICU::i18n ICU::data CURL::libcurl fmt::fmt spdlog::spdlog boost_json Threads::Threads)
