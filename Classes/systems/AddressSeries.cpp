#include "systems/AddressSeries.h"

#include <sstream>

static constexpr unsigned kMostAttempts = 5;

void AddressSeries::start(const SettingKey::Setting& setting) {
    std::string list;
    VariableSystem::m_pMySelf->GetVariable(setting, list);
    m_addresses.clear();
    std::istringstream pieces(list);
    for (std::string piece; std::getline(pieces, piece, ';');) {
        std::string address;
        if (std::istringstream(piece) >> address) m_addresses.push_back(address);
    }
    m_attempts = 0;
}

std::string AddressSeries::next() {
    if (m_addresses.empty() || m_attempts == kMostAttempts) return "";
    return m_addresses[m_attempts++ % m_addresses.size()];
}
