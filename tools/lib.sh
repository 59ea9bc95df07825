# shellcheck shell=bash
# Functions that ./check, ./play and ./measure share: printing, installing and building. Source it in the
# project's root.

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

# missing_packages [SECTION]: prints the packages of tools/packages.txt that this machine lacks, up to the end of
# that section.
missing_packages() {
  local package command section='' wanted=()
  while read -r package command; do
    if [[ $package == '#--' ]]; then
      if [[ -n $section && $section == "${1:-}" ]]; then break; fi
      section=${command%%:*}
    fi
    if [[ -z $package || $package == \#* ]]; then continue; fi
    if [[ -n $command ]] && command -v "$command" >/dev/null; then continue; fi
    wanted+=("$package")
  done <tools/packages.txt
  # shellcheck disable=SC2016 # dpkg-query replaces ${...} itself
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

# Installs what ./play needs. On a new machine this takes a while, so most of the simulation compiles meanwhile: as
# much as eight processors can until then.
install_for_play() {
  local installing log=build/logs/battle.log
  if [[ -z $(missing_packages play) ]]; then return 0; fi
  install_missing battle || return 1
  install_missing play &
  installing=$!
  # The build of the whole client tells what goes wrong here.
  if cmake --preset release -DCLIENT_LAYER=battle/combat >"$log" 2>&1; then
    nice cmake --build --preset release --parallel "${BUILD_JOBS:-$(nproc)}" --target battle_combat >>"$log" 2>&1 || true
  fi
  wait "$installing"
}

# Prints the languages for which a content folder has texts. Either folder may be missing.
languages_of() {
  find -L "$1/Resources/Loc" "$1/config/locales" -mindepth 1 -maxdepth 1 -printf '%f\n' 2>/dev/null | sort -u || true
}

# play_alone CONTENT-FOLDER PACKED-FOLDER [NAME=VALUE...]: starts one client without any server. The client
# uses this machine's language if the content has texts for it.
play_alone() {
  local languages default
  languages=$(languages_of "$1")
  default=$(grep -x en <<<"$languages" || head -n 1 <<<"$languages")
  languages=$(paste -sd, <<<"$languages")
  # The client stores the language of its first start in its preferences. So use other preferences for each
  # language and choice of languages.
  local -x XDG_CONFIG_HOME=$PWD/build/preferences/${LC_ALL:-${LC_MESSAGES:-${LANG:-C}}}/$languages
  build/release/pack "$1" "$2" && build/release/publish "$2" >/dev/null &&
    printf 'requestChannelAPIUrl: false\ndefaultLang: "%s"\nlanguages: [%s]\n' "${default:-en}" "$languages" >"$2/app.dat" &&
    build/release/client "${@:2}"
}

# build PRESET [TARGET...]: builds these targets, or everything if none is named.
build() {
  local preset=$1
  shift
  cmake --preset "$preset" &&
    cmake --build --preset "$preset" --parallel "${BUILD_JOBS:-$(nproc)}" ${1:+--target "$@"}
}
