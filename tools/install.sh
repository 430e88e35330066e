#!/usr/bin/env bash
# Installs the Debian packages that building and playing need, unless all are there. Arguments name more.
set -euo pipefail
tools=$(dirname "$0")
. "$tools/common.sh"
if ! command -v apt-get >/dev/null; then
    echo "The game installs what it needs on Debian 12 and 13, and on systems made from them. This is another one." >&2
    exit 1
fi
take_turns "$tools" installing
packages=(
    "clang$clang" "lld$clang" "libclang-rt$clang-dev" cmake ninja-build ccache pkg-config python3 python3-icu
    "${libraries[@]}" libegl-mesa0 libgl1-mesa-dri ca-certificates
    libdecor-0-plugin-1-cairo  # draws the title bar where the desktop leaves that to us: GNOME's Wayland
    "$@"
)
known=$'\n'$(dpkg-query -W -f '${Package} ${db:Status-Status}\n')$'\n'
known=${known//libcurl4-gnutls-dev/libcurl4-openssl-dev}  # either serves, and one excludes the other
missing=()
for package in "${packages[@]}"; do [[ $known == *$'\n'"$package installed"$'\n'* ]] || missing+=("$package"); done
[ ${#missing[@]} -eq 0 ] && exit 0

echo "Installing ${missing[*]}"
as_root apt-get update -qq || {
    [ $? -ne 130 ] || exit 130  # Ctrl+C ends only what sudo runs
    echo "Some of apt's lists could not be renewed. Going on without."
}
newer=$(apt-cache show clang 2>/dev/null) || true
[[ ${newer#*Version: } < 1:19 ]] || apt-cache show "clang$clang" &>/dev/null || missing=("${missing[@]/$clang/}")  # see common.sh
as_root env DEBIAN_FRONTEND=noninteractive apt-get install -y -q -o DPkg::Lock::Timeout=600 --no-remove --no-install-recommends "${missing[@]}" {turn}<&- || {
    [ $? -ne 130 ] || exit 130
    echo "These packages could not all be installed. What stands above tells why." >&2
    exit 1
}
