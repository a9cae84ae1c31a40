# Sourced by ./play and ./check: installs the packages that are missing and offers build().
set -euo pipefail
export LC_ALL=C.UTF-8  # without it Java can't read a path with letters beyond English
cd "$(dirname "${BASH_SOURCE[0]}")/.."

say() { printf '\033[1m== %s\033[0m\n' "$*"; }
give_up() { printf '%s\n' "$*" >&2; exit 1; }

packages=(build-essential cmake ninja-build ccache mold pkg-config protobuf-compiler libprotobuf-dev
    libsdl2-dev libsdl2-image-dev libsdl2-ttf-dev libsdl2-mixer-dev libgles2-mesa-dev libegl1-mesa-dev
    libgl1-mesa-dri libcurl4-openssl-dev libssl-dev zlib1g-dev libminizip-dev libtinyxml2-dev rapidjson-dev
    libfmt-dev libgtest-dev libgmock-dev libbenchmark-dev libcpp-httplib-dev fonts-dejavu-core
    fonts-quicksand fonts-dosis openjdk-17-jdk-headless)

install_missing() {
    command -v dpkg-query >/dev/null || give_up "This needs Debian 12 or a system with its packages."
    local installed missing=() package
    installed=$(dpkg-query -W -f='${db:Status-Status} ${Package}\n' "${packages[@]}" 2>/dev/null || true)
    for package in "${packages[@]}"; do
        grep -qxF "installed $package" <<< "$installed" || missing+=("$package")
    done
    [ ${#missing[@]} -eq 0 ] && return
    say "Installing ${missing[*]}"
    local root=()
    if [ "$(id -u)" -ne 0 ]; then
        command -v sudo >/dev/null && sudo true ||
            give_up "Packages are missing. As root, run: apt-get install ${missing[*]}"
        root=(sudo)
    fi
    "${root[@]}" apt-get update -q || true  # an older list may do
    "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -yq --no-install-recommends "${missing[@]}" ||
        give_up "Packages could not be installed. Check this machine's network, then run this again."
}

# build FOLDER TARGETS... -- CMAKE SETTINGS...
build() {
    local folder=build/$1 targets=() settings=()
    shift
    while [ $# -gt 0 ] && [ "$1" != -- ]; do targets+=("$1"); shift; done
    [ $# -gt 0 ] && shift && settings=("$@")
    say "Building in $folder"
    [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja "${settings[@]}"
    ninja -C "$folder" "${targets[@]}"
}

install_missing
