# shellcheck shell=bash
# What ./check, ./play and ./measure share: say, install, build. Sourced from the project's root.

say() {
  printf '%s\n' "$*"
}

as_root() {
  if [[ $(id -u) == 0 ]]; then
    "$@"
  elif command -v sudo >/dev/null; then
    sudo "$@"
  else
    say "Installing packages needs root or sudo." >&2
    return 1
  fi
}

# Names the packages of tools/packages.txt that this machine lacks; with "play" only those that playing needs.
missing_packages() {
  local package command wanted=()
  while read -r package command; do
    if [[ $package == '#--' && ${1:-} == play ]]; then break; fi
    if [[ -z $package || $package == \#* ]]; then continue; fi
    if [[ -n $command ]] && command -v "$command" >/dev/null; then continue; fi
    wanted+=("$package")
  done <tools/packages.txt
  # shellcheck disable=SC2016 # dpkg-query fills the fields in
  dpkg-query -W -f='${db:Status-Status} ${Package}\n' "${wanted[@]}" 2>/dev/null |
    sed -n 's/^installed //p' | sort -u |
    comm -13 - <(printf '%s\n' "${wanted[@]}" | sort -u)
}

install_missing() {
  local missing
  mapfile -t missing < <(missing_packages "$@")
  if [[ ${#missing[@]} == 0 ]]; then return 0; fi
  say "Installing ${missing[*]}"
  mkdir -p build/logs
  if ! { as_root apt-get update &&
    as_root env DEBIAN_FRONTEND=noninteractive apt-get -o DPkg::Lock::Timeout=600 \
      install -y --no-install-recommends "${missing[@]}"; } >build/logs/install.log 2>&1; then
    tail -n 20 build/logs/install.log
    say "The packages could not be installed; the whole output is in build/logs/install.log."
    return 1
  fi
}

# play_alone CONTENT-FOLDER PACKED-FOLDER [NAME=VALUE...]: one client, without any server.
play_alone() {
  build/release/pack "$1" "$2" && build/release/publish "$2" >/dev/null &&
    printf 'requestChannelAPIUrl: false\ndefaultLang: en\n' >"$2/app.dat" &&
    build/release/client "${@:2}"
}

# build PRESET [TARGET...]: everything when no target is named.
build() {
  local preset=$1
  shift
  cmake --preset "$preset" &&
    cmake --build --preset "$preset" --parallel "${BUILD_JOBS:-$(nproc)}" ${1:+--target "$@"}
}
