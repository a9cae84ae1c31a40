#include "engine/Object.h"

#include <vector>

namespace engine {

namespace {

// Never destroyed: objects that end after the program's main part may still hand others over.
std::vector<Ref<Object>>& pool() {
    static auto* objects = new std::vector<Ref<Object>>;
    return *objects;
}

// While an object is being deleted, references made and dropped by its destructor must not delete it again.
constexpr int kDying = 1 << 30;

}  // namespace

Object::~Object() {
    if (!m_anchor) return;
    m_anchor->object = nullptr;
    if (--m_anchor->observers == 0) delete m_anchor;
}

void Object::release() {
    if (--m_owners > 0) return;
    if (m_anchor) m_anchor->object = nullptr;  // observers see it gone before its destructor runs
    m_owners = kDying;
    delete this;
}

detail::WeakAnchor* Object::anchor() {
    if (!m_anchor) m_anchor = new detail::WeakAnchor{m_owners >= kDying ? nullptr : this, 1};
    return m_anchor;
}

void keepUntilFrameEnd(Object* object) {
    pool().emplace_back(object);
}

void drainPool() {
    while (!pool().empty()) {
        std::vector<Ref<Object>> objects;
        objects.swap(pool());
    }
}

}  // namespace engine
