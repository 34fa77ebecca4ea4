#!/usr/bin/env bash
# build.sh PRESET [TARGET...]: installs what is missing, configures once and builds.
set -euo pipefail
cd "$(dirname "$0")/.."
preset=$1
shift

missing=$(while read -r package; do
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q '^install ok' || echo "$package"
done < packages.txt)
if [ -n "$missing" ]; then
    sudo=$([ "$(id -u)" = 0 ] || echo sudo)
    export DEBIAN_FRONTEND=noninteractive
    $sudo apt-get update -q >&2
    # shellcheck disable=SC2086
    $sudo apt-get install -q -y --no-install-recommends $missing >&2
fi

[ -f "build/$preset/build.ninja" ] || cmake --preset "$preset" >&2
cmake --build --preset "$preset" ${@:+--target "$@"} >&2
