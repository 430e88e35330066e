#!/usr/bin/env bash
# Builds the named targets, or all, in ./build. With SANITIZE=address,undefined it builds in ./build-sanitized, with
# DEBUG=1 in ./build-debug, where a debugger sees every variable.
set -euo pipefail
cd -P "$(dirname "$0")/.."
folder=build${DEBUG:+-debug}${SANITIZE:+-sanitized}
. tools/as_root.sh
[ ! -w . ] || mkdir -p "$folder"
hand_over . "$folder/"
if [ ! -w "$folder" ]; then
    if [ "$*" = gasket ] && [ -x "$folder/gasket" ] && [ -e "$folder/res/" ]; then  # one plays what is there
        [ -z "$(find src res content -newer "$folder/gasket" -print -quit)" ] ||
            echo "The game has changed since it was built. Whoever owns this folder brings it up to date by his next ./play."
        exit
    fi
    echo "You can't build in $PWD. Copy the folder to a place of your own, and start it there." >&2
    exit 1
fi
[ $EUID -ne 0 ] || trap 'hand_over . "$folder/"' EXIT
# On a full disk, compilers say much, but seldom why.
trap '[ "$(df --output=avail -m "$folder" | tail -n 1)" -ge 100 ] ||
    echo "The disk of $PWD is full. Building needs 1000 MB." >&2' ERR
. tools/take_turns.sh "$folder" building
. tools/clang.sh
# Who has no home, as in some containers, or one where root has written, keeps the compiler's cache here.
if ! mkdir -p ~/.cache/ccache 2>/dev/null || [ -n "$(find ~/.cache/ccache -maxdepth 1 ! -writable -print -quit)" ]; then
    export CCACHE_DIR=${CCACHE_DIR:-$PWD/$folder/ccache}
fi
# A build serves one place and one set of packages: after a move, or an upgrade of Debian, it begins afresh.
made_for=$(echo "$PWD" && dpkg-query -W '*-dev' "clang$clang")
if [ ! -L "$folder/res" ] || [ "$made_for" != "$(cat "$folder/made_for.txt" 2>/dev/null)" ]; then
    if [[ $PWD == *[][\"\\\;\|#\$[:cntrl:]]* ]]; then  # CMake and ccache stumble over them
        echo "Rename the folder: in $PWD, one of the signs [ ] \" \\ ; | # \$ keeps the game from being built." >&2
        exit 1
    fi
    CXX=/usr/bin/clang++$clang cmake --fresh -G Ninja -S . -B "$folder" -DDEBUG="${DEBUG:-}" -DSANITIZE="${SANITIZE:-}" --log-level=WARNING >/dev/null
    echo "$made_for" >"$folder/made_for.txt"
fi
[ -t 1 ] || [ -e "$folder/gasket" ] || echo "Building for the first time. This takes some minutes."
if [ -t 1 ]; then ninja -C "$folder" "$@"; else ninja --quiet -C "$folder" "$@" | sed "/^ninja: no work to do/d"; fi
