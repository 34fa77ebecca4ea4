/*
 * Wraps SQLite's C calls in objects that own their handles. A database prepares statements; a
 * statement is bound, stepped, read column by column and reset before it runs again. Return codes
 * go through ThrowOnError into exceptions, or into the log where raising is not wanted, as in the
 * Try calls and the closing of the database.
 */
#include "engine/device/SQLiteDatabase.h"

#include <sqlite3.h>

#include "engine/core/Log.h"

namespace Engine {

static std::string WithError(std::string_view message, int returnCode) {
    return std::string(message) + " (error '" + sqlite3_errstr(returnCode) + "')";
}

void SQLiteException::ThrowOnError(int returnCode, std::string_view message) {
    if (returnCode != SQLITE_OK) throw SQLiteException(WithError(message, returnCode));
}

// A step that went well gives one of these two codes and not SQLITE_OK, so ThrowOnError alone
// would raise for it.
static bool HasRun(int returnCode) { return returnCode == SQLITE_ROW || returnCode == SQLITE_DONE; }

bool SQLiteStatement::Step() {
    int result = sqlite3_step(_stmt.get());
    if (!HasRun(result)) SQLiteException::ThrowOnError(result);
    return result == SQLITE_ROW;
}

bool SQLiteStatement::ExecuteNonQuery() {
    int result = sqlite3_step(_stmt.get());
    Reset();  // raises what the step has met
    return result == SQLITE_DONE;
}

bool SQLiteStatement::TryExecuteNonQuery() {
    int result = sqlite3_step(_stmt.get());
    // A failed step shows here too, so that one failure leaves two lines: the reset's, then the
    // step's.
    TryReset();
    if (!HasRun(result)) Log::Error(WithError("Failed to execute SQLite statement", result));
    return result == SQLITE_DONE;
}

void SQLiteStatement::Reset() { SQLiteException::ThrowOnError(sqlite3_reset(_stmt.get())); }

void SQLiteStatement::TryReset() {
    if (int result = sqlite3_reset(_stmt.get())) Log::Error(WithError("SQLite call failed", result));
}

void SQLiteStatement::ClearBindings() { SQLiteException::ThrowOnError(sqlite3_clear_bindings(_stmt.get())); }

// SQLite takes a null pointer for NULL, so that empty values need one that is not.
static const char* Start(std::string_view bytes) { return bytes.empty() ? "" : bytes.data(); }

void SQLiteStatement::Bind(int index, std::string_view text) {
    SQLiteException::ThrowOnError(
        sqlite3_bind_text64(_stmt.get(), index, Start(text), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8));
}
void SQLiteStatement::Bind(int index, Blob blob) {
    SQLiteException::ThrowOnError(
        sqlite3_bind_blob64(_stmt.get(), index, Start(blob.bytes), blob.bytes.size(), SQLITE_TRANSIENT));
}
// The braces pick the int64_t overload; a plain int would call this one again without end.
void SQLiteStatement::Bind(int index, int value) { Bind(index, int64_t{value}); }
void SQLiteStatement::Bind(int index, int64_t value) {
    SQLiteException::ThrowOnError(sqlite3_bind_int64(_stmt.get(), index, value));
}
void SQLiteStatement::Bind(int index, double value) {
    SQLiteException::ThrowOnError(sqlite3_bind_double(_stmt.get(), index, value));
}
void SQLiteStatement::Bind(int index, std::nullptr_t) {
    SQLiteException::ThrowOnError(sqlite3_bind_null(_stmt.get(), index));
}

ColumnType SQLiteStatement::GetColumnType(int column) const {
    // The enumerators stand in the order of SQLite's type codes, from 1 for integers to 5 for
    // NULL, so the cast needs no table. A new one in between would break it.
    return static_cast<ColumnType>(sqlite3_column_type(_stmt.get(), column));
}
int SQLiteStatement::GetIntValue(int column) const { return sqlite3_column_int(_stmt.get(), column); }
int64_t SQLiteStatement::GetInt64Value(int column) const { return sqlite3_column_int64(_stmt.get(), column); }
double SQLiteStatement::GetDoubleValue(int column) const {
    return sqlite3_column_double(_stmt.get(), column);
}
std::string SQLiteStatement::GetTextValue(int column) const {
    sqlite3_column_text(_stmt.get(), column);  // turns numbers into text
    return GetBlobValue(column);
}
std::string SQLiteStatement::GetBlobValue(int column) const {
    // The length is asked after the pointer, since fetching may convert the value. Zero bytes
    // inside are kept. NULL and empty blobs have a null pointer and give an empty string.
    auto* bytes = static_cast<const char*>(sqlite3_column_blob(_stmt.get(), column));
    return bytes ? std::string(bytes, sqlite3_column_bytes(_stmt.get(), column)) : std::string();
}

void SQLiteStatement::Finalize::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

SQLiteDatabase::SQLiteDatabase(const std::filesystem::path& databaseFilePath) {
    sqlite3* handle = nullptr;
    int result = sqlite3_open(databaseFilePath.c_str(), &handle);
    // Even a failed open may hand out a handle. Owned before the throw, it gets closed, and
    // GetLastError can still ask it for the text.
    _databaseHandle.reset(handle);
    if (result != SQLITE_OK) Log::Error("Error opening db: " + GetLastError());
    SQLiteException::ThrowOnError(result);
}

SQLiteStatement SQLiteDatabase::PrepareStatement(const std::string& queryString) {
    sqlite3_stmt* prepared = nullptr;
    int result = sqlite3_prepare_v2(_databaseHandle.get(), queryString.c_str(), -1, &prepared, nullptr);
    // Text without a statement, such as a mere comment, is no error to SQLite: the result then
    // holds a null pointer.
    SQLiteException::ThrowOnError(result, "Unable to prepare statement '" + queryString + "'");
    SQLiteStatement statement;
    statement._stmt.reset(prepared);
    return statement;
}

std::string SQLiteDatabase::GetLastError() const {
    return _databaseHandle ? sqlite3_errmsg(_databaseHandle.get()) : "";
}

std::string SQLiteDatabase::GetErrorString(int returnCode) { return sqlite3_errstr(returnCode); }

void SQLiteDatabase::Close::operator()(sqlite3* handle) const {
    // Refused while a statement is not finalized; the second call accepts that, so the statement
    // can still be finalized later.
    if (sqlite3_close(handle) == SQLITE_OK) return;
    Log::Error("Failed to close database handle: Busy");
    sqlite3_close_v2(handle);  // closes with the last statement
}

}  // namespace Engine
