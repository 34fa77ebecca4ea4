#pragma once

#include <cstdint>
#include <map>

// How often this program has allocated memory so far.
int64_t Allocations();

// How often a frame allocates in a steady state: what happens only now and then, such as an answer of the
// server, doesn't count.
class SteadyFrames {
public:
    void Run(const auto& frame) {
        const int64_t before = Allocations();
        frame();
        ++_frames[Allocations() - before];
    }
    double Median() const {
        int64_t all = 0, passed = 0;
        for (const auto& [allocations, frames] : _frames) all += frames;
        for (const auto& [allocations, frames] : _frames)
            if ((passed += frames) * 2 >= all) return double(allocations);
        return 0;
    }

private:
    std::map<int64_t, int64_t> _frames;
};
