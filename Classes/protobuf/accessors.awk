# Moves the accessors of generated messages out of their header into a source of their own: they are compiled once
# there, and not in each of the many sources that include the header. Templates stay where they are.
#     awk -v name=X.pb.h -v header=OUT/X.pb.h -v source=OUT/X.accessors.cc -f accessors.awk GENERATED/X.pb.h
BEGIN { printf "#include \"%s\"\n#include <google/protobuf/port_def.inc>\n", name > source }
/^#ifdef __GNUC__/ { accessors = !accessors }
accessors && /^inline / && !/ALWAYS_INLINE$/ { moving = 1; sub(/^inline /, "") }
moving { print > source; if (/^}/) moving = 0; next }
{ sub(/^  inline PROTOBUF_ALWAYS_INLINE void _internal_set/, "  void _internal_set"); print > header }
END { print "#include <google/protobuf/port_undef.inc>" > source }
