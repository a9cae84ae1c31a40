#pragma once

#include <string>
#include <vector>

#include "systems/SettingKeys.h"

// The addresses from which a file can be fetched, tried one after the other: five attempts make a series,
// then the player is asked.
class AddressSeries {
public:
    // Begins a new series with the addresses of a setting, which stand there separated by ";".
    void start(const SettingKey::Setting& setting);
    // Empty when the series is over, or when nobody has named an address.
    std::string next();
    // The player wants another attempt: there is one more, also when the series is over.
    void goOn();
    bool hasAddresses() const { return !m_addresses.empty(); }

private:
    std::vector<std::string> m_addresses;
    unsigned m_attempts = 0, m_most = 0;
};
