set(CMAKE_CXX_STANDARD 23)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_POSITION_INDEPENDENT_CODE OFF)

option(SANITIZE "Check addresses and undefined behaviour while running" OFF)

option(VARIABLES "Let the debugger show variables: a third more to compile and link" OFF)
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g1")
if(VARIABLES)
    set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g")
endif()
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1")

add_compile_options(-Wall -Wextra -Wno-unused-parameter -Wno-missing-field-initializers -Wno-deprecated-declarations)
if(NOT CMAKE_BUILD_TYPE STREQUAL Release) # players may have a newer compiler with more warnings
    set(CMAKE_COMPILE_WARNING_AS_ERROR ON)
endif()
add_link_options(-fuse-ld=lld -Wl,--as-needed) # links only the libraries that a program uses
if(SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
endif()

# ccache can store precompiled headers only without their time stamp and with these relaxed checks. Files that change
# while they are compiled must not get into the cache.
find_program(CCACHE ccache)
if(CCACHE)
    add_compile_options("SHELL:-Xclang -fno-pch-timestamp")
    set(CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_DEPEND=1 CCACHE_INODECACHE=1 CCACHE_NOHASHDIR=1 CCACHE_BASEDIR=${CMAKE_SOURCE_DIR}
        CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()
