/*
 * Parses bytes from outside into a message, testing the size first, so that the cast to int can't
 * lose anything.
 */
#include "protobuf/ParseMessage.h"

#include <google/protobuf/message.h>

#include "engine/Log.h"

bool parseMessage(const void* bytes, size_t length, google::protobuf::Message& message) {
    if (length <= kLargestMessage && message.ParseFromArray(bytes, int(length))) return true;
    engine::log("%s of %zu bytes could not be read: %s", message.GetTypeName().c_str(), length,
                length > kLargestMessage ? "too long" : "damaged");
    message.Clear();
    return false;
}
