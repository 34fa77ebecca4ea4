#!/bin/sh
# Compiles through the cache, with the same result wherever the project lies. Beside a precompiled header it leaves a
# checksum of what went into it, which the cache reads in its place: 100 MB needn't be hashed anew for each file, and
# come out different each time. An older one would be read for the new one, and has to go first.
export CCACHE_BASEDIR="${0%/cmake/*}" CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
export CCACHE_SLOPPINESS=pch_defines,time_macros
header= last=
for word; do
    case $last$word in -o*.gch) header=$word ;; esac
    last=$word
done
[ -z "$header" ] || rm -f "$header"
"$@" || exit
[ -z "$header" ] || cat $(sed "s/^[^ ]*://; s/\\\\$//; s/[^ ]*cmake_pch[^ ]*//g" "$header.d") | md5sum > "$header.sum"
