#!/usr/bin/env bash
# Formats the C++ files that differ from a revision (main unless one is named), and new ones.
set -euo pipefail
cd "$(dirname "$0")/.."
{ git diff --name-only --diff-filter=d --merge-base "${1:-main}"; git ls-files --others --exclude-standard; } |
    { grep -E '\.(h|cpp)$' || true; } | xargs -r clang-format-19 -i
