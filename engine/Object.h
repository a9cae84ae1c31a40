#pragma once

#include <utility>

namespace engine {

class Object;

namespace detail {
// Outlives the object it points to, for as long as somebody observes it. The object itself counts as one.
struct WeakAnchor {
    Object* object;
    int observers;
};
}  // namespace detail

// The base of everything that is shared: nodes, actions, textures, fonts. The last owner deletes it. Owners
// are Ref<T>, parents (for their children), running actions (for themselves) and the pool, which keeps every
// object from its creation to the end of the frame. Main thread only.
class Object {
public:
    Object() = default;
    Object(const Object&) = delete;
    Object& operator=(const Object&) = delete;
    virtual ~Object();

    // For Ref<T> and the engine's own lists; game code holds a Ref<T> instead.
    void retain() { ++m_owners; }
    void release();
    int owners() const { return m_owners; }

private:
    template <class T>
    friend class Weak;
    detail::WeakAnchor* anchor();

    int m_owners = 0;
    detail::WeakAnchor* m_anchor = nullptr;
};

// Keeps an object until the end of the frame, so that a fresh one can be passed around before it has an
// owner.
void keepUntilFrameEnd(Object* object);

// Called by the director when a frame is over. Deleting objects may add new ones: they go as well.
void drainPool();

// Makes a T, calls its init with the arguments and answers it, or null when init answers false. This is what
// every create function is made of: static Gauge* create(int max) { return make<Gauge>(max); }
template <class T, class... Arguments>
T* make(Arguments&&... arguments) {
    T* object = new T;
    keepUntilFrameEnd(object);
    return object->init(std::forward<Arguments>(arguments)...) ? object : nullptr;
}

// Owns: the object lives at least as long as this.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(T* object) : m_object(object) { hold(); }
    Ref(const Ref& other) : m_object(other.m_object) { hold(); }
    Ref(Ref&& other) noexcept : m_object(std::exchange(other.m_object, nullptr)) {}
    template <class U>
    Ref(const Ref<U>& other) : m_object(other.get()) {
        hold();
    }
    ~Ref() { drop(); }

    Ref& operator=(Ref other) noexcept {
        std::swap(m_object, other.m_object);
        return *this;
    }

    T* get() const { return m_object; }
    T* operator->() const { return m_object; }
    T& operator*() const { return *m_object; }
    operator T*() const { return m_object; }

private:
    void hold() {
        if (m_object) m_object->retain();
    }
    void drop() {
        if (m_object) std::exchange(m_object, nullptr)->release();
    }

    T* m_object = nullptr;
};

// Observes: turns null by itself when the object dies. For everything kept over a frame that may die
// meanwhile.
template <class T>
class Weak {
public:
    Weak() = default;
    Weak(T* object) { observe(object); }
    Weak(const Ref<T>& object) { observe(object.get()); }
    Weak(const Weak& other) { observe(other.get()); }
    ~Weak() { forget(); }

    Weak& operator=(const Weak& other) {
        if (this != &other) *this = other.get();
        return *this;
    }
    Weak& operator=(T* object) {
        forget();
        observe(object);
        return *this;
    }

    T* get() const { return m_anchor && m_anchor->object ? m_pointer : nullptr; }
    T* operator->() const { return get(); }
    T& operator*() const { return *get(); }
    operator T*() const { return get(); }

private:
    void observe(T* object) {
        if (!object) return;
        m_pointer = object;
        m_anchor = static_cast<Object*>(object)->anchor();
        ++m_anchor->observers;
    }
    void forget() {
        m_pointer = nullptr;
        detail::WeakAnchor* anchor = std::exchange(m_anchor, nullptr);
        if (anchor && --anchor->observers == 0) delete anchor;
    }

    T* m_pointer = nullptr;
    detail::WeakAnchor* m_anchor = nullptr;
};

}  // namespace engine
