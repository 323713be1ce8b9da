#!/usr/bin/env bash
# Installs what is missing, builds the programs and starts Tessarine.
set -euo pipefail
source "$(dirname "$0")/common.sh"

install_packages
build release programs
exec "$root/build/bin/EditorHub" "$@"
