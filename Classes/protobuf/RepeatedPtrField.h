// The list of records that a message holds, for headers that only name it.
#pragma once

namespace google::protobuf {
template <class Element>
class RepeatedPtrField;
}
