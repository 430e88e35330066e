#!/usr/bin/env bash
# Lays every screen of the game on contact sheets, as the test scripts see them, in any language and shape:
#   tools/survey.sh de 720x1680      -> pictures/survey/de-720x1680/sheet-*.jpg, and flaws.txt: texts without room
# Lines that hold in English only are passed over. A third word chooses the scripts that have it in their name:
#   tools/survey.sh ru 768x1366 shop
set -euo pipefail
CDPATH= cd "$(dirname "$0")/.."
export language=${1:-en} size=${2:-768x1366}
export folder=pictures/survey/$language-$size
tools/install.sh imagemagick
[ -n "${NOBUILD:-}" ] || tools/build.sh gasket
rm -rf "$folder"
mkdir -p "$folder"

play() {
    local name=${1#tests/scripts/}
    name=${name%.play}
    local options
    options=$(sed -nE '1s/^# (.*, )?options: ([^,]*).*/\2/p' "$1")
    # shellcheck disable=SC2086 # the options are words
    "build${DEBUG:+-debug}${SANITIZE:+-sanitized}/gasket" $options --script "$1" --survey --lang "$language" --size "$size" --pictures "$folder/${name//\//-}" \
        >"$folder/${name//\//-}.txt" 2>&1 || true
}
export -f play
grep -rlE '^picture ' tests/scripts --include='*.play' | grep -v /helpers/ | grep -E "${3:-.}" |
    xargs -P "$(nproc)" -I{} bash -c 'play {}'

for report in "$folder"/*.txt; do
    grep -vE '^passed over |^  |pictures? (is|are) in ' "$report" | sed "s|^|$(basename "$report" .txt)/|"
done | sort -u -t: -k2 | sort >"$folder/flaws.txt" || true
find "$folder" -name '*.png' | sort | sed 's/$/[240x]/' | split --lines 24 --numeric-suffixes - "$folder/list-"
for list in "$folder"/list-*; do
    xargs -a "$list" sh -c 'montage -font res/fonts/NotoSans-CondensedBold.ttf -label "%t" "$@" -tile 8x3 -geometry +4+4 -quality 85 "$0"' "${list/list/sheet}.jpg"
    rm "$list"
done
echo "$(find "$folder" -name '*.png' | wc -l) pictures on $(find "$folder" -name 'sheet-*' | wc -l) sheets, and $(wc -l <"$folder/flaws.txt") texts without room, in $folder"
