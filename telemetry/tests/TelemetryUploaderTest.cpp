/*
 * Tests TelemetryUploader with a real folder but with a clock and a server played by the test.
 * Batches handed over for sending gather in sent, and nothing happens to them until Answer() takes
 * the first one and reports a status. A success moves its record ids to received, which is what
 * the tests compare in the end. Time stands still unless a test changes now.
 */
#include "telemetry/TelemetryUploader.h"

#include <gmock/gmock.h>
#include <unistd.h>

#include "engine/device/Files.h"
#include "protocol/telemetry/ClientTelemetryPlatform.pb.h"
#include "protocol/telemetry/ClientTelemetrySettings.pb.h"

namespace Corvane::Platform::Analytics::Telemetry {
namespace {

using Mimeo::RpcStatus;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr int kGame = ClientTelemetryBatchProto::GAME, kCommon = ClientTelemetryBatchProto::COMMON;

// An uploader on a folder of its own, and a server that has what was sent.
struct TelemetryUploaderTest : testing::Test {
    TelemetryUploaderTest() { Restart(); }
    ~TelemetryUploaderTest() override { std::filesystem::remove_all(folder); }

    // As after a kill: what was only in memory is gone.
    void Restart() {
        // Received is left alone, because what the server has survives a restart of the game. The
        // folder stays too, and the new uploader has to find the unsent records there.
        sent.clear();
        uploader.emplace(
            folder, settings,
            [this](const auto& file, auto batch) { sent.emplace_back(file, std::move(batch)); }, now);
        uploader->SetEnabled(true);
    }
    void Settings(bool isUploadEnabled) {
        // Makes a new object instead of changing the old one, which the uploader may still share.
        // The tests rely on the limits set here: 1000 bytes and 500 seconds.
        auto changed = std::make_shared<ClientTelemetryClientSettingsProto>();
        changed->set_is_upload_enabled(isUploadEnabled);
        changed->set_max_upload_size_in_bytes(1000);
        changed->set_update_interval_in_sec(500);
        settings = changed;
        uploader->OnTelemetrySettingsUpdated(settings, now);
    }
    void Add(const std::string& id, int scope = kGame) {
        ClientTelemetryRecordProto record;
        record.set_record_id(id);
        record.set_client_timestamp_ms(1'800'000'000'000);
        uploader->AddEvent(scope, std::move(record));
        uploader->ConditionalFlush(now);
        // Puts on disk what was not sent, so that a Restart() right after Add() does not lose the
        // record.
        uploader->Store();
    }
    // The server's answer to the batch on its way, whose records it has with a success.
    void Answer(RpcStatus status) {
        ASSERT_FALSE(sent.empty()) << "nothing was sent";
        const auto [file, batch] = std::move(sent.front());
        // Taken off the list before the uploader hears the answer, so that a batch sent during
        // that call is simply added at the end.
        sent.erase(sent.begin());
        if (status == RpcStatus::Success)
            for (const auto& record : batch->events()) received.push_back(record.record_id());
        uploader->OnRpcComplete(file, status, now);
    }
    size_t FilesLeft() const {
        // Throws if the folder does not exist, so this cannot be asked after Clear().
        return std::distance(std::filesystem::directory_iterator(folder),
                             std::filesystem::directory_iterator());
    }

    const std::filesystem::path folder =
        std::filesystem::temp_directory_path() / ("telemetry-" + std::to_string(getpid()));
    double now = 100;
    TelemetrySettings settings = std::make_shared<ClientTelemetryClientSettingsProto>();
    std::vector<std::pair<std::filesystem::path, std::shared_ptr<const ClientTelemetryBatchProto>>> sent;
    std::vector<std::string> received;
    std::optional<TelemetryUploader> uploader;
};

TEST_F(TelemetryUploaderTest, SendsWhatIsOldOrLarge) {
    Settings(true);
    Add("a");
    now += 500;
    Add("b");
    EXPECT_THAT(sent, IsEmpty());
    // The first record was added at 100. At 600 it is exactly 500 seconds old, which is not
    // enough; at 600.001 it is, and all three go out in one batch.
    now += 0.001;
    Add("c");
    Answer(RpcStatus::Success);
    EXPECT_THAT(received, ElementsAre("a", "b", "c"));
    Add(std::string(900, 'd'));
    EXPECT_THAT(sent, IsEmpty());
    // The 900 bytes of the record before stay below the limit of 1000, and these 100 reach it
    // although they belong to another scope. Each scope goes out as a batch of its own, hence two
    // answers.
    Add(std::string(100, 'e'), kCommon);  // both scopes together
    Answer(RpcStatus::Success);
    Answer(RpcStatus::Success);
    EXPECT_EQ(received.size(), 5u);
    EXPECT_EQ(FilesLeft(), 0u);
}

TEST_F(TelemetryUploaderTest, LosesNothing) {
    Settings(true);
    Add("a");
    Restart();  // before anything was sent
    // The record is sent although no time has passed: what an earlier run left on disk does not
    // wait for the 500 seconds.
    uploader->ConditionalFlush(now);
    Answer(RpcStatus::ServerError);
    // The new record has to wait along with the refused one, even when a flush is asked for. After
    // 30 seconds sending is allowed again.
    Add("b");
    uploader->Flush(now);
    EXPECT_THAT(sent, IsEmpty());  // not again at once
    now += 30;
    uploader->ConditionalFlush(now);
    Restart();  // with a batch under way
    uploader->ConditionalFlush(now);
    Answer(RpcStatus::CancelledRequest);
    now += 30;
    uploader->ConditionalFlush(now);
    Answer(RpcStatus::Success);
    Answer(RpcStatus::Success);
    // Each id must be there exactly once, so a record sent again after a success would fail this
    // as well.
    EXPECT_THAT(received, testing::UnorderedElementsAre("a", "b"));
    EXPECT_EQ(FilesLeft(), 0u);
}

TEST_F(TelemetryUploaderTest, WaitsOnDiskForBetterTimes) {
    Settings(false);
    Add("a");
    uploader->Flush(now);
    // Allowing uploads sends the waiting batch by itself, without another flush. After a pause,
    // below, it takes a ConditionalFlush().
    Settings(true);
    EXPECT_EQ(sent.size(), 1u);
    Answer(RpcStatus::Success);
    uploader->SetPaused(true);
    Add("b");
    uploader->Flush(now);
    EXPECT_THAT(sent, IsEmpty());
    uploader->SetPaused(false);
    uploader->ConditionalFlush(now);
    Answer(RpcStatus::Success);
    EXPECT_THAT(received, ElementsAre("a", "b"));
}

TEST_F(TelemetryUploaderTest, SurvivesAFullDiskAndBrokenFiles) {
    Settings(true);
    std::filesystem::remove_all(folder);
    // A file in place of the folder makes writing impossible. The first record has to go out from
    // memory and, once refused, be kept there until the folder can be made again.
    Files::Write(folder, "where the folder should be");
    Add("a");
    uploader->Flush(now);
    Answer(RpcStatus::ServerError);
    std::filesystem::remove(folder);
    Add("b");
    Restart();
    // Two bytes that are no batch, under the name of one. The file must not keep the other records
    // from being sent, and it is set aside as .broken instead of being deleted.
    Files::Write(folder / "_1_1.dat", "\xff\xff");
    Restart();
    uploader->ConditionalFlush(now);
    Answer(RpcStatus::Success);
    Answer(RpcStatus::Success);
    EXPECT_THAT(received, testing::UnorderedElementsAre("a", "b"));
    EXPECT_TRUE(std::filesystem::exists(folder / "_1_1.broken"));
}

TEST_F(TelemetryUploaderTest, ForgetsEverything) {
    Settings(true);
    Add("a");
    uploader->Flush(now);
    Add("b");
    // Copied now, because the late answer to this batch is given after Clear() has forgotten it.
    const auto file = sent.front().first;
    uploader->Clear();
    EXPECT_FALSE(std::filesystem::exists(folder));
    Add("c");
    uploader->Flush(now);
    uploader->OnRpcComplete(file, RpcStatus::Success, now);  // an answer to what was forgotten
    sent.erase(sent.begin());
    // The third record is already on its way here, so the forgotten batch did not hold it up.
    Answer(RpcStatus::Success);
    EXPECT_THAT(received, ElementsAre("c"));
}

}  // namespace
}  // namespace Corvane::Platform::Analytics::Telemetry
