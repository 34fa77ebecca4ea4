/*
 * Keeps one stack of free objects per type behind static functions: a caller takes an object out,
 * owns it through its unique_ptr, and hands it back to be reset and stacked for the next caller.
 * Ordinary types need CreatePool before the first get or put, while the list functions create
 * their pool on first use. Two kinds of lock are at work: one guards the registry of pools, and
 * each pool has its own for its stack. Taking and returning an object need only the pool's lock.
 */
#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/core/TypeName.h"

namespace Corvane {

// Free objects of each type, for small things that are made very often. Any thread may use it.
class ObjectPool {
public:
    struct UndefinedPoolException : std::logic_error {
        using logic_error::logic_error;
    };
    struct InvalidPoolTypeException : std::logic_error {
        using logic_error::logic_error;
    };

    // A type needs a pool before it is used; the first one that is created for it counts. `resetFunc` gets
    // each object that comes back.
    template <class T>
    static void CreatePool(std::function<std::unique_ptr<T>()> createFunc,
                           std::function<void(T&)> resetFunc) {
        Pool<T>& pool = PoolFor<T>();
        std::scoped_lock hold(_lock, pool.lock);
        // A repeated call changes nothing, so createObject and clearObject are written once and
        // stay fixed. GetObject and PutObject rely on that when they call them without the lock.
        if (pool.createObject) return;
        pool.createObject = std::move(createFunc);
        pool.clearObject = std::move(resetFunc);
        _pools.push_back(&pool);
    }
    template <class T>
    static void CreatePool(std::function<void(T&)> resetFunc = {}) {
        // A type without a default constructor still compiles with this overload and throws when
        // the call is made. Such a type needs the overload that takes a createFunc.
        if constexpr (std::is_default_constructible_v<T>)
            CreatePool<T>([] { return std::make_unique<T>(); }, std::move(resetFunc));
        else
            throw InvalidPoolTypeException("Can't create pool for class " + Engine::ShortTypeName(typeid(T)) +
                                           " because it doesn't have a parameterless constructor");
    }

    // The one that came back last, or a new one.
    template <class T>
    static std::unique_ptr<T> GetObject() {
        Pool<T>& pool = PoolFor<T>();
        {
            std::scoped_lock hold(pool.lock);
            if (!pool.createObject) ThrowUndefined(typeid(T), "get");
            if (!pool.free.empty()) {
                auto object = std::move(pool.free.back());
                pool.free.pop_back();
                return object;
            }
        }
        // Runs after the lock is released, so a slow constructor holds up nobody and a creator may
        // itself use this pool.
        return pool.createObject();
    }
    template <class T>
    static void PutObject(std::unique_ptr<T> object) {
        Pool<T>& pool = PoolFor<T>();
        {
            std::scoped_lock hold(pool.lock);
            if (!pool.createObject) ThrowUndefined(typeid(T), "put");
        }
        // The object still belongs to this call alone, so the reset needs no lock. If it throws,
        // the object is destroyed and not pooled.
        if (pool.clearObject) pool.clearObject(*object);
        std::scoped_lock hold(pool.lock);
        pool.free.push_back(std::move(object));
    }

    // Lists keep their memory; they need no pool to be created.
    template <class T>
    static std::unique_ptr<std::vector<T>> GetList() {
        CreateListPool<T>();
        return GetObject<std::vector<T>>();
    }
    template <class T>
    static void PutList(std::unique_ptr<std::vector<T>> list) {
        CreateListPool<T>();
        PutObject(std::move(list));
    }
    template <class Range>
    static auto ToPooledList(const Range& source) {
        auto list = GetList<std::decay_t<decltype(*std::begin(source))>>();
        // Reuses the memory the pooled list already has and grows it only for a longer source.
        list->assign(std::begin(source), std::end(source));
        return list;
    }

    // Forgets all free objects.
    static void Clear() {
        std::scoped_lock hold(_lock);
        for (PoolBase* pool : _pools) pool->Clear();
    }

private:
    // What Clear has to know of a pool without knowing its type.
    struct PoolBase {
        virtual ~PoolBase() = default;
        virtual void Clear() = 0;
        std::mutex lock;
    };
    template <class T>
    struct Pool final : PoolBase {
        void Clear() override {
            // Declared before the lock and thus destroyed after it: the objects' destructors run
            // when the pool's lock is free again, and may put other objects back.
            std::vector<std::unique_ptr<T>> ending;
            std::scoped_lock hold(lock);
            ending.swap(free);
        }
        std::function<std::unique_ptr<T>()> createObject;
        std::function<void(T&)> clearObject;
        std::vector<std::unique_ptr<T>> free;
    };
    // Never destroyed: objects come back until the program's very end.
    template <class T>
    static Pool<T>& PoolFor() {
        static Pool<T>& pool = *new Pool<T>;
        return pool;
    }
    template <class T>
    static void CreateListPool() {
        // A local static is initialised once per element type, even when threads race, so later
        // calls skip both locks.
        static const bool created = (CreatePool<std::vector<T>>([](auto& list) { list.clear(); }), true);
        (void)created;
    }
    [[noreturn]] static void ThrowUndefined(const std::type_info& type, const char* what) {
        throw UndefinedPoolException(std::string("Attempt to ") + what + " pooled object of type " +
                                     Engine::ShortTypeName(type) + " when pool has not been created");
    }

    // Guards _pools. Being constant-initialised, it is ready even for code that runs before main.
    static inline constinit std::mutex _lock;
    static inline std::vector<PoolBase*> _pools;
};

}  // namespace Corvane
