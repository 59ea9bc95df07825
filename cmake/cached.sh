#!/usr/bin/env bash
# Runs a compiler command through the compiler cache, which all clones and build folders share.
root=${0%/cmake/*}
export CCACHE_BASEDIR=$root CCACHE_NOHASHDIR=1
export CCACHE_DEPEND=1 # the compiler tells what it has read, so nothing is preprocessed twice
export CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1
if [[ " $* " != *" -emit-pch "* ]]; then
  command=("${@//"$PWD/"/}")
  source=${command[-1]}
  if [[ $source == */Unity/unity_* ]]; then
    # CMake names the files that are compiled as one by their full paths, which no other clone has.
    command[-1]=${source/unity_/shared_}
    sed "s|\"$root/src/|\"|; s|\"$root/tests/|\"tests/|" "$source" >"${command[-1]}" || exit
  fi
  exec ccache "${command[@]}"
fi

# Precompiled headers remember where they were made, so each build folder makes its own. What uses one is found
# in the cache by the sum of all that went into it.
"$@" || exit
while [[ $1 != -MF ]]; do shift; done
sed 's/^[^ ]*://; s/\\$//' "$2" | xargs cat | sha256sum >"${2%.d}.sum"
