#!/usr/bin/env bash
# Prints what the player gets in a window, on a display of its own. With a word: the rows that begin with it, or "all".
set -euo pipefail
CDPATH= cd "$(dirname "$0")/.."
tools/build.sh gasket
SDL_AUDIODRIVER=dummy exec xvfb-run --auto-servernum --server-args="-screen 0 900x1500x24" "build${DEBUG:+-debug}${SANITIZE:+-sanitized}/gasket" --bench-window "$@"
