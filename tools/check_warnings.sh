#!/usr/bin/env bash
# Fails if the compiler warned about a file of that build folder. -Werror would do the same, but ./play must not have
# it, and changing a flag between ./play and ./check would compile everything again.
set -euo pipefail
CDPATH= cd "$1"
warned=0
while read -r object; do
    if [ -s "$object.warnings" ]; then cat "$object.warnings" && warned=1; fi
done < <(ninja -t targets all | sed -n 's/\(\.o\|\.pch\): .*/\1/p')
exit $warned
