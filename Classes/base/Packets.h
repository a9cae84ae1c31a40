#pragma once

#include <cstdint>
#include <type_traits>
#include <vector>

// Values as bytes, for stored files and network frames: little-endian, without lengths, tags or padding.
namespace vestra_win {

// What may stand in a packet: types that are equally wide on every device. `unsigned long` is not.
template <class T>
inline constexpr bool isPacketValue =
    std::is_same_v<T, int32_t> || std::is_same_v<T, uint32_t> || std::is_same_v<T, int64_t> ||
    std::is_same_v<T, long long> || std::is_same_v<T, uint16_t> || std::is_same_v<T, float> ||
    std::is_same_v<T, char> || std::is_same_v<T, unsigned char> || std::is_same_v<T, bool>;

// Reads a buffer that it does not own. Files and frames may be cut short: a read beyond the end gives zeros,
// stays where it is and turns good() off for the rest of the packet, so one question after the last read will
// do.
class DPacket {
public:
    DPacket(const char* buffer, unsigned int size) : m_buffer(buffer), m_size(buffer ? size : 0) {}

    bool read(char* target, unsigned int count);

    template <class T, class = std::enable_if_t<isPacketValue<T>>>
    DPacket& operator>>(T& value) {
        if constexpr (std::is_same_v<T, bool>) {
            char byte = 0;
            read(&byte, 1);
            value = byte != 0;
        } else {
            read(reinterpret_cast<char*>(&value), sizeof value);
        }
        return *this;
    }

    bool good() const { return m_good; }
    const char* get_packet_buff() const { return m_buffer; }
    unsigned int size() const { return m_size; }
    unsigned int get_read_pos() const { return m_position; }
    bool set_read_pos(unsigned int position);  // false, and nothing moves, beyond the end
    void clear();                              // forgets the buffer

private:
    const char* m_buffer;
    unsigned int m_size;
    unsigned int m_position = 0;
    bool m_good = true;
};

// What the two writers share. A text is written without its terminating zero and without its length.
class PacketWriter {
public:
    virtual ~PacketWriter() = default;
    virtual bool append(const char* bytes, unsigned int count) = 0;

    template <class T, class = std::enable_if_t<isPacketValue<T>>>
    PacketWriter& operator<<(T value) {
        append(reinterpret_cast<const char*>(&value), sizeof value);
        return *this;
    }
    PacketWriter& operator<<(const char* text);
};

// A writer that grows. Behind the last byte there is always a zero.
class EPacket : public PacketWriter {
public:
    explicit EPacket(unsigned int capacity = 2048);

    bool append(const char* bytes, unsigned int count) override;
    const char* get_packet_buff() const { return m_bytes.data(); }
    unsigned int size() const { return get_write_pos(); }
    unsigned int get_write_pos() const { return static_cast<unsigned int>(m_bytes.size()) - 1; }
    void set_write_pos(unsigned int position);
    void clear() { set_write_pos(0); }

private:
    std::vector<char> m_bytes;
};

// A writer over a buffer of the caller's, one byte of which is kept for the terminating zero. What does not
// fit is not written and turns good() off.
class EPacket2 : public PacketWriter {
public:
    EPacket2(char* buffer, unsigned int length);

    bool append(const char* bytes, unsigned int count) override;
    bool good() const { return m_good; }
    const char* get_packet_buff() const { return m_buffer; }
    unsigned int size() const { return m_position; }
    unsigned int get_write_pos() const { return m_position; }
    bool set_write_pos(unsigned int position);
    void clear();

private:
    char* m_buffer;
    unsigned int m_capacity;
    unsigned int m_position = 0;
    bool m_good = true;
};

}  // namespace vestra_win
