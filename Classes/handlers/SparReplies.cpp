#include "handlers/Modules.h"

// Nobody handles these messages yet.
const PacketFactoryTable kSparReplies = {};
