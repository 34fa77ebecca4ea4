/*
 * Checks the map from plain arithmetic up to the running game. The first tests need nothing but
 * numbers: coordinates, projection, the choice of tiles, containers and names. TownTiles then
 * downloads tiles from a MapServer the way they travel, so that both decoders can be tried on
 * whole tiles and on damaged ones. The last tests cover the choice of a provider, the cache on
 * disk, and MapTiles in a game whose network is switched off and on again.
 */
#include <gmock/gmock.h>

#include <fstream>
#include <random>

#include "engine/device/tests/TestFolder.h"
#include "maps/ByteReader.h"
#include "maps/MapTiles.h"
#include "maps/Mercator.h"
#include "maps/TileCache.h"
#include "maps/TileDecoder.h"
#include "protocol/world/GmmTile.pb.h"
#include "protocol/world/Tile.pb.h"
#include "runtime/messages/Message.h"
#include "standins/PlayedGame.h"
#include "standins/server/town/MapServer.h"

namespace Corvane::Platform::Maps {
namespace {

using Orvex::StandIns::MapServer;
using Orvex::StandIns::PlayedGame;
using testing::ElementsAre;
using testing::SizeIs;

const std::filesystem::path kContent = "content";

TEST(TileCoordTest, WrapsAroundTheGlobe) {
    // Level 2 has columns and rows 0 to 3. Columns go round the globe, so -1 becomes 3 and 4
    // becomes 0, while rows stop at the edge: 5 becomes 3 and -2 becomes 0.
    EXPECT_EQ(TileCoord(2, -1, 5), TileCoord(2, 3, 3));
    EXPECT_EQ(TileCoord(2, 4, -2), TileCoord(2, 0, 0));
    EXPECT_EQ(TileCoord(16, 10, 20).Index(), 0x415540000A00000A);
    EXPECT_EQ(TileCoord(16, 43, 80).Parent(2), TileCoord(14, 10, 20));
    EXPECT_EQ(TileCoord(1, 1, 1).Parent(2), TileCoord());
    std::vector<size_t> sizes;
    for (int radius = 0; radius < 8; ++radius) sizes.push_back(NeighborRing(radius).size());
    // These rings are not plain squares: a square one of radius 3 would have 24 tiles, not 20.
    EXPECT_THAT(sizes, ElementsAre(1, 8, 16, 20, 24, 40, 36, 48));
}

TEST(MercatorTest, LeadsToTheMapAndBack) {
    EXPECT_EQ(GetPosition({0, 0}), glm::dvec3(2048, 0, 2047));
    for (const LatLng& place : {LatLng{52.5, 13.4}, {-33.9, 151.2}, {65, -179.9}}) {
        const LatLng back = GetWorldLocation(GetPosition(place));
        EXPECT_NEAR(back.Latitude, place.Latitude, 1e-9);
        EXPECT_NEAR(back.Longitude, place.Longitude, 1e-9);
    }
    // Mercator runs to infinity at the pole, so the latitude has to be limited. The southern edge
    // lies 2048 below the equator, which is at 2047.
    EXPECT_NEAR(GetPosition({-90, 0}).z, -1, 1e-6) << "the pole lies at the edge";
    // Row 16384 of 32768 touches the equator, where a tile of level 15 is about 1221.6 metres
    // wide, and 30 / 1221.6 is 0.024557.
    EXPECT_NEAR(MetersToTilePercent(15, 16384, 30), 0.024557, 1e-6);
}

TEST(TileSelectionTest, TakesTheTilesAroundTheView) {
    const auto select = [](double latitude, double radius) {
        // A view names the longitude first, unlike LatLng. The last two numbers are the lowest and
        // the highest level allowed.
        return TileSelection({13.4, latitude, radius}, 0, 22);
    };
    // Tiles cover less ground away from the equator, so the same radius takes a coarser level at
    // 45 degrees than at 0.
    EXPECT_EQ(select(45, 500).middle.zoom, 17);
    EXPECT_THAT(select(45, 500).Tiles(), SizeIs(45));
    EXPECT_EQ(select(0, 500).middle.zoom, 18);
    EXPECT_THAT(select(0, 500).Tiles(), SizeIs(50));
    EXPECT_EQ(select(45, 500).Tiles().front(), select(45, 500).middle);
    const auto north = select(85.05, 500).Tiles();  // the last row once only
    EXPECT_EQ(
        std::set(north.begin(), north.end(), [](auto& a, auto& b) { return a.Index() < b.Index(); }).size(),
        north.size());
    EXPECT_FALSE(select(90, 500).Tiles().empty()) << "where a tile has no width";
    EXPECT_TRUE(TileSelection({0, 0, 500}, 1, 0).Tiles().empty());
}

TEST(TileContainerTest, OpensOnlyWhatBelongsToTheTile) {
    const TileSecrets secrets = TileSecrets::Load(kContent);
    const TileCoord tile(16, 40, 81);
    const std::string plain = std::string(5000, 'a') + "b",
                      closed = CloseContainer(secrets, tile, 3, 7, plain);
    EXPECT_LT(closed.size(), 200u);
    EXPECT_EQ(OpenContainer(secrets, tile, closed), plain);
    EXPECT_NE(CloseContainer(secrets, tile, 3, 8, plain), closed);
    const auto why = [&](std::string container, const TileCoord& of) -> std::string {
        try {
            return OpenContainer(secrets, of, container) == plain ? "opened" : "other";
        } catch (const std::exception& failure) {
            return failure.what();
        }
    };
    std::string other = closed;
    other[3] = 'U';
    // The number is read with its highest byte first, so a 'U' (0x55) as the fourth byte changes
    // only the lowest one: 1146241365 is 0x44524155.
    EXPECT_EQ(why(other, tile), "corrupted tile data, bad magic. 1146241365");
    other = closed;
    other[5] = 8;
    EXPECT_EQ(why(other, tile), "unexpected tile format, wanted v3, got 8");
    // A container is bound to its coordinate. An exception and wrong content both pass here, since
    // only getting the right content would be a mistake.
    EXPECT_NE(why(closed, TileCoord(16, 41, 81)), "opened");
    EXPECT_NE(why(closed.substr(0, 10), tile), "opened");
}

TEST(TileContainerTest, NamesTiles) {
    const TileSecrets secrets = TileSecrets::Load(kContent);
    const std::string name = TileName(secrets, TileCoord(14, 10, 20), 3, 16);
    EXPECT_TRUE(name.ends_with("%3D"));
    EXPECT_EQ(name.find_first_of("/+="), name.npos);
    EXPECT_NE(TileName(secrets, TileCoord(14, 10, 20), 3, 15), name);
    EXPECT_EQ(FormatPrintf("?v=%d&t=%s", 7, "N%3D"), "?v=7&t=N%3D");
    EXPECT_EQ(FormatPrintf("%05d/%3s", 42, "N"), "00042/N");
    EXPECT_EQ(FormatPrintf("%5d,%s", 42, "N"), "   42,N");
    EXPECT_THROW(FormatPrintf("%x%d%s", 7, "N"), std::invalid_argument);
    EXPECT_THROW(FormatPrintf("%d", 7, "N"), std::invalid_argument);
    // A huge width must not make a huge string: the number fills 111 places, and the N is one
    // more.
    EXPECT_EQ(FormatPrintf("%" + std::string(1'000'000, '1') + "d%s", 7, "N").size(), 112u);
}

// Every tile of the town, as it travels.
struct TownTiles : testing::Test {
    Engine::FrameLoop loop;
    MapServer server{kContent, [] { return MapServer::Places{{52.5163, 13.3777}}; }, true};
    const TileSecrets secrets = TileSecrets::Load(kContent);
    const MapComposition composition{MapServer::Settings()};

    // A tile from a bundle is asked for by the name of its parent, with its own level added to the
    // name. With an offset of 1, a tile of level 17 is found under its parent of level 16.
    std::string Download(const TileCoord& coord) {
        const auto source = composition.Find(coord);
        std::optional<int> level;
        TileCoord asked = coord;
        if (const auto offset = BundleZoomOffset(*source.provider, coord.zoom)) {
            asked = coord.Parent(*offset);
            level = coord.zoom;
        }
        auto answer = server.RequestAsync(source.provider->base_url() +
                                          FormatPrintf(source.provider->query_format(), source.epoch,
                                                       TileName(secrets, asked, source.epoch, level)));
        EXPECT_TRUE(answer.Done());
        return answer.Take().bytes;
    }
    static TileCoord At(int level) {
        return TileCoord(level, int64_t(WebMercator::FromLongitude(13.3777, level)),
                         int64_t(WebMercator::FromLatitude(52.5163, level)));
    }
    TileData Land(int level) {
        const auto answer = Orvex::ParseMessage<Proto::TEMP::MapTileDataProto>(Download(At(level)));
        return {At(level), 3, answer->tile_data(), answer->label_data()};
    }
    // A bundle is closed for the parent's coordinate and holds the parent's 4 children. The wanted
    // one is written as bytes again, because DecodeBundleTile takes a single tile that is already
    // open.
    TileData Streets() {
        const TileCoord coord = At(17);
        const auto blob = Orvex::ParseMessage<Proto::TiledBlob>(Download(coord));
        const auto bundle = Orvex::ParseMessage<Proto::MapTileBundle>(
            OpenContainer(secrets, coord.Parent(1), blob->encoded_data()));
        EXPECT_EQ(bundle->tiles_size(), 4);
        for (const auto& tile : bundle->tiles())
            if (TileCoord(tile.zoom(), tile.x(), tile.y()) == coord)
                return {coord, 3, tile.SerializeAsString(), ""};
        throw std::logic_error("not in its bundle");
    }
};

TEST_F(TownTiles, BothFormatsTellWhatIsThere) {
    const MapTilePtr streets = DecodeBundleTile(Streets(), "en");
    EXPECT_GT(streets->All<BuildingFeature>().size(), 20u);
    EXPECT_GT(streets->All<BuildingFeature>()[0].height, 0);
    EXPECT_GT(streets->All<LinearFeature>().size(), 3u);
    for (const int level : {9, 12, 14}) {
        const TileData data = Land(level);
        const MapTilePtr land = DecodeVectorTile(secrets, *composition.Find(At(level)).provider, data, "en");
        int green = 0, roads = 0;
        land->ForEach<AreaFeature>(MapLayer::LANDUSE, kAnyKind, [&](const auto&) { ++green; });
        land->ForEach<LinearFeature>(MapLayer::ROADS, kAnyKind, [&](const auto&) { ++roads; });
        EXPECT_GT(green, 0) << level;
        EXPECT_GT(roads, 0) << level;
        EXPECT_EQ(land->copyright.year, 2026);
    }
}

TEST_F(TownTiles, DamagedOnesAreRefused) {
    const TileData streets = Streets(), land = Land(14);
    const std::string plain = OpenContainer(secrets, land.coord, land.tile);
    const auto provider = composition.Find(land.coord).provider;
    std::minstd_rand random(7);
    int refused = 0;
    for (int round = 0; round < 4000; ++round) {
        // Works on its own copy: overwrites three bytes, and about every fourth time cuts off the
        // end as well.
        const auto damage = [&](std::string bytes) {
            for (int i = 0; i < 3; ++i) bytes[random() % bytes.size()] = char(random());
            if (random() % 4 == 0) bytes.resize(random() % bytes.size());
            return bytes;
        };
        try {
            if (round % 2) {
                DecodeBundleTile({streets.coord, 3, damage(streets.tile), ""}, "en");
            } else {
                // The damage is done before closing, so the container still opens and it is the
                // parser that meets the damage.
                const std::string tile = CloseContainer(secrets, land.coord, 3, 1, damage(plain));
                DecodeVectorTile(secrets, *provider, {land.coord, 3, tile, ""}, "en");
            }
        } catch (const std::exception&) {
            ++refused;
        }
    }
    // Some damage still reads as valid data, so only a part of the 4000 rounds has to be refused.
    // What matters as much is that failures come as exceptions and not as crashes.
    EXPECT_GT(refused, 100);
}

TEST(MapCompositionTest, TheFirstAreaThatFitsCounts) {
    Proto::TEMP::MapCompositionRoot settings = MapServer::Settings();
    EXPECT_EQ(MapComposition(settings).Find(TileCoord(17, 5, 70000)).provider->name(), "streets");
    EXPECT_EQ(MapComposition(settings).Find(TileCoord(12, 5, 2000)).provider->name(), "land");
    EXPECT_FALSE(MapComposition(settings).Find(TileCoord(18, 5, 70000)));
    const auto before = MapComposition(settings).Find(TileCoord(12, 5, 2000));
    EXPECT_TRUE(before == MapComposition(settings).Find(TileCoord(12, 5, 2000)));
    // The settings are changed step by step, and later checks see the earlier changes too. Here a
    // new epoch alone makes the source a different one.
    settings.mutable_map_area(1)->set_epoch(4);
    EXPECT_FALSE(before == MapComposition(settings).Find(TileCoord(12, 5, 2000)));
    auto& range = *settings.mutable_map_provider(0)->add_bundle_zoom_range();
    range.set_min_zoom(17), range.set_max_zoom(18);
    // What contradicts itself leaves a gap, no more.
    EXPECT_FALSE(MapComposition(settings).Find(TileCoord(17, 5, 70000)));
    EXPECT_TRUE(MapComposition(settings).Find(TileCoord(12, 5, 2000)));
    settings.mutable_map_provider(1)->set_query_format("?v=%q");
    EXPECT_FALSE(MapComposition(settings).Find(TileCoord(12, 5, 2000)));
    settings.mutable_map_provider(0)->set_min_tile_level(INT32_MIN);
    settings.mutable_map_provider(0)->set_max_tile_level(INT32_MAX);
    // The levels are held to 0 to 22, even if a provider names the limits of int32.
    EXPECT_EQ(MapComposition(settings).MinLevel(), 0);
    EXPECT_EQ(MapComposition(settings).MaxLevel(), 22);
    *settings.add_map_provider() = settings.map_provider(0);
    // A provider that is there twice is no mere gap: the settings are refused as a whole.
    EXPECT_THROW(MapComposition{settings}, std::invalid_argument);
}

TEST(TileCacheTest, KeepsWhatWasSeenLast) {
    const Engine::TestFolder folder;
    const std::filesystem::path file = folder / "tiles";
    const auto tile = [](int x, int epoch, size_t size) {
        return std::make_shared<TileData>(
            TileData{TileCoord(16, x, 1), epoch, std::string(size, 'x'), "label"});
    };
    const auto has = [](TileCache& cache, int x, int epoch) {
        auto read = cache.Read(TileCoord(16, x, 1), epoch);
        EXPECT_TRUE(read.Done());
        const TileDataPtr found = read.Take();
        return found && found->labels == "label";
    };
    Engine::FrameLoop loop;
    {
        TileCache cache(file, true, 1000);
        // Four tiles of 200 bytes with 5 bytes of labels make 820, which fits into 1000. A fifth
        // would make 1025, so the first one written has to go.
        for (int x = 0; x < 4; ++x) cache.Write(tile(x, 1, 200));
        EXPECT_TRUE(has(cache, 0, 1));
        EXPECT_FALSE(has(cache, 0, 2));
        cache.Write(tile(4, 1, 200));
        EXPECT_FALSE(has(cache, 0, 1)) << "the oldest make room";
        EXPECT_TRUE(has(cache, 4, 1));
        cache.Forget(TileCoord(16, 3, 1));
        EXPECT_FALSE(has(cache, 3, 1));
    }
    // The block above has closed its cache, so this one reads what was kept on disk. It is a
    // temporary and closes at the end of the statement, before the file is overwritten.
    EXPECT_TRUE(has(*std::make_unique<TileCache>(file, true, 1000), 4, 1));
    std::ofstream(file) << "no database at all, but long enough to be taken for one";
    TileCache anew(file, true, 1000);
    anew.Write(tile(1, 1, 200));
    EXPECT_TRUE(has(anew, 1, 1));
}

TEST(MapTilesTest, ShowsTheMapAndKeepsItWithoutTheNetwork) {
    PlayedGame game;
    const ViewPoint berlin{13.3777, 52.5163, 500}, further{13.3777, 52.53, 500};
    game.WaitFor("Login");
    auto& tiles = game.game.Scene().Get<MapTiles>();
    EXPECT_FALSE(tiles.SetView(berlin)) << "nobody has signed in";
    game.LogIn();
    game.game.Scene().Get<Engine::Node>().Find("World")->Destroy();  // it has a view of its own
    game.Step();
    std::vector<std::string> heard;
    tiles.SetView({0, 0, 500});
    tiles.tileReady.Add([&](const MapTilePtr&) { heard.push_back("ready"); });
    tiles.tileDeleted.Add([&](const MapTilePtr&) { heard.push_back("deleted"); });
    game.WaitUntil([&] { return tiles.SetView(berlin) && !tiles.AreMapTilesLoading(); });
    // SetView may have been called many times while waiting, yet each of the 45 tiles is announced
    // only once.
    EXPECT_EQ(heard, std::vector<std::string>(45, "ready"));
    game.Run(1);
    EXPECT_THAT(heard, SizeIs(45));

    tiles.SetView(further);
    game.WaitUntil([&] { return !tiles.AreMapTilesLoading(); });
    EXPECT_THAT(tiles.Shown(), SizeIs(45));

    // From here on nothing can be downloaded. The view of berlin was loaded before and has to come
    // from what was kept; the one after it was not.
    game.outside.maps.reachable = false;
    heard.clear();
    tiles.SetView(berlin);
    game.WaitUntil([&] { return !tiles.AreMapTilesLoading(); });
    tiles.SetView({13.35, 52.53, 500});  // never seen
    game.Run(10);
    EXPECT_TRUE(tiles.Shown().empty());
    EXPECT_FALSE(tiles.AreMapTilesLoading()) << "whatever waits for the map goes on";
    game.outside.maps.reachable = true;
    // Nobody sets the view again: the missing tiles have to be asked for anew without it once the
    // network is back.
    game.WaitUntil([&] { return tiles.Shown().size() == 45; }, 120);

    // Who looks back sees the tiles that are still in use.
    const auto before = tiles.Shown();
    tiles.SetView(berlin);
    game.Run(1);
    tiles.SetView({13.35, 52.53, 500});
    // No step has run since SetView, so the tiles must be there at once, without loading.
    EXPECT_THAT(tiles.Shown(), testing::UnorderedElementsAreArray(before));
}

}  // namespace
}  // namespace Corvane::Platform::Maps
