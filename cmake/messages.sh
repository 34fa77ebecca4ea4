#!/bin/sh
# Makes the classes of a schema: messages.sh PROTOC FOLDER SCHEMA. protoc writes the accessors of all fields into the
# header, where each file that includes it compiles them anew, needed or not. They move into the .cc file.
file=$2/${3%.proto}.pb
"$1" --cpp_out "$2" "$3" || exit
mv "$file.h" "$file.h.all" && mv "$file.cc" "$file.cc.all"
awk -v header="$file.h" -v code="$file.cc" '
    FILENAME ~ /\.cc\.all$/ { print > code; next }
    /^\/\/ =====/ { part++ }  # the third one begins the accessors
    /^namespace .* \{$/ { spaces[depth++] = $0 }
    /^}  \/\/ namespace/ { depth-- }
    part >= 3 && /^inline / && last !~ /^template/ {
        if (!moved++) print "#include <google/protobuf/port_def.inc>" > code
        for (i = 0; i < depth && !ends[i]; i++) { print spaces[i] > code; ends[i] = "}" }
        moving = 1
        sub(/^inline /, "")
    }
    { last = $0; print > (moving ? code : header) }
    /^}/ { moving = 0 }
    END {
        for (i in ends) print ends[i] > code
        if (moved) print "#include <google/protobuf/port_undef.inc>" > code
    }
' "$file.cc.all" "$file.h.all" && rm "$file.h.all" "$file.cc.all"
