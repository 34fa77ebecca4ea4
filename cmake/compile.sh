#!/bin/sh
# Compiles through the cache. Beside a precompiled header it leaves a checksum of what went into it, which the cache
# reads in its place: 100 MB needn't be hashed anew for each file, and come out different each time.
"$@" || exit
for word; do
    case $last$word in -o*.gch) cat $(sed "s/^[^ ]*://; s/\\\\$//; s/[^ ]*cmake_pch[^ ]*//g" "$word.d") | md5sum > "$word.sum" ;; esac
    last=$word
done
