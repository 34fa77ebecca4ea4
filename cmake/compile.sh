#!/bin/sh
# Compiles through the cache, with the same result wherever the project lies. Beside a precompiled header it leaves a
# checksum of what went into it, which the cache reads in its place: 100 MB needn't be hashed anew for each file, and
# come out different each time.
export CCACHE_BASEDIR="${0%/cmake/*}" CCACHE_NOHASHDIR=1 CCACHE_PCH_EXTSUM=1
export CCACHE_SLOPPINESS=pch_defines,time_macros
"$@" || exit
for word; do
    case $last$word in -o*.gch) cat $(sed "s/^[^ ]*://; s/\\\\$//; s/[^ ]*cmake_pch[^ ]*//g" "$word.d") | md5sum > "$word.sum" ;; esac
    last=$word
done
