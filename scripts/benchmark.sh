#!/usr/bin/env bash
# Builds the benchmarks and runs them, each with its baseline, into one table. Use a machine that is otherwise idle.
#   scripts/benchmark.sh [NAME...]    only those of these folders of benchmarks/
set -euo pipefail
source "$(dirname "$0")/common.sh"

install_packages "${extension_packages[@]}" >&2
targets=("${@/#/benchmark_}")
extensions=ON build release "${targets[@]:-benchmarks}" >&2

programs=("$root"/build/benchmarks/bin/benchmark_*)
[ $# -eq 0 ] || programs=("${targets[@]/#/$root/build/benchmarks/bin/}")

echo "| Suite | Benchmark | Time | Figures |"
echo "|---|---|---:|---|"
for program in "${programs[@]}"; do
    # The columns of a result line are: name, time and unit, CPU time and unit, iterations, counters.
    "$program" --benchmark_color=false 2>/dev/null | awk -v suite="${program##*/benchmark_}" '
        /ERROR OCCURRED/ { print "| " suite " | " $0 " | | |"; failed = 1 }
        $3 ~ /^(ns|us|ms|s)$/ {
            gsub(/\/(iterations:[0-9]+|min_time:[0-9.]+|real_time|manual_time|process_time)/, "", $1)
            figures = ""
            for (i = 7; i <= NF; ++i) figures = figures " " $i
            print "| " suite " | " $1 " | " $2 " " $3 " |" figures " |"
        }
        END { exit failed }'
done
