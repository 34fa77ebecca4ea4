#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace Engine {

struct SQLiteException : std::runtime_error {
    using runtime_error::runtime_error;
    // Nothing for code 0; else raises the message with SQLite's text of the code.
    static void ThrowOnError(int returnCode, std::string_view message = "SQLite call failed");
};

enum class ColumnType { Uninitialized, Int64, Double, Text, Blob, Null };

// Bytes to be bound as a BLOB and not as text.
struct Blob {
    std::string_view bytes;
};

// A prepared statement. Calls raise SQLiteException, those that begin with Try write to the log instead.
class SQLiteStatement {
public:
    // True for a row, false at the end.
    bool Step();
    // Steps once and resets; true when the statement has no row to give.
    bool ExecuteNonQuery();
    bool TryExecuteNonQuery();
    void Reset();
    void TryReset();
    void ClearBindings();

    // Parameters count from 1. SQLite keeps a copy of the value.
    void Bind(int index, std::string_view text);
    void Bind(int index, Blob blob);
    void Bind(int index, int value);
    void Bind(int index, int64_t value);
    void Bind(int index, double value);
    void Bind(int index, std::nullptr_t);
    template <std::same_as<bool> T>
    void Bind(int index, T value) = delete;  // the database knows no truth values
    template <class... Values>
    void BindValues(const Values&... values) {
        int index = 0;
        (Bind(++index, values), ...);
    }

    // Columns count from 0.
    ColumnType GetColumnType(int column) const;
    int GetIntValue(int column) const;
    int64_t GetInt64Value(int column) const;
    double GetDoubleValue(int column) const;
    bool GetBoolValue(int column) const { return GetInt64Value(column) > 0; }
    std::string GetTextValue(int column) const;
    std::string GetBlobValue(int column) const;

private:
    friend class SQLiteDatabase;
    struct Finalize {
        void operator()(sqlite3_stmt* statement) const;
    };
    std::unique_ptr<sqlite3_stmt, Finalize> _stmt;
};

// A connection, used by one thread at a time. Its statements must go before it.
class SQLiteDatabase {
public:
    // Opens the file, or makes it.
    explicit SQLiteDatabase(const std::filesystem::path& databaseFilePath);

    // Prepares the first statement of the text; the rest is not run.
    SQLiteStatement PrepareStatement(const std::string& queryString);
    template <class... Values>
    void ExecuteNonQuery(const std::string& sqlString, const Values&... parameters) {
        SQLiteStatement statement = PrepareStatement(sqlString);
        statement.BindValues(parameters...);
        statement.Step();
    }

    std::string GetLastError() const;
    static std::string GetErrorString(int returnCode);

private:
    struct Close {
        void operator()(sqlite3* handle) const;
    };
    std::unique_ptr<sqlite3, Close> _databaseHandle;
};

}  // namespace Engine
