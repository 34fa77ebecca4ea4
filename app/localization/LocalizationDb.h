#pragma once

#include <functional>

#include "engine/device/SQLiteDatabase.h"

namespace Engine {
class Files;
}

namespace Orvex::PlatformAPI {

// A translated text as the database keeps it.
struct DatabaseRecord {
    std::string Id, ObjectId, Name, Type, Language, Text;
};

// The translated texts on this device. It begins anew with those that were shipped with the game.
class LocalizationDb {
public:
    static constexpr const char* kName = "localization_db";

    explicit LocalizationDb(const Files& files);

    void GetAllTableItems(const std::function<void(DatabaseRecord&&)>& onItem);
    // False, with the reason in the log, when it could not be written.
    bool SetItem(const DatabaseRecord& record);
    void OpenQueue();  // everything until CloseQueue is written at once
    void CloseQueue();

private:
    std::unique_ptr<SQLiteDatabase> _db;  // none when it can't be opened
    std::optional<SQLiteStatement> _insert;
};

}  // namespace Orvex::PlatformAPI
