#pragma once

#include <memory>
#include <mutex>
#include <vector>

namespace Corvane {

// Free objects of one type, for small things that are made very often; also for containers, which keep their
// memory. Any thread may use it.
template <class T>
class ObjectPool {
public:
    // The one that came back last, or a new one.
    static std::unique_ptr<T> GetObject() {
        {
            std::scoped_lock hold(_lock);
            if (!_pool.empty()) {
                auto object = std::move(_pool.back());
                _pool.pop_back();
                return object;
            }
        }
        return std::make_unique<T>();
    }

    // Resets it with its own Clear() or clear().
    static void PutObject(std::unique_ptr<T> object) {
        if constexpr (requires { object->Clear(); })
            object->Clear();
        else if constexpr (requires { object->clear(); })
            object->clear();
        std::scoped_lock hold(_lock);
        _pool.push_back(std::move(object));
    }

    static void Clear() {
        std::scoped_lock hold(_lock);
        _pool.clear();
    }

private:
    static inline std::mutex _lock;
    static inline std::vector<std::unique_ptr<T>> _pool;
};

}  // namespace Corvane
