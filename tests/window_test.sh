#!/usr/bin/env bash
# Opens the game in a window of its own display, waits for the first picture, and ends it as a desktop would.
set -euo pipefail
if [ "${2:-}" != inside ]; then exec xvfb-run --auto-servernum --server-args="-screen 0 900x1500x24" "$0" "$1" inside; fi

folder=$(mktemp -d)
trap 'rm -rf "$folder"' EXIT
SDL_AUDIODRIVER=dummy "$1" --save "$folder/save" --verbose >"$folder/log" 2>&1 &
game=$!
for ((tenth = 0; tenth < 600; tenth++)); do
    if grep -q "the first picture is on the screen" "$folder/log" || ! kill -0 $game 2>/dev/null; then break; fi
    sleep 0.1
done
sleep 1
kill -TERM $game || true
wait $game && grep "the first picture" "$folder/log" && [ -n "$(ls "$folder/save")" ] && exit
cat "$folder/log"
exit 1
