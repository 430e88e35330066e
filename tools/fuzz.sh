#!/usr/bin/env bash
# fuzz.sh [SECONDS]: feeds damaged sheets, texts, saves, configuration, models and pictures to their readers, with the
# sanitizers on. What breaks them is left in build/fuzz/. Mend the reader, then keep the file in tests/fuzz/cases/ under
# a telling name.
set -euo pipefail
CDPATH= cd "$(dirname "$0")/.."
tools/build.sh content fuzzer
folder=build${DEBUG:+-debug}${SANITIZE:+-sanitized}
corpus=$folder/fuzz/corpus
mkdir -p "$corpus"

# The shipped files are the seeds; a few rows of each sheet say all about its form.
seed() { { echo "@@$2"; head -n "${3:--0}" "$1/$2"; } > "$corpus/$(basename "$2")"; }
for sheet in "$folder"/generated/_GLD/*.csv; do seed "$folder/generated" "_GLD/$(basename "$sheet")" 4; done
seed "$folder/generated" "_GLD/Kestovan - 七日登录.csv" 60
seed "$folder/generated" language_en.txt 10
for file in AppPlatformConfig GameConfig GlobalSettingData; do seed res/_Named "$file.json"; done
seed res models/props/car_space.glb
seed res _refit_cate/ico_refit_cate_Engine.png

nice "$folder/fuzzer" -max_total_time="${1:-60}" -max_len=8192 -timeout=10 -print_funcs=0 -detect_leaks=0 -artifact_prefix="$folder/fuzz/" "$corpus" tests/fuzz/cases
