#!/usr/bin/env bash
# wine.sh PROGRAM [ARGUMENT...]    runs a program for Windows in Wine, without questions, in a prefix that is made once
set -euo pipefail

cache=${XDG_CACHE_HOME:-$HOME/.cache}/tessarine/windows
export WINEPREFIX=${WINEPREFIX:-$cache/wine} WINEDEBUG=${WINEDEBUG:--all}
# Wine offers to download what .NET and HTML need, and keeps a program that has crashed until somebody has read what its
# debugger says.
export WINEDLLOVERRIDES='mscoree=;mshtml=;winedbg.exe=d'

if [ ! -e "$WINEPREFIX/ready" ]; then
    mkdir -p "$WINEPREFIX"
    exec {turn}>"$WINEPREFIX/turn"
    flock $turn
    if [ ! -e "$WINEPREFIX/ready" ]; then
        wineboot --init >/dev/null 2>&1
        wineserver --wait
        touch "$WINEPREFIX/ready"
    fi
    exec {turn}>&-
fi
[ $# -eq 0 ] || exec wine "$@"
