# Sourced by ./play and ./check: installs what packages.txt names and this machine lacks.

cd "$(dirname "$(readlink -f "${BASH_SOURCE[0]}")")/.."

say() { printf '%s: %s\n' "$(basename "$0")" "$*" >&2; }

# install_missing [HEADING]: not what stands below that
install_missing() {
    command -v dpkg-query >/dev/null || { say "this needs Debian 12 or a system like it (no dpkg here)"; exit 1; }
    local wanted missing as_root=()
    wanted=$(sed "${1:+/^# $1/,\$d;}s/#.*//" packages.txt)
    # shellcheck disable=SC2086
    missing=$(comm -23 <(printf '%s\n' $wanted | sort -u) \
        <(dpkg-query -W -f '${db:Status-Status} ${Package}\n' $wanted 2>/dev/null | sed -n 's/^installed //p' | sort -u))
    [ -z "$missing" ] && return
    if [ "$(id -u)" != 0 ]; then
        command -v sudo >/dev/null || { say "these packages are missing, and there is no sudo to install them with:" $missing; exit 1; }
        as_root=(sudo)
    fi
    say "installing what is missing ($(wc -w <<<"$missing") packages); the first time, this takes some minutes"
    "${as_root[@]}" true || exit 1  # sudo says why
    local log
    log=$(mktemp)
    if ! { "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get update &&
        "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends $missing; } >"$log" 2>&1; then
        say "could not install the missing packages; is there a network? $(grep -m1 -E '^(E:|Err:)' "$log")"
        rm -f "$log"
        exit 1
    fi
    rm -f "$log"
}

# Counts on one line while a build runs, for whoever sits and waits: line by line, which awk on a pipe isn't.
show_progress() {
    if [ ! -t 2 ]; then cat; return; fi
    local who line
    who=$(basename "$0")
    printf '%s: building ' "$who" >&2
    while IFS= read -r line; do
        printf '%s\n' "$line"
        if [[ $line =~ ^\[([0-9]+)/([0-9]+)\] ]]; then
            printf '\r%s: building, %d %% ' "$who" $((100 * BASH_REMATCH[1] / BASH_REMATCH[2])) >&2
        fi
    done
    printf '\r\033[K' >&2
}

# build PRESET TARGET...: quiet unless it fails
build() {
    local preset=$1 log alone fresh=()
    shift
    log=$(mktemp)
    # Two builds in one folder would write over each other's files.
    mkdir -p "build/$preset"
    exec {alone}<"build/$preset"
    flock -n "$alone" || [ $? != 1 ] || { say "another build runs here, and goes first"; flock "$alone"; }
    # The tree was moved or renamed since: nothing that was found out then holds.
    grep -qsxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "build/$preset/CMakeCache.txt" || fresh=(--fresh)
    if ! { cmake --preset "$preset" "${fresh[@]}" && cmake --build --preset "$preset" --target "$@"; } 2>&1 | show_progress >"$log"; then
        grep -A8 -E 'error|FAILED|Error' "$log" | head -60 >&2
        say "the build failed (preset $preset)"
        rm -f "$log"
        exit 1
    fi
    exec {alone}<&-
    rm -f "$log"
}
