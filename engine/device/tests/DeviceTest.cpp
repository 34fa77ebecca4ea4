/*
 * Tests the file, JSON, settings, database and device classes. Each test gets a fresh temporary
 * folder, and a sink gathers the log's lines, so that tests can check both what a call returns and
 * what it logs, down to the number of lines. Folder and sink are undone after the test.
 */
#include <gtest/gtest.h>
#include <sys/stat.h>

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "engine/device/SQLiteDatabase.h"
#include "engine/device/StoredSettings.h"

namespace Engine {

namespace fs = std::filesystem;

// A folder of its own, and the log's lines.
class DeviceTest : public testing::Test {
protected:
    DeviceTest() {
        // mkdtemp writes the name it has chosen over the X's, so it needs a buffer that may
        // change.
        std::string name = fs::temp_directory_path() / "orvex.XXXXXX";
        folder = mkdtemp(name.data());
        _sink = Log::SetSink([this](Log::Level, std::string_view text) { log.emplace_back(text); });
    }
    ~DeviceTest() override {
        // The sink holds this object and must go before it does.
        Log::SetSink(_sink);
        fs::remove_all(folder);
    }

    fs::path folder;
    std::vector<std::string> log;

private:
    Log::Sink _sink;
};

TEST_F(DeviceTest, WritesWholeFilesForTheUserOnly) {
    fs::path path = folder / "new" / "file";
    // The zero byte shows that lengths and not terminators count. Being shorter than the text
    // before, it also shows that nothing of the old file remains.
    std::string content("a\0b", 3);
    ASSERT_TRUE(Files::Write(path, "old, and longer"));
    ASSERT_TRUE(Files::Write(path, content));
    EXPECT_EQ(Files::Read(path), content);
    struct stat status;
    ASSERT_EQ(stat(path.c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0600u);

    EXPECT_TRUE(Files::Copy(path, folder / "copy"));
    EXPECT_EQ(Files::Read(folder / "copy"), content);
    EXPECT_FALSE(Files::Copy(folder / "missing", folder / "copy"));
    EXPECT_EQ(Files::Read(folder / "copy"), content);
    EXPECT_GE(Files::LastWriteTime(folder / "copy"), Files::LastWriteTime(path));
    EXPECT_LT(Files::LastWriteTime(folder / "missing"), Files::LastWriteTime(path));
    Files::Delete(folder / "missing");
    EXPECT_TRUE(log.empty());

    // The parent is a plain file, so no part file can be made: false, and one line in the log.
    EXPECT_FALSE(Files::Write(path / "below a file", "x"));
    EXPECT_EQ(log.size(), 1u);
    EXPECT_EQ(std::distance(fs::directory_iterator(path.parent_path()), {}), 1) << "left-overs";
    EXPECT_EQ(Files::Read(folder), std::nullopt);
    // Opening a pipe for reading would wait for a writer, so Read has to turn it away by its type.
    const fs::path pipe = folder / "pipe";
    ASSERT_EQ(mkfifo(pipe.c_str(), 0600), 0);
    EXPECT_EQ(Files::Read(pipe), std::nullopt) << "nobody writes to it";
    fs::remove(pipe);

    // Others can't look into it, whoever has made the folder.
    fs::permissions(folder, fs::perms(0755));
    { const Files open(folder); }
    ASSERT_EQ(stat(folder.c_str(), &status), 0);
    EXPECT_EQ(status.st_mode & 0777, 0700u);

    // What a killed game had not finished goes with the next start.
    const fs::path half = folder / "new" / "file.part-a1B2c3";
    // Named like a part file, yet just written: the first start has to spare it, as it may belong
    // to a game still running. Two hours old, it is past the limit of one hour and goes.
    ASSERT_TRUE(Files::Write(half, "hal"));
    Files next(folder);
    EXPECT_TRUE(fs::exists(half));
    fs::last_write_time(half, fs::file_time_type::clock::now() - std::chrono::hours(2));
    next = Files(folder);
    EXPECT_FALSE(fs::exists(half));
    EXPECT_TRUE(fs::exists(path));
}

TEST_F(DeviceTest, JoinStaysInItsFolder) {
    fs::path root = folder / "data";
    fs::create_directories(root);
    // Leads from inside the root to its parent, so "out/x" looks harmless as text and is refused
    // once links are followed.
    fs::create_symlink(folder, root / "out");
    EXPECT_EQ(Files::Join(root, "a/../b.json"), fs::canonical(root) / "b.json");
    EXPECT_EQ(Files::Join(folder / "none" / "", "c"), fs::canonical(folder) / "none" / "c");
    // "../data2/x" begins with the root's own path when compared as text; compared part by part,
    // it lies outside.
    for (std::string_view name : {"../x", "a/../../x", "/etc/passwd", "", ".", "out/x", "../data2/x"})
        EXPECT_FALSE(Files::Join(root, name)) << name;
    EXPECT_FALSE(Files::Join(root, std::string_view("a\0b", 3)));
}

TEST_F(DeviceTest, BrokenJsonNamesFileAndPlace) {
    fs::path path = folder / "broken.json";
    Files::Write(path, "{\n  \"a\": 1,\n  oops\n}");
    EXPECT_TRUE(LoadJson(path).is_null());
    ASSERT_EQ(log.size(), 1u);
    EXPECT_EQ(log[0].find(path.string() + ": line 3, column 3: syntax error"), 0u) << log[0];
    EXPECT_TRUE(LoadJson(folder / "missing.json").is_null());
    EXPECT_EQ(log.size(), 2u);
}

TEST_F(DeviceTest, SettingsOutliveTheProgram) {
    fs::path file = folder / "settings.json";
    {
        StoredSettings settings(file);
        settings.SetInt("int", -7);
        settings.SetFloat("float", 2.0f);
        settings.SetString("text", "gr\u00fc\u00df \"dich\"\n");
        settings.SetInt("gone", 1);
        settings.DeleteKey("gone");
        settings.Save();
        // Set after the save, so that it reaches the file through the destructor alone.
        settings.SetFloat("unsaved", 0.1f);
    }
    {
        StoredSettings settings(file);
        EXPECT_EQ(settings.GetInt("int"), -7);
        EXPECT_EQ(settings.GetFloat("float"), 2.0f);
        EXPECT_EQ(settings.GetFloat("unsaved"), 0.1f);
        EXPECT_EQ(settings.GetString("text"), "gr\u00fc\u00df \"dich\"\n");
        EXPECT_FALSE(settings.HasKey("gone"));
        EXPECT_EQ(settings.GetInt("float", 5), 5) << "of another type";
        settings.SetInt("Kept.int", 4);
        settings.DeleteAll();
    }
    EXPECT_FALSE(StoredSettings(file).HasKey("int"));
    EXPECT_TRUE(StoredSettings(file).HasKey("Kept.int"));
    EXPECT_TRUE(log.empty());

    // Cut off in the middle: this gives one line in the log and empty settings, and the next save
    // replaces the file.
    Files::Write(file, "{\"int\": ");
    StoredSettings settings(file);
    EXPECT_EQ(log.size(), 1u);
    settings.SetInt("int", 3);
    settings.Save();
    EXPECT_EQ(StoredSettings(file).GetInt("int"), 3);
}

TEST_F(DeviceTest, DatabaseKeepsEveryType) {
    SQLiteDatabase database(folder / "db");
    // Only the create is run. Were the drop run too, the inserts below would find no table.
    database.ExecuteNonQuery("create table t(a, b, c, d, e); drop table t;");
    std::string bytes("\0\xff", 2);
    int64_t big = int64_t{1} << 40;
    database.ExecuteNonQuery("insert into t values(?, ?, ?, ?, ?)", "gr\u00fc\u00df", Blob{bytes}, big, 0.5f,
                             nullptr);
    // Empty text and an empty blob must come back with their own types and not as NULL.
    database.ExecuteNonQuery("insert into t values(?, ?, ?, ?, ?)", "", Blob{}, 1, 2.5, std::string("x"));

    auto rows = database.PrepareStatement("select * from t");
    ASSERT_TRUE(rows.Step());
    EXPECT_EQ(rows.GetTextValue(0), "gr\u00fc\u00df");
    EXPECT_EQ(rows.GetBlobValue(1), bytes);
    EXPECT_EQ(rows.GetInt64Value(2), big);
    EXPECT_EQ(rows.GetTextValue(2), std::to_string(big));
    EXPECT_EQ(rows.GetDoubleValue(3), 0.5);
    EXPECT_EQ(rows.GetBlobValue(4), "");
    ColumnType types[] = {ColumnType::Text, ColumnType::Blob, ColumnType::Int64, ColumnType::Double,
                          ColumnType::Null};
    for (int i = 0; i < 5; ++i) EXPECT_EQ(rows.GetColumnType(i), types[i]) << i;
    ASSERT_TRUE(rows.Step());
    EXPECT_EQ(rows.GetColumnType(0), ColumnType::Text);
    EXPECT_EQ(rows.GetColumnType(1), ColumnType::Blob);
    EXPECT_TRUE(rows.GetBoolValue(2));
    EXPECT_FALSE(rows.Step());
}

TEST_F(DeviceTest, DatabaseNamesItsErrors) {
    // SQLite makes a missing file but not a missing folder.
    EXPECT_THROW(SQLiteDatabase(folder / "missing" / "db"), SQLiteException);
    EXPECT_EQ(log, std::vector<std::string>{"Error opening db: unable to open database file"});
    log.clear();

    auto database = std::make_unique<SQLiteDatabase>(folder / "db");
    database->ExecuteNonQuery("create table t(a unique)");
    try {
        database->PrepareStatement("nonsense");
        FAIL();
    } catch (const SQLiteException& error) {
        EXPECT_STREQ(error.what(), "Unable to prepare statement 'nonsense' (error 'SQL logic error')");
    }
    auto insert = database->PrepareStatement("insert into t values(?)");
    insert.Bind(1, 5);
    EXPECT_TRUE(insert.ExecuteNonQuery());
    // A reset keeps what is bound, so this inserts 5 a second time and breaks the unique column.
    EXPECT_THROW(insert.ExecuteNonQuery(), SQLiteException);
    EXPECT_TRUE(log.empty());
    EXPECT_FALSE(insert.TryExecuteNonQuery());
    EXPECT_EQ(log[0], "SQLite call failed (error 'constraint failed')");
    EXPECT_EQ(log[1], "Failed to execute SQLite statement (error 'constraint failed')");
    // SQLite refuses to bind a statement that was stepped and not reset since, so this needs the
    // reset as well.
    insert.Bind(1, 6);
    EXPECT_TRUE(insert.TryExecuteNonQuery()) << "reset by the failure";

    // The insert statement is still alive here, so the first attempt to close is refused.
    database.reset();
    EXPECT_EQ(log.back(), "Failed to close database handle: Busy");
}

TEST_F(DeviceTest, OpensWebAddressesPlacesAndStoresOnly) {
    Device device;
    EXPECT_TRUE(device.OpenUrl("HTTPS://example.org/a?b=$(c)"));
    EXPECT_TRUE(device.OpenUrl("geo:52.5,13.4"));
    EXPECT_TRUE(device.OpenUrl("market://details?id=example.game"));
    // Refused are other schemes, text that reads like a command-line option, nothing at all, a
    // scheme without an address, and an address without a scheme.
    for (const char* url :
         {"file:///etc/passwd", "javascript:alert(1)", "--help", "", "http:", "example.org"})
        EXPECT_FALSE(device.OpenUrl(url)) << url;
    EXPECT_EQ(device.openedUrls.size(), 3u);
    device.ShareText("code");
    EXPECT_EQ(device.Clipboard(), "code");
    EXPECT_GT(device.memoryMegabytes, 0);
    EXPECT_EQ(device.FrameRate(), 30);
    // Wishes go down to the next step: 45 gives 30, and 19 gives 10. Values on a step stay, and
    // 120 is held at 60.
    for (auto [wanted, rate] : {std::pair(45, 30), {19, 10}, {30, 30}, {20, 20}, {120, 60}, {30, 30}}) {
        device.SetFrameRate(wanted);
        EXPECT_EQ(device.FrameRate(), rate);
    }
}

}  // namespace Engine
