#!/bin/sh
# Compiles through the cache. Beside a precompiled header it leaves a checksum, which the cache reads in its place:
# hashing 100 MB anew for each file would cost as much as compiling a small one.
"$@" || exit
for word; do
    case $last$word in -o*.gch) md5sum < "$word" > "$word.sum" ;; esac
    last=$word
done
