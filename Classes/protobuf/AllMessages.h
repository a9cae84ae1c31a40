// Every generated message at once. It is precompiled for the floors that handle many of them (MANY_MESSAGES
// in the build); other sources include the one header they need, and headers only "PBForward.h".
#pragma once

#include "PBGameMessage_1.pb.h"
#include "PBLoginMessage_1.pb.h"
#include "PBMapDataPacket.pb.h"
