#!/usr/bin/env bash
# Installs what is missing, builds everything and runs every test. Needs no display and no sound card.
#   scripts/test.sh [--sanitize] [arguments for ctest]
set -euo pipefail
source "$(dirname "$0")/common.sh"

preset=release
if [ "${1:-}" = --sanitize ]; then
    preset=sanitize
    shift
fi

install_packages "${extension_packages[@]}"
extensions=ON build $preset
ctest --preset $preset --parallel "$(nproc)" "$@"
