#pragma once

#include <functional>

#include "engine/device/SQLiteDatabase.h"

namespace Engine {
class Files;
}

namespace Orvex::PlatformAPI {

// The key under which a text is kept: the same in small letters, unless it is the English text itself.
std::string KeyOf(std::string_view id);

// A translated text as the database keeps it.
struct DatabaseRecord {
    std::string Id, ObjectId, Name, Type, Language, Text;
};

// The translated texts on this device. It begins anew with those that were shipped with the game. Mistakes of
// the database are told in the log.
class LocalizationDb {
public:
    static constexpr const char* kName = "localization_db";

    explicit LocalizationDb(const Files& files);
    // That file itself, made when it is missing: for tools.
    explicit LocalizationDb(const std::filesystem::path& file) { Open(file, true); }

    void GetAllTableItems(const std::function<void(DatabaseRecord&&)>& onItem);
    // False, with the reason in the log, when it could not be written.
    bool SetItem(const DatabaseRecord& record);
    void OpenQueue();  // everything until CloseQueue is written at once
    void CloseQueue();
    // The same for records that come one by one.
    void AddInsertToQueue(DatabaseRecord record) { _queue.push_back(std::move(record)); }
    void ProcessInsertQueue();

    std::optional<DatabaseRecord> FindItem(std::string_view objectId, std::string_view language);
    int Size();
    void Vacuum();

private:
    void Open(const std::filesystem::path& file, bool mayWrite);

    std::unique_ptr<SQLiteDatabase> _db;  // none when it can't be opened
    std::optional<SQLiteStatement> _insert;
    std::vector<DatabaseRecord> _queue;
};

}  // namespace Orvex::PlatformAPI
