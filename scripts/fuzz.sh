#!/usr/bin/env bash
# Fuzzes the readers of outside bytes under the sanitizers, and fails when one of them crashes, hangs or leaks.
#   scripts/fuzz.sh [SECONDS] [TARGET...]    each for that long (600); only those of these folders of tests/fuzz/inputs/
# JOBS says how many run at once. Logs, finds and the growing corpus are kept in build-fuzz/runs/.
set -euo pipefail
source "$(dirname "$0")/common.sh"

seconds=600
if [[ ${1:-} =~ ^[0-9]+$ ]]; then
    seconds=$1
    shift
fi
targets=("$@")
[ $# -gt 0 ] || mapfile -t targets < <(ls "$root/tests/fuzz/inputs")

install_packages clang libclang-rt-dev llvm >&2
build fuzz "${targets[@]/#/fuzz_}" >&2

# The files that make good seeds beside a target's own.
more_seeds() {
    case $1 in
    json) ls samples/*/*.json ;;
    icf) ls samples/*/app.icf ;;
    resources) ls samples/*/*/*.vova ;;
    game) ls samples/*/*_*.xml ;;
    project) ls samples/*/*_*.xml tests/fuzz/inputs/game/* ;;
    texts) ls samples/*/text.xml ;;
    esac
}

fuzz() {
    local target=$1 run=build-fuzz/runs/$1 outcome=clean seed
    mkdir -p "$run/corpus"
    for seed in $(more_seeds "$target"); do
        cp "$seed" "$run/corpus/${seed//\//-}"
    done
    local options=(-max_total_time="$seconds" -timeout=60 -rss_limit_mb=3000 -close_fd_mask=3 -print_final_stats=1
        -entropic_scale_per_exec_time=1 -artifact_prefix="$run/")
    [ ! -f "tests/fuzz/dictionaries/$target.dict" ] || options+=(-dict="tests/fuzz/dictionaries/$target.dict")
    # Qt 5's own JSON parser leaks a few bytes on some texts.
    [[ $target != @(link|debugger) ]] || ASAN_OPTIONS+=:detect_leaks=0

    "build-fuzz/tests/bin/fuzz_$target" "${options[@]}" "$run/corpus" "tests/fuzz/inputs/$target" >"$run/log" 2>&1 ||
        outcome="FAILED, see $run/log"
    awk -v target="$target" -v outcome="$outcome" '
        $3 == "cov:" { edges = $4 }
        /^stat::number_of_executed_units/ { runs = $2 }
        END { print "| " target " | " runs " | " edges " | " outcome " |" }' "$run/log"
    [ "$outcome" = clean ]
}

# Most targets write files for every input, which is much quicker in memory.
[ ! -w /dev/shm ] || export TMPDIR=/dev/shm
TMPDIR=$(mktemp -d)
trap 'rm -rf "$TMPDIR"' EXIT
export TMPDIR seconds UBSAN_OPTIONS=print_stacktrace=1
# By default the sanitizer spends most of the time on fresh pages of memory.
export ASAN_OPTIONS=allocator_release_to_os_interval_ms=-1:quarantine_size_mb=16
export -f fuzz more_seeds

echo "| Target | Inputs tried | Edges covered | Outcome |"
echo "|---|---:|---:|---|"
printf '%s\n' "${targets[@]}" | xargs --max-procs="${JOBS:-$(nproc)}" --max-args=1 bash -c 'fuzz "$0"'
