#include "base/StreamCipher.h"

void RC4::Init(const unsigned char* key, unsigned long length) {
    if (length == 0) return;
    for (int i = 0; i < 256; ++i)
        m_box[i] = static_cast<unsigned char>(i);
    unsigned char j = 0;
    for (int i = 0; i < 256; ++i) {
        j = static_cast<unsigned char>(j + m_box[i] + key[i % length]);
        std::swap(m_box[i], m_box[j]);
    }
}

void RC4::Crypt(unsigned char* buffer, unsigned long length) const {
    unsigned char box[256];
    std::memcpy(box, m_box, sizeof box);
    unsigned char i = 0, j = 0;
    for (unsigned long n = 0; n < length; ++n) {
        ++i;
        j = static_cast<unsigned char>(j + box[i]);
        std::swap(box[i], box[j]);
        buffer[n] ^= box[static_cast<unsigned char>(box[i] + box[j])];
    }
}

void RC4::PrintSBox() const {
    for (int i = 0; i < 256; ++i)
        std::printf(i % 16 == 15 ? "%02X\n" : "%02X", m_box[i]);
    std::printf("\n\n");
}
