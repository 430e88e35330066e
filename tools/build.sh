#!/usr/bin/env bash
# Builds the named targets, or all, in ./build. With SANITIZE=address,undefined it builds in ./build-sanitized, with
# DEBUG=1 in ./build-debug, where a debugger sees every variable.
set -euo pipefail
CDPATH= cd -P "$(dirname "$0")/.."
folder=build${DEBUG:+-debug}${SANITIZE:+-sanitized}
. tools/common.sh
[[ -d $folder || ! -w . ]] || mkdir -p "$folder"
hand_over . "$folder/"
if [ ! -w "$folder" ]; then
    if [ "$*" = gasket ] && [ -x "$folder/gasket" ]; then  # one plays what is there
        [ -z "$(find src res content -newer "$folder/gasket" -print -quit)" ] ||
            echo "The game has changed since it was built. Whoever owns this folder brings it up to date by his next ./play."
        exit
    fi
    echo "You can't build in $PWD. Copy the folder to a place of your own, and start it there." >&2
    exit 1
fi
[ $EUID -ne 0 ] || trap 'hand_over . "$folder/"' EXIT
take_turns "$folder" building
# Who has no home, as in some containers, or one where root has written, keeps the compiler's cache here.
cache=${CCACHE_DIR:-~/.cache/ccache}
mkdir -p "$cache" 2>/dev/null && [ -z "$(find "$cache" -maxdepth 1 ! -writable -print -quit)" ] || cache=$PWD/$folder/ccache
# The shell may be set up for other projects. The build sees nothing of it, and finds Debian's programs and libraries.
clean=(env -i PATH=/usr/bin:/bin HOME="$PWD/$folder" TERM="${TERM:-dumb}" CCACHE_DIR="$cache")
# ninja never ends on files from the future, as an archive from another time zone or a clock that ran ahead leaves them,
# and what was built there would pass for newer than today's changes. Where Debian's own files are from there, it is the
# clock that is behind, and one plays what is built.
now=$folder/now  # by the clock of this disk
echo >|"$now"
if [ ! /usr/include/linux/version.h -nt "$now" ]; then
    if [ "$folder/.ninja_log" -nt "$now" ]; then
        find "$folder" -newer "$now" -exec touch -c {} +
        rm -f "$folder/made_for.txt"
    fi
    # What came since the last build with an older time, by an archive, cp -p or mv, would pass for built. But what came
    # together with that build, as from a backup, was built.
    built=$folder/.ninja_log
    [ $(stat -c '%Y = %Z' "$built" 2>/dev/null) ] || built=$now
    find . \( -name .git -o -path './build*' \) -prune -o \( -newer "$now" -o -cnewer "$built" ! -newer "$built" \) \
        -exec touch -c {} + 2>/dev/null || true
fi
# A build serves one place and one set of packages: after a move, or an upgrade of Debian, it begins afresh.
made_for=$(echo "$PWD" &&
    dpkg-query -W -f '${Version}' "libclang-common$clang*-dev" 'libstdc++-*-dev' "${libraries[@]/openssl/*}")
if [ "$made_for" != "$(cat "$folder/made_for.txt" 2>/dev/null)" ]; then
    if [[ $PWD == *[][\<\>\"\\\;\|#\$[:cntrl:]]* ]]; then  # CMake and ccache stumble over them
        echo "Rename the folder: in $PWD, one of the signs [ ] < > \" \\ ; | # \$ keeps the game from being built." >&2
        exit 1
    fi
    rm -f "$folder"/{.ninja_log,made_for.txt}  # or the objects that CMake leaves there would still count
    "${clean[@]}" CXX="/usr/bin/clang++$clang" \
        cmake --fresh -G Ninja -S . -B "$folder" -DDEBUG="${DEBUG:-}" -DSANITIZE="${SANITIZE:-}" --log-level=WARNING >/dev/null
    echo "$made_for" >"$folder/made_for.txt"
fi
if [ ! -t 1 ]; then
    set -- --quiet "$@"
    [ -e "$folder/gasket" ] || echo "Building for the first time. This takes some minutes."
fi
"${clean[@]}" ninja -C "$folder" "$@"
