#!/usr/bin/env bash
# Builds the client for the phones' processor and writes build/arm/client, which runs it in an emulator here.
# The libraries for that processor are only unpacked below build/arm; nothing is installed.
set -euo pipefail
cd "$(dirname "$0")/.."
source tools/lib.sh

here=$PWD/build/arm
root=$here/root
triple=aarch64-linux-gnu

# The packages with all that they need.
fetch_libraries() {
  local libraries=(libstdc++6 libluajit-5.1-dev libcurl4-openssl-dev libssl-dev zlib1g-dev
    lua-{cjson,lpeg,socket}-dev lib{bullet,lzma,pugixml,yaml-cpp,zip}-dev)
  if [[ -f $root/complete && $(<"$root/complete") == "${libraries[*]}" ]]; then return 0; fi
  if ! dpkg --print-foreign-architectures | grep -qx arm64; then
    as_root dpkg --add-architecture arm64
    as_root apt-get update
  fi
  rm -rf "$root" "$here/packages"
  mkdir -p "$root" "$here/packages"
  local wanted
  mapfile -t wanted < <(apt-cache depends --recurse --no-recommends --no-suggests --no-conflicts --no-breaks \
    --no-replaces --no-enhances "${libraries[@]/%/:arm64}" |
    grep -E '^[^ ]+:arm64$' | sort -u)
  (cd "$here/packages" && apt-get download "${wanted[@]}")
  local package
  for package in "$here"/packages/*.deb; do dpkg -x "$package" "$root"; done
  printf '%s\n' "${libraries[*]}" >"$root/complete"
}

# A folder of the libraries' own headers, without those of the system around them.
link_headers() {
  mkdir -p "$here/include/openssl"
  ln -sfn /usr/include/boost /usr/include/rapidjson "$here/include"
  ln -sfn "$root"/usr/include/{zlib.h,zconf.h,zip.h,zipconf.h,lzma.h,lzma,pugixml.hpp,pugiconfig.hpp,yaml-cpp} \
    "$here/include"
  ln -sfn "$root/usr/include/$triple/curl" "$here/include"
  ln -sfn "$root"/usr/include/openssl/* "$root/usr/include/$triple"/openssl/* "$here/include/openssl"
}

fetch_libraries
link_headers
libraries=$root/usr/lib/$triple
settings=(-DCMAKE_SYSTEM_NAME=Linux -DCMAKE_SYSTEM_PROCESSOR=aarch64 -DCMAKE_BUILD_TYPE=Release
  -DCMAKE_C_COMPILER=$triple-gcc -DCMAKE_CXX_COMPILER=$triple-g++ "-DCMAKE_CXX_FLAGS=-isystem $here/include"
  "-DCMAKE_EXE_LINKER_FLAGS=-Wl,-rpath-link,$libraries:$root/lib/$triple"
  -DCMAKE_DISABLE_FIND_PACKAGE_GTest=ON -DCMAKE_DISABLE_FIND_PACKAGE_benchmark=ON
  "-DCURL_NO_CURL_CMAKE=ON" "-DCURL_INCLUDE_DIR=$here/include" "-DCURL_LIBRARY=$libraries/libcurl.so"
  "-DOPENSSL_INCLUDE_DIR=$here/include" "-DOPENSSL_CRYPTO_LIBRARY=$libraries/libcrypto.so"
  "-DOPENSSL_SSL_LIBRARY=$libraries/libssl.so"
  "-DZLIB_INCLUDE_DIR=$here/include" "-DZLIB_LIBRARY=$root/lib/$triple/libz.so.1" -DLUAJIT_INCLUDE=/usr/include/luajit-2.1
  -Dutf8cpp_DIR=/usr/lib/x86_64-linux-gnu/cmake/utf8cpp)
for library in luajit-5.1 lua5.1-{lpeg,cjson,socket,mime} pugixml yaml-cpp zip BulletDynamics BulletCollision LinearMath; do
  settings+=("-DFOUND_$library=$libraries/lib$library.so")
done
settings+=("-DFOUND_lzma=$root/lib/$triple/liblzma.so.5")
cmake -G Ninja -S . -B "$here/build" "${settings[@]}"
cmake --build "$here/build" --target client --parallel "${BUILD_JOBS:-$(nproc)}"

cat >"$here/client" <<END
#!/bin/sh
exec qemu-aarch64 -L "$root" "$here/build/client" "\$@"
END
chmod +x "$here/client"
