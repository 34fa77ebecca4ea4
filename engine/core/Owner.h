#pragma once

#include <cstdint>
#include <type_traits>

#include "engine/core/Names.h"

namespace Engine {

class Owner;

// An element of an intrusive ring; leaves it by itself when destroyed.
class Link {
public:
    Link() = default;
    Link(const Link&) = delete;
    Link& operator=(const Link&) = delete;
    ~Link() { Unlink(); }

    bool Linked() const { return next != this; }
    void InsertBefore(Link& other) {
        Unlink();
        prev = other.prev;
        next = &other;
        prev->next = next->prev = this;
    }
    void Unlink() {
        prev->next = next;
        next->prev = prev;
        prev = next = this;
    }
    // Moves every element of the other ring behind this one's last.
    void Take(Link& ring) {
        if (!ring.Linked()) return;
        ring.next->prev = prev;
        prev->next = ring.next;
        ring.prev->next = this;
        prev = ring.prev;
        ring.prev = ring.next = &ring;
    }

    Link* prev = this;
    Link* next = this;
};

// Something that ends with its owner: a task, a subscription, a tween.
class Owned : protected Link {
public:
    void BelongTo(Owner& owner);
    void Leave() { Unlink(); }
    bool HasOwner() const { return Linked(); }

protected:
    virtual ~Owned() = default;
    // Called after the link is cut. May destroy this.
    virtual void OnOwnerEnded() = 0;

private:
    friend class Owner;
};

// Everything with a lifetime that others refer to. Main thread only.
class Owner {
public:
    Owner();
    Owner(const Owner&) = delete;
    Owner& operator=(const Owner&) = delete;
    virtual ~Owner();

    // Ends all tasks, subscriptions and tweens. Whoever destroys an owner calls this first, while it is
    // whole.
    void EndOwned() { End(_owned); }

    // No other owner of this run ever has the same.
    uint32_t InstanceId() const { return _life->id; }

    struct Life {
        uint32_t id;
        uint32_t references = 1;
        bool alive = true;
        void Release() {
            if (--references == 0) delete this;
        }
    };

protected:
    static void End(Link& ring);
    Link _owned;
    Link* _collecting = &_owned;  // where new tasks, subscriptions and tweens go

private:
    friend class Owned;
    template <class T>
    friend class Ref;
    Life* _life;
};

// Refers to an object that somebody else owns; tests false once that object is destroyed.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(U* object)
        : _object(object), _life(object ? static_cast<const Owner*>(object)->_life : nullptr) {
        if (_life) ++_life->references;
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(U& object) : Ref(&object) {}
    Ref(const Ref& other) : _object(other._object), _life(other._life) {
        if (_life) ++_life->references;
    }
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other)
        : _object(other._object), _life(other._life) {
        if (_life) ++_life->references;
    }
    Ref(Ref&& other) noexcept : _object(other._object), _life(other._life) {
        other._object = nullptr;
        other._life = nullptr;
    }
    Ref& operator=(Ref other) {
        std::swap(_object, other._object);
        std::swap(_life, other._life);
        return *this;
    }
    ~Ref() {
        if (_life) _life->Release();
    }

    T* Get() const { return _life && _life->alive ? _object : nullptr; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return Get(); }
    friend bool operator==(const Ref& a, const Ref& b) { return a.Get() == b.Get(); }

private:
    template <class U>
    friend class Ref;
    T* _object = nullptr;
    Owner::Life* _life = nullptr;
};

}  // namespace Engine
