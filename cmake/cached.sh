#!/usr/bin/env bash
# Runs a compiler command through ccache. All clones and build folders share one cache.
root=${0%/cmake/*}
export CCACHE_BASEDIR=$root CCACHE_NOHASHDIR=1
export CCACHE_DEPEND=1 # the compiler lists the files that it has read, so ccache needn't run the preprocessor
export CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1
if [[ " $* " != *" -emit-pch "* ]]; then
  command=("${@//"$PWD/"/}")
  source=${command[-1]}
  if [[ $source == */Unity/unity_* ]]; then
    # CMake merges source files into one that includes them by their full paths. Shorten these paths: they
    # differ in each clone, so other clones couldn't use the cached result.
    command[-1]=${source/unity_/shared_}
    sed "s|\"$root/src/|\"|; s|\"$root/tests/|\"tests/|" "$source" >"${command[-1]}" || exit
  fi
  exec ccache "${command[@]}"
fi

# A precompiled header contains the path of its folder, so each build folder compiles its own, without
# ccache. The checksum of everything in the header is written beside it. By this, ccache recognises files
# that use the same header.
"$@" || exit
while [[ $1 != -MF ]]; do shift; done
sed 's/^[^ ]*://; s/\\$//' "$2" | xargs cat | sha256sum >"${2%.d}.sum"
