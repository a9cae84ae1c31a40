/*
 * Splits a setting into addresses and hands them out in turn, starting over at the end of the
 * list, until the limit of attempts is reached.
 */
#include "systems/AddressSeries.h"

#include <algorithm>
#include <sstream>

void AddressSeries::start(const SettingKey::Setting& setting) {
    std::string list;
    VariableSystem::m_pMySelf->GetVariable(setting, list);
    m_addresses.clear();
    std::istringstream pieces(list);
    for (std::string piece; std::getline(pieces, piece, ';');) {
        std::string address;
        // Reads a single word, so spaces around an address fall away and blank pieces are skipped.
        if (std::istringstream(piece) >> address) m_addresses.push_back(address);
    }
    m_attempts = 0;
    m_most = 5;
}

std::string AddressSeries::next() {
    if (m_addresses.empty() || m_attempts == m_most) return "";
    // Two addresses and five attempts give the positions 0, 1, 0, 1, 0.
    return m_addresses[m_attempts++ % m_addresses.size()];
}

void AddressSeries::goOn() {
    // After five attempts the limit becomes 6; after three it stays 5, as there are attempts left
    // anyway.
    m_most = std::max(m_most, m_attempts + 1);
}
