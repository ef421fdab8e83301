# Sourced by ./play and ./test: brings the machine to the state that the build needs. Quiet when there is nothing to do.

cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1

install_missing_packages()
{
    local wanted missing
    wanted=$(grep -v '^#' packages.txt)
    # dpkg-query fails when it has never heard of one of them, which on a new machine is the usual case.
    # shellcheck disable=SC2086
    missing=$({ dpkg-query -W -f='${db:Status-Abbrev} ${Package}\n' $wanted 2>/dev/null || true; } | awk '$1 == "ii" { print $2 }' |
        sort -u | comm -13 - <(sort -u <<<"$wanted"))
    [ -z "$missing" ] && return
    echo "Installing: $(tr '\n' ' ' <<<"$missing")"
    local as_root=()
    [ "$(id -u)" -eq 0 ] || as_root=(sudo)
    "${as_root[@]}" apt-get update -q
    # shellcheck disable=SC2086
    "${as_root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -q --no-install-recommends $missing
}

# configure PRESET, then build PRESET [TARGET…]
build()
{
    local preset=$1
    shift
    # CMake notes where the checkout lies, and it may have been moved; and whether CI asked for it, which is stricter.
    local cache=build/$preset/CMakeCache.txt
    if [ ! -f "build/$preset/build.ninja" ] || [ ! "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$cache")" -ef . ] ||
        ! grep -qF "CMAKE_COMPILE_WARNING_AS_ERROR:BOOL=${CI:-}" "$cache"; then
        cmake --fresh --preset "$preset" >"/tmp/tornik-configure.$$" || { cat "/tmp/tornik-configure.$$"; exit 1; }
        rm -f "/tmp/tornik-configure.$$"
    fi
    local targets=()
    [ $# -gt 0 ] && targets=(--target "$@")
    cmake --build --preset "$preset" "${targets[@]}"
}

install_missing_packages
