#include "maps/TileCache.h"

#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/device/SQLiteDatabase.h"
#include "maps/Logging.h"

namespace Corvane::Platform::Maps {

// The file with its statements. A database that can't be used is made anew; without any, nothing is found.
class TileDatabase {
public:
    TileDatabase(const std::filesystem::path& file, int64_t mostBytes) : _mostBytes(mostBytes) {
        if (!Open(file)) {
            _open.reset();
            Engine::Files::Delete(file);
            if (!Open(file)) _open.reset(), LogError("No cache for the map in " + file.string());
        }
    }

    void Together(const std::function<void()>& work) {
        Guard([&] { _open->db.ExecuteNonQuery("begin transaction;"); });
        work();
        Guard([&] { _open->db.ExecuteNonQuery("commit transaction;"); });
    }

    TileDataPtr Find(const TileCoord& coord, int epoch) {
        TileDataPtr found;
        Guard([&] {
            auto& find = _open->find;
            find.BindValues(int64_t(coord.Index()));
            if (find.Step() && find.GetInt64Value(0) == epoch)
                found = std::make_shared<TileData>(
                    TileData{coord, epoch, find.GetBlobValue(1), find.GetBlobValue(2)});
            find.Reset();
            Run(_open->touch, int64_t(coord.Index()));
        });
        return found;
    }
    void Set(const TileData& tile) {
        Guard([&] {
            const auto key = int64_t(tile.coord.Index());
            Delete(key);
            const auto cost = int64_t(tile.tile.size() + tile.labels.size());
            Run(_open->set, key, int64_t(tile.epoch), cost, Engine::Blob{tile.tile},
                Engine::Blob{tile.labels});
            _open->bytes += cost;
            Run(_open->fetched, int64_t(tile.epoch), Now());
            Trim();
        });
    }
    void Delete(int64_t key) {
        Guard([&] {
            auto& cost = _open->cost;
            cost.BindValues(key);
            if (cost.Step()) _open->bytes -= cost.GetInt64Value(0);
            cost.Reset();
            Run(_open->remove, key);
        });
    }

private:
    static constexpr int kVersion = 4;

    struct Statements {
        explicit Statements(const std::filesystem::path& file) : db(file) {}
        Engine::SQLiteDatabase db;
        Engine::SQLiteStatement find, cost, touch, set, remove, oldest, fetched;
        int64_t bytes = 0;
    };

    // In units of 100 ns since 1601.
    static int64_t Now() {
        using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;
        constexpr int64_t k1970 = 116'444'736'000'000'000;
        return k1970 + std::chrono::floor<Ticks>(std::chrono::system_clock::now().time_since_epoch()).count();
    }
    template <class... Values>
    static void Run(Engine::SQLiteStatement& statement, const Values&... values) {
        statement.BindValues(values...);
        statement.TryExecuteNonQuery();
        statement.ClearBindings();
    }
    void Guard(const std::function<void()>& work) {
        if (_open) Engine::Log::Guard("The map's cache", work);
    }

    bool Open(const std::filesystem::path& file) {
        bool good = false;
        Engine::Log::Guard(file.string(), [&] {
            std::filesystem::create_directories(file.parent_path());
            _open = std::make_unique<Statements>(file);
            auto& db = _open->db;
            db.ExecuteNonQuery("create table if not exists version(ver integer);");
            auto version = db.PrepareStatement("select ver from version;");
            const int known = version.Step() ? version.GetIntValue(0) : 0;
            version.Reset();
            if (known != 0 && known != kVersion) return;
            if (known == 0) {
                db.ExecuteNonQuery(
                    "create table cache(key integer primary key, epoch integer, cost integer, tileData blob, "
                    "labelData blob, last_access integer);");
                db.ExecuteNonQuery("create index idx1 on cache(last_access);");
                db.ExecuteNonQuery("insert into version (ver) values (?);", kVersion);
            }
            db.ExecuteNonQuery(
                "create table if not exists epochs(epoch integer primary key, last_fetched integer);");
            db.ExecuteNonQuery("PRAGMA temp_store = MEMORY;");
            db.ExecuteNonQuery("PRAGMA synchronous = OFF;");  // what a power cut damages is made anew
            db.ExecuteNonQuery("vacuum;");
            _open->find = db.PrepareStatement("select epoch, tileData, labelData from cache where key = ?;");
            _open->cost = db.PrepareStatement("select cost from cache where key = ?;");
            _open->touch = db.PrepareStatement(
                "update cache set last_access = strftime('%s', 'now', 'utc') where key = ?;");
            _open->set = db.PrepareStatement(
                "insert or replace into cache (key, epoch, cost, tileData, labelData, last_access) values "
                "(?, ?, ?, ?, ?, strftime('%s', 'now', 'utc'));");
            _open->remove = db.PrepareStatement("delete from cache where key = ?;");
            _open->fetched =
                db.PrepareStatement("insert or replace into epochs (epoch, last_fetched) values (?, ?);");
            _open->oldest =
                db.PrepareStatement("select key from cache order by last_access asc, rowid asc limit 1;");
            auto sum = db.PrepareStatement("select sum(cost) from cache;");
            if (sum.Step()) _open->bytes = sum.GetInt64Value(0);
            good = true;
        });
        return good;
    }

    // To three quarters at once, so that not every tile costs another.
    void Trim() {
        if (_open->bytes <= _mostBytes) return;
        while (_open->bytes > _mostBytes / 4 * 3) {
            auto& oldest = _open->oldest;
            const bool any = oldest.Step();
            const int64_t key = any ? oldest.GetInt64Value(0) : 0;
            oldest.Reset();
            if (!any) break;
            Delete(key);
        }
    }

    const int64_t _mostBytes;
    std::unique_ptr<Statements> _open;
};

TileCache::TileCache(std::filesystem::path file, bool atOnce, int64_t mostBytes)
    : _file(std::move(file)), _mostBytes(mostBytes) {
    if (atOnce)
        _atOnce = std::make_unique<TileDatabase>(_file, _mostBytes);
    else
        _thread = std::jthread([this](std::stop_token stop) { Work(stop); });
}
TileCache::~TileCache() = default;

void TileCache::Do(Job job) {
    if (_atOnce) return job(*_atOnce);
    const std::scoped_lock hold(_lock);
    _jobs.push_back(std::move(job));
    _wake.notify_one();
}

void TileCache::Work(std::stop_token stop) {
    TileDatabase database(_file, _mostBytes);
    for (std::unique_lock hold(_lock);;) {
        _wake.wait(hold, stop, [this] { return !_jobs.empty(); });
        if (_jobs.empty()) return;
        std::deque<Job> jobs = std::exchange(_jobs, {});
        hold.unlock();
        database.Together([&] {
            for (const Job& job : jobs) job(database);
        });
        hold.lock();
    }
}

Engine::Task<TileDataPtr> TileCache::Read(TileCoord coord, int epoch) {
    struct Answer {
        std::atomic<bool> there = false;
        TileDataPtr tile;
    };
    const auto answer = std::make_shared<Answer>();
    Do([answer, coord, epoch](TileDatabase& database) {
        answer->tile = database.Find(coord, epoch);
        answer->there = true;
    });
    while (!answer->there) co_await Engine::NextFrame();
    co_return answer->tile;
}

void TileCache::Write(TileDataPtr tile) {
    Do([tile = std::move(tile)](TileDatabase& database) { database.Set(*tile); });
}

void TileCache::Forget(TileCoord coord) {
    Do([coord](TileDatabase& database) { database.Delete(int64_t(coord.Index())); });
}

}  // namespace Corvane::Platform::Maps
