#!/usr/bin/env bash
# Formats every C++ source. With --check it changes nothing and fails when a file is not formatted.
set -euo pipefail
source "$(dirname "$0")/common.sh"

mode=(-i)
[ "${1:-}" != --check ] || mode=(--dry-run --Werror)

cd "$root"
git ls-files -z --cached --others --exclude-standard '*.cpp' '*.h' | xargs -0 -P "$(nproc)" -n 50 clang-format "${mode[@]}"
