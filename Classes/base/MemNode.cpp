#include "base/MemNode.h"

namespace vestra_win {

void MemNode::init(unsigned int size) {
    if (!m_buffer) {
        m_capacity = size + kSlack;
        m_buffer.reset(new char[m_capacity]);
    }
    clear();
}

void MemNode::clear() {
    m_readPosition = 0;
    m_writePosition = 0;
    if (m_buffer) m_buffer[0] = 0;
}

bool MemNode::push(const char* bytes, unsigned int count) {
    if (!m_buffer || count >= m_capacity - m_writePosition) return false;
    if (count > 0) std::memcpy(m_buffer.get() + m_writePosition, bytes, count);
    return set_write_pos(m_writePosition + count);
}

bool MemNode::pop(char* target, unsigned int count) {
    if (count > m_writePosition - m_readPosition) return false;
    if (count > 0) std::memcpy(target, m_buffer.get() + m_readPosition, count);
    m_readPosition += count;
    return true;
}

bool MemNode::set_write_pos(unsigned int position) {
    if (!m_buffer || position >= m_capacity) return false;
    m_writePosition = position;
    m_readPosition = std::min(m_readPosition, position);
    m_buffer[position] = 0;
    return true;
}

bool MemNode::set_read_pos(unsigned int position) {
    if (position > m_writePosition) return false;
    m_readPosition = position;
    return true;
}

}  // namespace vestra_win
