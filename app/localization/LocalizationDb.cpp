/*
 * Keeps translated texts in an SQLite file and reads them back as records. The constructor picks
 * the file, and Open prepares the table and the insert statement; a failure there leaves _db
 * empty, and later reads then find nothing. Writes go through the one statement _insert, which
 * exists only when the file may be changed. Between OpenQueue and CloseQueue they form one
 * transaction.
 */
#include "app/localization/LocalizationDb.h"

#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/text/Culture.h"
#include "runtime/text/TextKey.h"

namespace Orvex::PlatformAPI {

// Small letters become capitals only for a key; a line such as "Gold" comes back unchanged.
std::string KeyOf(std::string_view id) {
    std::string capitals = ToUpper(id);
    return Utils::IsTextKey(capitals) ? capitals : std::string(id);
}

LocalizationDb::LocalizationDb(const Files& files) {
    const auto shipped = files.Shipped() / kName;
    const auto copy = files.Data() / kName;
    // After a failed copy the shipped file itself is opened, for reading only; without a shipped
    // file the one in the data folder is used and may be written.
    const bool mayWrite = !std::filesystem::exists(shipped) || Files::Copy(shipped, copy);
    Open(mayWrite ? copy : shipped, mayWrite);
}

void LocalizationDb::Open(const std::filesystem::path& file, bool mayWrite) {
    Log::Guard(file.string(), [&] {
        auto db = std::make_unique<SQLiteDatabase>(file);
        if (!mayWrite) db->ExecuteNonQuery("PRAGMA query_only = TRUE;");
        // In a file it could outlive a crash and be played into the next run's fresh copy.
        db->ExecuteNonQuery("PRAGMA journal_mode = MEMORY;");
        db->ExecuteNonQuery(
            "CREATE TABLE IF NOT EXISTS items (HexId text primary key, ObjectId text, Name text, Type text, "
            "Language text, Text text, epoch integer, last_access integer);");
        if (mayWrite)
            _insert = db->PrepareStatement(
                "insert or replace into items (HexId, ObjectId, Name, Type, Language, Text, epoch, "
                "last_access) values (?, ?, ?, ?, ?, ?, ?, strftime('%s', 'now', 'utc'));");
        // Kept only once all the steps above went through.
        _db = std::move(db);
    });
}

static DatabaseRecord Read(const SQLiteStatement& items) {
    // The columns are taken in the order of DatabaseRecord's fields, so a select that is read with
    // this must name them in that order.
    return {items.GetBlobValue(0), items.GetBlobValue(1), items.GetBlobValue(2),
            items.GetBlobValue(3), items.GetBlobValue(4), items.GetBlobValue(5)};
}

void LocalizationDb::GetAllTableItems(const std::function<void(DatabaseRecord&&)>& onItem) {
    if (!_db) return;
    Log::Guard(kName, [&] {
        auto items = _db->PrepareStatement("select HexId, ObjectId, Name, Type, Language, Text from items;");
        while (items.Step()) onItem(Read(items));
    });
}

std::optional<DatabaseRecord> LocalizationDb::FindItem(std::string_view objectId, std::string_view language) {
    std::optional<DatabaseRecord> record;
    if (!_db || objectId.empty()) return record;
    Log::Guard(kName, [&] {
        auto items = _db->PrepareStatement(
            "select HexId, ObjectId, Name, Type, Language, Text from items where ObjectId = ? and "
            "Language = ?;");
        const std::string key = KeyOf(objectId);
        // SetItem stores the id as a blob, and SQLite never finds a blob equal to a text, so it
        // has to be bound as a blob here too.
        items.BindValues(Blob{key}, language);
        if (items.Step()) record = Read(items);
    });
    return record;
}

int LocalizationDb::Size() {
    int size = 0;
    if (_db)
        Log::Guard(kName, [&] {
            auto count = _db->PrepareStatement("select count(ObjectId) from items;");
            if (count.Step()) size = count.GetIntValue(0);
        });
    return size;
}

// SQLite refuses this inside a transaction, so it can't be called between OpenQueue and
// CloseQueue.
void LocalizationDb::Vacuum() {
    if (_db) Log::Guard(kName, [&] { _db->ExecuteNonQuery("vacuum;"); });
}

bool LocalizationDb::SetItem(const DatabaseRecord& record) {
    // There is no statement when the file is read-only or didn't open.
    if (!_insert) return false;
    _insert->BindValues(record.Id, Blob{record.ObjectId}, record.Name, record.Type, record.Language,
                        Blob{record.Text}, int64_t(0));
    const bool written = _insert->TryExecuteNonQuery();
    _insert->ClearBindings();
    return written;
}

void LocalizationDb::ProcessInsertQueue() {
    // The queue is emptied first, so records that fail to be written are not kept for another try.
    const auto records = std::exchange(_queue, {});
    if (records.empty()) return;
    OpenQueue();
    for (const DatabaseRecord& record : records) SetItem(record);
    CloseQueue();
}

// Doesn't nest: SQLite reports an error for a second begin before the commit, so each call needs
// its CloseQueue.
void LocalizationDb::OpenQueue() {
    if (_db) Log::Guard(kName, [&] { _db->ExecuteNonQuery("begin transaction;"); });
}
void LocalizationDb::CloseQueue() {
    if (_db) Log::Guard(kName, [&] { _db->ExecuteNonQuery("commit transaction;"); });
}

}  // namespace Orvex::PlatformAPI
