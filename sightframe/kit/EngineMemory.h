#pragma once

#include <atomic>
#include <cstdint>
#include <utility>

namespace Sightframe {

// How much memory the engine is taken to hold for us, in bytes: what is never given back shows here.
class EngineMemory {
public:
    static int64_t InUse() { return _inUse; }

    // Counts as long as it is there. A copy counts nothing: it only repeats what the engine said.
    class Share {
    public:
        Share() = default;
        explicit Share(int64_t bytes) : _bytes(bytes) { _inUse += bytes; }
        Share(const Share&) {}
        Share(Share&& other) noexcept : _bytes(std::exchange(other._bytes, 0)) {}
        Share& operator=(Share other) noexcept {
            std::swap(_bytes, other._bytes);
            return *this;
        }
        ~Share() { _inUse -= _bytes; }

    private:
        int64_t _bytes = 0;
    };

private:
    static inline std::atomic<int64_t> _inUse = 0;
};

}  // namespace Sightframe
