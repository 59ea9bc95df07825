#!/usr/bin/env bash
# Fuzzes one built target: tools/fuzz.sh NAME [SECONDS]
# New inputs are kept in build/corpus/NAME, crashing ones in build/crashes.
set -euo pipefail
cd "$(dirname "$0")/.."

name=$1
seconds=${2:-30}
program=build/sanitized/fuzz_$name
clean=build/sanitized/$name.clean
found=build/corpus/$name
mkdir -p "$found" build/crashes

seeds=()
for folder in fuzz/*/corpus/"$name" fuzz/*/*/corpus/"$name"; do
  if [[ -d $folder ]]; then seeds+=("$folder"); fi
done

# After a clean run, the same program would hardly find anything new. Skip it, so that ./check is fast when
# nothing has changed.
if [[ -z ${2:-} && $clean -nt $program && -z $(find "$found" "${seeds[@]}" -newer "$clean" -print -quit) ]]; then
  echo "$name: unchanged since its last clean run"
  exit 0
fi

export UBSAN_OPTIONS=print_stacktrace=1
if "$program" -max_total_time="$seconds" -timeout=20 -print_final_stats=1 \
  -artifact_prefix="build/crashes/$name-" "$found" "${seeds[@]}" >"build/logs/fuzz_$name.log" 2>&1; then
  touch "$clean"
  echo "$name: clean, $(sed -n 's/^stat::number_of_executed_units: *//p' "build/logs/fuzz_$name.log") runs"
else
  grep -E 'ERROR|SUMMARY|runtime error' "build/logs/fuzz_$name.log" || tail -n 20 "build/logs/fuzz_$name.log"
  input=$(sed -n 's/.*Test unit written to //p' "build/logs/fuzz_$name.log" | tail -n 1)
  echo "$name: FAILED; to see it again: $program $input"
  exit 1
fi
