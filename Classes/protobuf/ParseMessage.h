#pragma once

#include <cstddef>

namespace google::protobuf {
class Message;
}

// The most bytes that any message, push frame or map file may have. Whoever reads a length from outside
// compares it with this before making room for it.
constexpr size_t kLargestMessage = 4 * 1024 * 1024;

// Reads a message that came from outside: a server's reply, a push, a file. Answers false when the bytes are
// too many or damaged; the log then says which message it was, and `message` is left empty, never half read.
[[nodiscard]] bool parseMessage(const void* bytes, size_t length, google::protobuf::Message& message);
