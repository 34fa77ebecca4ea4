/*
 * Measures three pieces of geometry by themselves, without a game around them: going through the
 * fine tiles of a coarse one, finding the tile of a place, and cutting an outline into triangles.
 * Each input is computed, so runs can be compared.
 */
#include <benchmark/benchmark.h>

#include "runtime/math/H3.h"
#include "runtime/math/Triangulator.h"

using namespace Orvex;

namespace {

const LatLng kBerlin{52.52, 13.405};

// A large park: its tiles and where they lie.
void ParkTiles(benchmark::State& state) {
    H3Index park = geoToH3(kBerlin, 8);
    for (auto _ : state)
        for (H3Index tile : h3ToChildren(park, 12)) benchmark::DoNotOptimize(h3ToGeo(tile));
    // Counts tiles instead of rounds: four levels down, with seven children each, make 7^4 = 2401
    // a round.
    state.SetItemsProcessed(state.iterations() * maxUncompactSize({&park, 1}, 12));
}
BENCHMARK(ParkTiles);

void GeoToH3(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(geoToH3(kBerlin, 12));
}
BENCHMARK(GeoToH3);

void TriangulateOutline(benchmark::State& state) {
    std::vector<glm::vec3> outline;
    for (int i = 0; i < state.range(0); ++i) {
        // Nine lobes with small steps on them: the radius stays between 2 and 4.2, so the outline
        // has many inward corners but never crosses the centre.
        float angle = float(i) * 6.2831853f / float(state.range(0)),
              radius = 3 + std::sin(angle * 9) + i % 3 * 0.1f;
        outline.emplace_back(radius * std::cos(angle), 0, radius * std::sin(angle));
    }
    for (auto _ : state) benchmark::DoNotOptimize(Triangulator::Triangulate(outline));
}
BENCHMARK(TriangulateOutline)->Arg(100)->Arg(1000);

}  // namespace
