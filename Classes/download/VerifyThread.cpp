#include "download/VerifyThread.h"

namespace ferrow {

void VerifyThread::work() {
    for (const auto& [path, md5] : m_md5ByPath) {
        if (hasDigest(path, md5)) continue;
        tell(&IFerrowCallbackHandler::OnVerifyFileFailedHandler, path);
        return;
    }
    tell(&IFerrowCallbackHandler::OnVerifyFileSucceededHandler);
}

}  // namespace ferrow
