#include "base/Packets.h"

namespace vestra_win {

bool DPacket::read(char* target, unsigned int count) {
    if (count > m_size - m_position) {
        std::memset(target, 0, count);
        m_good = false;
        return false;
    }
    if (count > 0) std::memcpy(target, m_buffer + m_position, count);
    m_position += count;
    return true;
}

bool DPacket::set_read_pos(unsigned int position) {
    if (position > m_size) return false;
    m_position = position;
    return true;
}

void DPacket::clear() {
    m_buffer = nullptr;
    m_size = 0;
    m_position = 0;
}

PacketWriter& PacketWriter::operator<<(const char* text) {
    if (text) append(text, static_cast<unsigned int>(std::strlen(text)));
    return *this;
}

EPacket::EPacket(unsigned int capacity) {
    m_bytes.reserve(capacity);
    m_bytes.push_back(0);
}

bool EPacket::append(const char* bytes, unsigned int count) {
    m_bytes.pop_back();
    m_bytes.insert(m_bytes.end(), bytes, bytes + count);
    m_bytes.push_back(0);
    return true;
}

void EPacket::set_write_pos(unsigned int position) {
    m_bytes.resize(size_t(position) + 1);
    m_bytes.back() = 0;
}

EPacket2::EPacket2(char* buffer, unsigned int length)
    : m_buffer(buffer), m_capacity(length ? length - 1 : 0) {
    if (length > 0) m_buffer[0] = 0;
}

bool EPacket2::append(const char* bytes, unsigned int count) {
    if (count > m_capacity - m_position) {
        m_good = false;
        return false;
    }
    if (count == 0) return true;
    std::memcpy(m_buffer + m_position, bytes, count);
    return set_write_pos(m_position + count);
}

bool EPacket2::set_write_pos(unsigned int position) {
    if (position > m_capacity) return false;
    m_position = position;
    if (m_capacity > 0) m_buffer[position] = 0;
    return true;
}

void EPacket2::clear() {
    set_write_pos(0);
    m_good = true;
}

}  // namespace vestra_win
