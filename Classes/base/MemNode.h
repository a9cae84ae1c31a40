#pragma once

#include <array>
#include <memory>
#include <utility>

#include "base/Packets.h"
#include "base/Queue.h"

namespace vestra_win {

// A byte buffer with a read and a write position: every request and every push frame lives in one. Its memory
// is taken once. Behind the last byte written there is always a zero; 128 bytes beyond size() leave room for
// it and for a small header.
class MemNode {
public:
    static constexpr unsigned int kSlack = 128;

    MemNode() = default;
    MemNode(const MemNode&) = delete;
    MemNode& operator=(const MemNode&) = delete;

    // Takes memory for `size` usable bytes. A node that has memory keeps it and is only emptied.
    void init(unsigned int size);
    void clear();

    // False, and nothing happens, when the bytes do not fit.
    bool push(const char* bytes, unsigned int count);
    template <class T, class = std::enable_if_t<isPacketValue<T>>>
    bool push(T value) {
        return push(reinterpret_cast<const char*>(&value), sizeof value);
    }
    // False, and nothing happens, when fewer bytes are left.
    bool pop(char* target, unsigned int count);

    char* get_buff() { return m_buffer.get(); }
    const char* get_buff() const { return m_buffer.get(); }
    unsigned int size() const { return m_capacity ? m_capacity - kSlack : 0; }
    unsigned int get_write_pos() const { return m_writePosition; }
    unsigned int get_read_pos() const { return m_readPosition; }
    // For who fills get_buff() by himself. False, and nothing moves, beyond the memory or what was written.
    bool set_write_pos(unsigned int position);
    bool set_read_pos(unsigned int position);

private:
    std::unique_ptr<char[]> m_buffer;
    unsigned int m_capacity = 0;
    unsigned int m_readPosition = 0;
    unsigned int m_writePosition = 0;
};

// Idle nodes in `Classes` sizes, each a multiple of `Step` bytes, so that ordinary requests take no new
// memory. A node belongs to its taker until he gives it back. Main thread only.
template <unsigned int Step, unsigned int Classes>
class Allocator {
public:
    Allocator() = default;
    Allocator(const Allocator&) = delete;
    Allocator& operator=(const Allocator&) = delete;
    ~Allocator() { destroy_allocator(); }

    void init_allocator(unsigned int nodesPerClass) {
        for (unsigned int i = 0; i < Classes; ++i) {
            for (unsigned int n = 0; n < nodesPerClass; ++n)
                m_idle[i].push(make((i + 1) * Step));
        }
    }

    // Empty, with room for `size` bytes or more. What is larger than the largest class, or 0, is made to
    // measure.
    MemNode* query_node(unsigned int size) {
        if (size == 0 || size > Step * Classes) return make(size);
        unsigned int group = (size - 1) / Step;
        MemNode* node = m_idle[group].pop();
        if (!node) return make((group + 1) * Step);
        node->clear();
        return node;
    }

    void recover_node(MemNode* node) {
        if (!node) return;
        unsigned int size = node->size();
        if (size == 0 || size > Step * Classes || size % Step != 0) {
            delete node;
            return;
        }
        node->clear();
        m_idle[size / Step - 1].push(node);
    }

    void destroy_allocator() {
        for (auto& queue : m_idle) {
            while (MemNode* node = queue.pop())
                delete node;
        }
    }

private:
    static MemNode* make(unsigned int size) {
        auto node = std::make_unique<MemNode>();
        node->init(size);
        return node.release();
    }

    std::array<Queue<EmptyLock, MemNode>, Classes> m_idle;
};

// Agreed with callers elsewhere

// Creates and destroys objects for callers that keep raw pointers.
class Malloc {
public:
    template <class T, class... Arguments>
    static T* new_object(Arguments&&... arguments) {
        return new T(std::forward<Arguments>(arguments)...);
    }
    template <class T>
    static void delete_object(T* object) {
        delete object;
    }
};

class Memory {
public:
    static void enable_mem_leak_check() {}  // the sanitizers do that here
};

}  // namespace vestra_win
