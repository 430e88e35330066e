#!/usr/bin/env bash
# Opens the game in a window of its own display, waits for the first picture, and ends it: as the window's cross does, and
# as a desktop does that shuts down. The display offers no GLX, and the second time the card knows no OpenGL ES 3.
set -euo pipefail
if [ "${3:-}" != inside ]; then
    exec xvfb-run --auto-servernum --server-args="-screen 0 900x1500x24 -extension GLX" "$0" "$1" "$2" inside
fi

folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT

plays_until() {
    : >"$folder/log"    # here, since the game gets its turn late on a busy machine, and the last one's picture counted
    SDL_AUDIODRIVER=dummy "$game" --save "$folder/save" --verbose >"$folder/log" 2>&1 &
    for ((tenth = 0; tenth < 3000; tenth++)); do
        if grep -q "the first picture is on the screen" "$folder/log" || ! kill -0 $! 2>/dev/null; then break; fi
        sleep 0.1
    done
    sleep 1
    "$@" $! && timeout 120 tail --pid=$! -f /dev/null && wait $! && grep "the first picture" "$folder/log" && [ -n "$(ls "$folder/save")" ] && return
    cat "$folder/log"
    kill -KILL $!
    exit 1
}
game=$1
plays_until python3 "$(dirname "$0")/close_windows.py"
SDL_VIDEO_EGL_DRIVER=$2 plays_until kill -TERM
