#!/usr/bin/env bash
# Starts the client in a desktop Java machine, as an Android application does by docs/phone.md. It plays a match, is
# paused, logged out and in again, and quits. Fails if one of these doesn't happen, or if errors are logged. With
# --built it compiles nothing of the client.
set -euo pipefail
cd "$(dirname "$0")/.."
source tools/lib.sh

work=$PWD/build/phone-application
java=$(dirname "$(dirname "$(readlink -f "$(command -v javac)")")")
classes=$work/classes

prepare() {
  if [[ ${1:-} != --built ]]; then
    build gcc client_library
    build release pack publish
  fi
  rm -rf "$work"
  mkdir -p "$classes" "$work/home"
  build/release/pack sample "$work/shipped"
  build/release/publish "$work/shipped"
  printf 'requestChannelAPIUrl: false\ndefaultLang: en\nsdkID: 1\n' >"$work/shipped/app.dat"
  find src/device/jni/java tests/phone/java -name '*.java' -exec \
    javac --release 17 -encoding UTF-8 -Xlint:all -Werror -d "$classes" {} +
  cc -shared -fPIC -Wall -Wextra -Werror -I"$java/include" -I"$java/include/linux" tests/phone/sdl_activity.c \
    -lSDL2 -o "$work/libactivity.so"
}

# Waits up to a minute for a line of the application that matches PATTERN, COUNT times.
await() {
  local pattern=$1 count=${2:-1} line
  while ((count > 0)); do
    if ! read -r -t 60 -u "${application[0]}" line; then
      say "The application never printed: $pattern" >&2
      return 1
    fi
    printf '%s\n' "$line" >>"$work/output.txt"
    if [[ $line =~ $pattern ]]; then count=$((count - 1)); fi
  done
}
tell() {
  say "$1" >&"${application[1]}"
}

prepare "$@" >"$work.log" 2>&1 || {
  tail -n 40 "$work.log"
  exit 1
}
# The game and the Java machine both handle crashes. libjsig passes those of Java code on to it, as Android does.
coproc application {
  exec env -u DISPLAY -u WAYLAND_DISPLAY SDL_VIDEODRIVER=offscreen HOME="$work/home" LANG=en_US \
    LD_PRELOAD="$java/lib/libjsig.so" "$java/bin/java" -cp "$classes" com.vantorel.phone.Phone \
    "$work/libactivity.so" "$PWD/build/gcc/libclient.so" "$work/shipped" screen=1 auto=1 matches=9 2>"$work/errors.txt"
}
# shellcheck disable=SC2154 # set by coproc
process=$application_PID
trap 'kill "$process" 2>/dev/null || true' EXIT
await 'sdk: sdkLogin'
await '^tick' 100
tell pause
sleep 1
tell resume
await '^tick' 100
tell logout
await 'sdk: sdkLogin'
await '^tick' 100
tell quit
await 'sdk: sdkUnInit'
wait "$process"
say "An application started the game, played, paused, logged out and in, and quit."
