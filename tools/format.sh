#!/usr/bin/env bash
# Formats the C++ files that differ from a revision (main unless one is named), and new ones.
# With --check it changes nothing, and fails if any C++ file of the project is not formatted.
set -euo pipefail
CDPATH= cd "$(dirname "$0")/.."
. tools/common.sh
if [ "${1:-}" = --check ]; then
    find src tests \( -name '*.h' -o -name '*.cpp' \) -print0 | xargs -0 -n 100 -P 4 "clang-format$clang" --dry-run -Werror
    exit
fi
{ git diff --name-only --diff-filter=d --merge-base "${1:-main}"; git ls-files --others --exclude-standard; } |
    { grep -E '\.(h|cpp)$' || true; } | xargs -r "clang-format$clang" -i
