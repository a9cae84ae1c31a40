#!/bin/sh
# Writes the classes of all messages: a header and a source for each module, touched only if they have changed.
#     generate.sh PROTOC OUT
set -e
cd "$(dirname "$0")"
protoc=$1 out=$2 work=$2/work accessors=$PWD/accessors.awk
rm -rf "$work"
mkdir -p "$work/new" "$work/records" "$work/messages" "$out/records" "$out/messages"
awk -v out="$work" -f modules.awk folder=records PBGameModel_1.proto folder=messages PBGameMessage_1.proto
cp PBLoginModel_1.proto PBLoginMessage_1.proto PBMapDataPacket.proto "$work"
cd "$work"
"$protoc" --cpp_out=new -I. ./*.proto ./*/*.proto
cd new
awk -f "$accessors" *.h */*.h
for source in *.cc */*.cc; do
    header=${source%.cc}.h
    cmp -s "$source" "$out/$source" || mv "$source" "$out/$source"
    cmp -s "$header.new" "$out/$header" || mv "$header.new" "$out/$header"
done
rm -r "$work"
