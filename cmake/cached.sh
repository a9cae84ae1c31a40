#!/bin/sh
# cached.sh COMPILER ARGUMENTS...: compiles through the cache, which serves every copy of the tree beside this one.
# A precompiled header looks different each time it is made. What counts for the cache is the sum of the headers in it.
for argument; do
    case $argument in *.gch) made=$argument ;; esac
done
[ -z "$made" ] || rm -f "$made" "$made.sum"
ccache "$@" || exit
[ -z "$made" ] || sed 's/^[^ ]*: *//; s/\\$//' "$made.d" | xargs cat | sha1sum > "$made.sum"
