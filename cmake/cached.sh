#!/usr/bin/env bash
# Runs a compiler command through the compiler cache, which all clones and build folders share.
export CCACHE_BASEDIR=${0%/cmake/*} CCACHE_NOHASHDIR=1
export CCACHE_DEPEND=1 # the compiler tells what it has read, so nothing is preprocessed twice
export CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1
if [[ " $* " != *" -emit-pch "* ]]; then exec ccache "${@//"$PWD/"/}"; fi

# Precompiled headers remember where they were made, so each build folder makes its own. What uses one is found
# in the cache by the sum of all that went into it.
"$@" || exit
while [[ $1 != -MF ]]; do shift; done
sed 's/^[^ ]*://; s/\\$//' "$2" | xargs cat | sha256sum >"${2%.d}.sum"
