#pragma once

#include <condition_variable>
#include <deque>
#include <filesystem>
#include <functional>
#include <mutex>
#include <thread>

#include "engine/core/Task.h"
#include "maps/TileData.h"

namespace Corvane::Platform::Maps {

class TileDatabase;

// Keeps tiles in a file, so that the map is there without the network; those not seen for the longest time
// make room for others. A thread of its own works on the file.
class TileCache {
public:
    static constexpr int64_t kMostBytes = 30'000'000;

    // With `atOnce` everything is done inside the calls.
    TileCache(std::filesystem::path file, bool atOnce, int64_t mostBytes = kMostBytes);
    ~TileCache();  // writes what still waits

    // None when the file has no such tile of that epoch.
    Engine::Task<TileDataPtr> Read(TileCoord coord, int epoch);
    void Write(TileDataPtr tile);
    void Forget(TileCoord coord);

private:
    using Job = std::function<void(TileDatabase&)>;
    void Do(Job job);
    void Work(std::stop_token stop);

    const std::filesystem::path _file;
    const int64_t _mostBytes;
    std::unique_ptr<TileDatabase> _atOnce;
    std::mutex _lock;
    std::condition_variable_any _wake;
    std::deque<Job> _jobs;
    std::jthread _thread;  // ends first
};

}  // namespace Corvane::Platform::Maps
