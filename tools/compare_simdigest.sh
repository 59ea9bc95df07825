#!/usr/bin/env bash
# Fails unless the simulation computes the same bits with every compiler, optimisation level and processor.
# With --own-builds it only makes the builds that are used for nothing else.
set -uo pipefail
cd "$(dirname "$0")/.." || exit 1
source tools/lib.sh
source tools/arm.sh
mkdir -p build

# digest NAME LEVEL OPTION...: builds the program simdigest and writes its output to
# build/simdigest-NAME.txt.
digest() {
  local name=$1 level=$2 run=()
  local folder=build/simdigest-$name
  shift 2
  if [[ $name == arm* ]]; then run=("${arm_emulator[@]}"); fi
  if ! { cmake -G Ninja -S . -B "$folder" -DCLIENT_LAYER=digest -DCMAKE_UNITY_BUILD=ON -DCMAKE_BUILD_TYPE=Digest \
    -DCMAKE_CXX_FLAGS_DIGEST="$level" "$@" &&
    cmake --build "$folder" --target simdigest --parallel "${BUILD_JOBS:-$(nproc)}"; } >"$folder.log" 2>&1; then
    tail -n 40 "$folder.log"
    say "simdigest does not build as $name; the whole output is in $folder.log."
    return 1
  fi
  if ! "${run[@]}" "$folder/simdigest" >"$folder.txt"; then
    say "simdigest fails as $name."
    return 1
  fi
}

# preset_digest NAME PRESET: does the same with a build that the project has anyway.
preset_digest() {
  if ! build "$2" simdigest >"build/simdigest-$1.log" 2>&1 || ! "build/$2/simdigest" >"build/simdigest-$1.txt"; then
    say "simdigest does not build or run as $1; see build/simdigest-$1.log."
    return 1
  fi
}

digest gcc-O3 -O3 -DCMAKE_C_COMPILER=gcc -DCMAKE_CXX_COMPILER=g++ || exit 1
prepare_arm >build/simdigest-arm-libraries.log 2>&1 || {
  tail -n 20 build/simdigest-arm-libraries.log
  exit 1
}
digest arm-gcc-O3 -O3 "${arm_settings[@]}" || exit 1
# ./check calls this script with --own-builds while it makes the other three builds for its tests.
if [[ ${1:-} == --own-builds ]]; then exit 0; fi
preset_digest clang-O3 release || exit 1
preset_digest phone-O0 phone || exit 1
preset_digest gcc-O0 gcc || exit 1

differences=0
for name in gcc-O3 phone-O0 clang-O3 arm-gcc-O3; do
  if ! lines=$(diff build/simdigest-gcc-O0.txt "build/simdigest-$name.txt"); then
    differences=1
    say "The simulation computes other results as $name (>) than as gcc-O0 (<):" "$lines"
  fi
done
if ((differences)); then exit 1; fi
say "The simulation computes the same results in all builds:"
cat build/simdigest-gcc-O0.txt
