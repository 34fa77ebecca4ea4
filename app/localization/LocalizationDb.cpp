#include "app/localization/LocalizationDb.h"

#include "engine/core/Log.h"
#include "engine/device/Files.h"

namespace Orvex::PlatformAPI {

LocalizationDb::LocalizationDb(const Files& files) {
    const auto shipped = files.Shipped() / kName;
    auto copy = files.Data() / kName;
    const bool mayWrite = !std::filesystem::exists(shipped) || Files::Copy(shipped, copy);
    if (!mayWrite) copy = shipped;
    Log::Guard(copy.string(), [&] {
        auto db = std::make_unique<SQLiteDatabase>(copy);
        if (!mayWrite) db->ExecuteNonQuery("PRAGMA query_only = TRUE;");
        // In a file it could outlive a crash and be played into the next run's fresh copy.
        db->ExecuteNonQuery("PRAGMA journal_mode = MEMORY;");
        db->ExecuteNonQuery(
            "CREATE TABLE IF NOT EXISTS items (HexId text primary key, ObjectId text, Name text, Type text, "
            "Language text, Text text, epoch integer, last_access integer);");
        _insert = db->PrepareStatement(
            "insert or replace into items (HexId, ObjectId, Name, Type, Language, Text, epoch, last_access) "
            "values (?, ?, ?, ?, ?, ?, ?, strftime('%s', 'now', 'utc'));");
        _db = std::move(db);
    });
}

void LocalizationDb::GetAllTableItems(const std::function<void(DatabaseRecord&&)>& onItem) {
    if (!_db) return;
    Log::Guard(kName, [&] {
        auto items = _db->PrepareStatement("select HexId, ObjectId, Name, Type, Language, Text from items;");
        while (items.Step())
            onItem({items.GetBlobValue(0), items.GetBlobValue(1), items.GetBlobValue(2),
                    items.GetBlobValue(3), items.GetBlobValue(4), items.GetBlobValue(5)});
    });
}

bool LocalizationDb::SetItem(const DatabaseRecord& record) {
    if (!_insert) return false;
    _insert->BindValues(record.Id, Blob{record.ObjectId}, record.Name, record.Type, record.Language,
                        Blob{record.Text}, int64_t(0));
    const bool written = _insert->TryExecuteNonQuery();
    _insert->ClearBindings();
    return written;
}

void LocalizationDb::OpenQueue() {
    if (_db) Log::Guard(kName, [&] { _db->ExecuteNonQuery("begin transaction;"); });
}
void LocalizationDb::CloseQueue() {
    if (_db) Log::Guard(kName, [&] { _db->ExecuteNonQuery("commit transaction;"); });
}

}  // namespace Orvex::PlatformAPI
