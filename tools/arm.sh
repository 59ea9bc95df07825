# shellcheck shell=bash
# Prepares builds for the phones' processor. Source it after lib.sh and call prepare_arm, which downloads the
# libraries and sets two variables: arm_settings has the options for cmake, arm_emulator the command that runs such
# a program on this machine. The libraries are only unpacked below build/arm; nothing is installed.

arm_folder=$PWD/build/arm
arm_root=$arm_folder/root
arm_triple=aarch64-linux-gnu

fetch_libraries() {
  local libraries=(libstdc++6 libluajit-5.1-dev libcurl4-openssl-dev libssl-dev zlib1g-dev
    lua-{cjson,lpeg,socket}-dev lib{freetype,gumbo,harfbuzz,litehtml,unibreak}-dev
    lib{bullet,egl,gles,lzma,openal,png,pugixml,sdl2,sndfile1,turbojpeg0,yaml-cpp,zip}-dev)
  if [[ -f $arm_root/complete && $(<"$arm_root/complete") == "${libraries[*]}" ]]; then return 0; fi
  local added=false good=true
  if ! dpkg --print-foreign-architectures | grep -qx arm64; then
    added=true
    if ! as_root dpkg --add-architecture arm64 || ! as_root apt-get update; then good=false; fi
  fi
  if $good && ! unpack_libraries "${libraries[@]/%/:arm64}"; then good=false; fi
  # Remove the architecture again. Otherwise every later update of the package lists would include arm64.
  if $added; then
    as_root dpkg --remove-architecture arm64
    as_root apt-get update
  fi
  if ! $good; then return 1; fi
  printf '%s\n' "${libraries[*]}" >"$arm_root/complete"
}

# Downloads the packages and everything that they need, and unpacks them.
unpack_libraries() {
  rm -rf "$arm_root" "$arm_folder/packages"
  mkdir -p "$arm_root" "$arm_folder/packages"
  local wanted
  mapfile -t wanted < <(apt-cache depends --recurse --no-recommends --no-suggests --no-conflicts --no-breaks \
    --no-replaces --no-enhances "$@" |
    grep -E '^[^ ]+:arm64$' | sort -u)
  (cd "$arm_folder/packages" && apt-get download "${wanted[@]}") || return 1
  local package
  for package in "$arm_folder"/packages/*.deb; do dpkg -x "$package" "$arm_root" || return 1; done
}

# Collects the headers of these libraries in one folder. The rest of arm_root's headers must not be used:
# the compiler has its own.
link_headers() {
  mkdir -p "$arm_folder"/include/{openssl,SDL2}
  ln -sfn /usr/include/boost /usr/include/fast_float /usr/include/rapidjson "$arm_folder/include"
  ln -sfn "$arm_root"/usr/include/{zlib.h,zconf.h,zip.h,zipconf.h,lzma.h,lzma,pugixml.hpp,pugiconfig.hpp,yaml-cpp} \
    "$arm_folder/include"
  ln -sfn "$arm_root"/usr/include/{EGL,GLES3,KHR,png.h,pngconf.h,pnglibconf.h,turbojpeg.h} "$arm_folder/include"
  ln -sfn "$arm_root"/usr/include/{AL,X11,sndfile.h} "$arm_folder/include"
  ln -sfn "$arm_root"/usr/include/SDL2/* "$arm_root/usr/include/$arm_triple"/SDL2/* "$arm_folder/include/SDL2"
  ln -sfn "$arm_root"/usr/include/{freetype2,harfbuzz,linebreak.h,litehtml} "$arm_folder/include"
  ln -sfn "$arm_root/usr/include/$arm_triple/curl" "$arm_folder/include"
  ln -sfn "$arm_root"/usr/include/openssl/* "$arm_root/usr/include/$arm_triple"/openssl/* "$arm_folder/include/openssl"
}

prepare_arm() {
  fetch_libraries || return 1
  link_headers
  local lib=$arm_root/usr/lib/$arm_triple
  arm_settings=(-DCMAKE_SYSTEM_NAME=Linux -DCMAKE_SYSTEM_PROCESSOR=aarch64
    -DCMAKE_C_COMPILER=aarch64-linux-gnu-gcc -DCMAKE_CXX_COMPILER=aarch64-linux-gnu-g++
    "-DCMAKE_CXX_FLAGS=-isystem $arm_folder/include"
    "-DCMAKE_EXE_LINKER_FLAGS=-Wl,-rpath-link,$lib:$lib/pulseaudio:$arm_root/lib/$arm_triple"
    -DCMAKE_DISABLE_FIND_PACKAGE_GTest=ON -DCMAKE_DISABLE_FIND_PACKAGE_benchmark=ON
    "-DCURL_NO_CURL_CMAKE=ON" "-DCURL_INCLUDE_DIR=$arm_folder/include" "-DCURL_LIBRARY=$lib/libcurl.so"
    "-DOPENSSL_INCLUDE_DIR=$arm_folder/include" "-DOPENSSL_CRYPTO_LIBRARY=$lib/libcrypto.so"
    "-DOPENSSL_SSL_LIBRARY=$lib/libssl.so"
    "-DZLIB_INCLUDE_DIR=$arm_folder/include" "-DZLIB_LIBRARY=$arm_root/lib/$arm_triple/libz.so.1"
    "-DPNG_PNG_INCLUDE_DIR=$arm_folder/include" "-DPNG_LIBRARY=$lib/libpng16.so"
    "-DFREETYPE_INCLUDE=$arm_folder/include/freetype2" "-DHARFBUZZ_INCLUDE=$arm_folder/include/harfbuzz"
    -DLUAJIT_INCLUDE=/usr/include/luajit-2.1 -Dutf8cpp_DIR=/usr/lib/x86_64-linux-gnu/cmake/utf8cpp)
  local library
  for library in luajit-5.1 lua5.1-{lpeg,cjson,socket,mime} pugixml yaml-cpp zip EGL GLESv2 turbojpeg \
    BulletDynamics BulletCollision LinearMath freetype gumbo harfbuzz litehtml openal sndfile SDL2 X11; do
    arm_settings+=("-DFOUND_$library=$lib/lib$library.so")
  done
  arm_settings+=("-DFOUND_unibreak=$arm_root/usr/lib/libunibreak.so")
  arm_settings+=("-DFOUND_lzma=$arm_root/lib/$arm_triple/liblzma.so.5")
  # shellcheck disable=SC2034 # used by the scripts that source this file
  arm_emulator=(qemu-aarch64 -L "$arm_root")
}
