# Moves the accessors of generated messages out of their headers to the ends of their sources: they are compiled once
# there, and not in each of the many sources that include a header. Templates stay where they are.
#     awk -f accessors.awk X.pb.h ...    writes X.pb.h.new and adds to X.pb.cc
FNR == 1 {
    if (source) finish()
    header = FILENAME ".new"
    source = FILENAME
    sub(/h$/, "cc", source)
    print "#include <google/protobuf/port_def.inc>" >> source
}
/^#ifdef __GNUC__/ { accessors = !accessors }
accessors && /^inline / && !/ALWAYS_INLINE$/ { moving = 1; sub(/^inline /, "") }
moving { print >> source; if (/^}/) moving = 0; next }
{ sub(/^  inline PROTOBUF_ALWAYS_INLINE void _internal_set/, "  void _internal_set"); print > header }
END { finish() }
function finish() {
    print "#include <google/protobuf/port_undef.inc>" >> source
    close(source)
    close(header)
}
