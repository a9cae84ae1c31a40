/*
 * Computes a keyed hash over a battle report and writes it into the report itself.
 * signBattleReport() looks up the signature field by name, so it works for each message type that
 * has one, and seal() does the hashing.
 */
#include "systems/BattleSign.h"

#include <google/protobuf/message.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>

#include "engine/Log.h"
#include "protobuf/Opcodes.h"
#include "records/Battles.pb.h"
#include "systems/NetSystem.h"

static std::string seal(const std::string& key, const std::string& text) {
    unsigned char digest[EVP_MAX_MD_SIZE];
    unsigned int length = 0;
    HMAC(EVP_sha256(), key.data(), int(key.size()), reinterpret_cast<const unsigned char*>(text.data()),
         text.size(), digest, &length);
    static const char kDigits[] = "0123456789abcdef";
    std::string hex;
    // Two digits for each byte, the high half first: 175 is 10 * 16 + 15 and becomes "af". The 32
    // bytes of SHA-256 give 64 digits.
    for (unsigned int i = 0; i < length; ++i) {
        hex += kDigits[digest[i] >> 4];
        hex += kDigits[digest[i] & 15];
    }
    return hex;
}

void signBattleReport(google::protobuf::Message& report) {
    const auto* field = report.GetDescriptor()->FindFieldByName("digitalSign");
    if (!field) {
        engine::log("%s reports no battle and was not signed", report.GetTypeName().c_str());
        return;
    }
    // Creates the signature if the report has none yet. The cast relies on the field being a
    // PB_BattleDigitalSign in every report.
    auto* sign = static_cast<PB_BattleDigitalSign*>(report.GetReflection()->MutableMessage(&report, field));
    // Must come before the report is serialized: an earlier seal would otherwise be hashed as
    // well, and signing again would give a different result.
    sign->clear_hmac();
    sign->set_hmac(seal(NetSystem::m_pMySelf->GetSessionId(),
                        std::to_string(opcodeOf(report)) + report.SerializeAsString()));
}
