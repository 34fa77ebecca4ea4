#include <gmock/gmock.h>

#include "engine/device/Files.h"
#include "engine/device/tests/TestFolder.h"
#include "engine/net/Http.h"
#include "engine/render/GraphicsContext.h"
#include "engine/render/Image.h"
#include "engine/video/Film.h"
#include "runtime/assets/AssetBundle.h"
#include "sightframe/kit/ARCapabilityChecker.h"
#include "sightframe/kit/ARReferenceImages.h"
#include "sightframe/kit/SightframeFilePreloader.h"
#include "sightframe/kit/location/NativeLocationServiceSession.h"
#include "sightframe/kit/recording/NativeARRecorder.h"
#include "sightframe/kit/tests/ArScene.h"
#include "standins/ar/ArFiles.h"

namespace Sightframe {
namespace {

using testing::ElementsAre;

struct EngineServicesTest : testing::Test, ArScene {
    using ArScene::Run;
    EngineServicesTest() {
        scope.Single<Files>(std::filesystem::path(folder));
        scope.Single<Http>();
        scope.Get<Http>().standIn = Orvex::StandIns::ArFiles::Answer;
        loop.workAtOnce = true;
    }
    template <class T>
    T Await(Task<T> task) {
        for (int i = 0; i < 30'000 && !task.Done(); ++i) {  // films take long on a busy machine
            Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return task.Take();
    }
    TestFolder folder;
};

TEST_F(EngineServicesTest, OnlyACapablePhoneWithItsSoftwareIsReady) {
    using enum ARHardwareCapability;
    using enum ARSoftwareSupport;
    auto& checker = scope.Get<ARCapabilityChecker>();
    for (const auto hardware : {NotCapable, CheckFailedWithError, CheckFailedWithTimeout, Capable})
        for (const auto software : {NotSupported, SupportedNeedsUpdate, Supported}) {
            phone.hardware = hardware;
            phone.software = software;
            EXPECT_EQ(Await(checker.CheckCapabilityAndSupport()).ARReady(),
                      hardware == Capable && software == Supported);
        }
    EXPECT_TRUE(checker.ARReady());
}

TEST_F(EngineServicesTest, LargeFilesComeAheadOfTime) {
    using enum SightframeFilePreloader::Features;
    phone.SetMonodepthUrl(Orvex::StandIns::ArFiles::kAddress + std::string("monodepth_0_7_3.mlmodel"));
    phone.SetDbowUrl(Orvex::StandIns::ArFiles::kAddress + std::string("nothing"));
    SightframeFilePreloader preloader(&phone, {MONODEPTH, DBOW});
    EXPECT_EQ(preloader.GetStatus(MONODEPTH), FilePreloadStatus::Invalid);
    preloader.Download();
    StepFor(0.2f);
    EXPECT_EQ(preloader.GetStatus(MONODEPTH), FilePreloadStatus::Finished);
    EXPECT_TRUE(preloader.IsFinishedDownloading(MONODEPTH));
    EXPECT_EQ(preloader.GetStatus(phone.GetDbowUrl()), FilePreloadStatus::Failed);
    EXPECT_FALSE(preloader.ExistsInCache(DBOW));

    scope.Get<Http>().standIn = [](const HttpRequest&) {
        return HttpReply{.error = "the connection was lost"};
    };
    SightframeFilePreloader again(&phone, {MONODEPTH});
    again.Download();
    EXPECT_TRUE(again.IsFinishedDownloading(MONODEPTH));

    SightframeFilePreloader atDesk(nullptr, {MONODEPTH});
    EXPECT_EQ(atDesk.GetStatus(MONODEPTH), FilePreloadStatus::Invalid);
    atDesk.Download();
    EXPECT_EQ(atDesk.GetStatus(MONODEPTH), FilePreloadStatus::Finished);
    EXPECT_EQ(atDesk.GetStatus(DBOW), FilePreloadStatus::Invalid);
    atDesk.SetPreloadState(atDesk.FeatureAsString(DBOW), 0.4f, FilePreloadStatus::Downloading);
    EXPECT_EQ(atDesk.GetStatus(DBOW), FilePreloadStatus::Downloading);
    EXPECT_FALSE(atDesk.IsFinishedDownloading(DBOW));
    atDesk.SetPreloadState(atDesk.FeatureAsString(DBOW), 1, FilePreloadStatus::Failed);
    EXPECT_TRUE(atDesk.IsFinishedDownloading(DBOW));
    EXPECT_FALSE(atDesk.ExistsInCache(DBOW));
}

TEST_F(EngineServicesTest, TheEngineHearsEachReadingOnce) {
    auto& device = scope.Get<Device>();
    auto& location = scope.Get<NativeLocationServiceSession>();
    using Status = NativeLocationServiceSession::LocationServiceStatus;
    std::vector<Status> statuses;
    int readings = 0;
    Owner listener;
    location.OnSessionDidChangeStatus.Add(listener, [&](Status status) { statuses.push_back(status); });
    location.OnSessionDidGetLocationUpdate.Add(listener, [&] { ++readings; });

    device.location.enabledByUser = false;
    EXPECT_FALSE(location.StartSession(Guid::New(), 5, 1));
    device.location.enabledByUser = true;
    device.location.last = {.latitude = 52.5f, .timestamp = 7};
    EXPECT_TRUE(location.StartSession(Guid::New(), 5, 1));
    EXPECT_FALSE(location.StartSession(Guid::New(), 5, 1));
    StepFor(0.2f);
    device.location.last.timestamp = 8;
    StepFor(0.2f);
    EXPECT_EQ(readings, 2);
    ASSERT_EQ(phone.heardLocations.size(), 2u);
    EXPECT_EQ(phone.heardLocations[0].latitude, 52.5f);
    device.location.status = Engine::LocationServiceStatus::Failed;
    StepFor(0.2f);
    EXPECT_THAT(statuses, ElementsAre(Status::Running, Status::UserPermissionError));
    EXPECT_TRUE(location.StartSession(Guid::New(), 5, 1));
    Step();
    EXPECT_EQ(readings, 3);
    location.StopSession();
    {
        Container visit(scope.Loop(), &scope);
        visit.Single<NativeLocationServiceSession>();
        EXPECT_TRUE(visit.Get<NativeLocationServiceSession>().StartSession(Guid::New(), 5, 1));
        EXPECT_EQ(device.location.status, Engine::LocationServiceStatus::Running);
    }
    EXPECT_EQ(device.location.status, Engine::LocationServiceStatus::Stopped);
}

TEST_F(EngineServicesTest, ASessionRecognisesAPictureHoweverItWasStored) {
    // A bright corner at the top left.
    Image print({40, 40});
    for (int i = 0; i < 1600; ++i)
        for (int c = 0; c < 4; ++c)
            print.pixels[size_t(i * 4 + c)] = (i % 40 < 20 && i < 800) || c == 3 ? 255 : 30;
    yard.PutUp(print, {0, 1.4f, 2}, 0.5f);
    Image onItsSide({40, 40});  // a quarter to the left, as a camera stores what was taken upright
    for (int y = 0; y < 40; ++y)
        for (int x = 0; x < 40; ++x) memcpy(onItsSide.At(y, 39 - x), print.At(x, y), 4);
    ASSERT_TRUE(onItsSide.SavePng(folder / "print.png"));
    auto& images = scope.Get<ARReferenceImages>();
    using enum ARReferenceImages::Orientation;
    const auto wanted = Await(images.CreateAsync("print", folder / "print.png", 0.5f, Right));
    const auto wrong = Await(images.CreateAsync("wrong", folder / "print.png", 0.5f, Up));
    ASSERT_TRUE(wanted && wrong);
    EXPECT_EQ(wanted->physicalSize, glm::vec2(0.5f));
    EXPECT_FALSE(Await(images.CreateAsync("missing", "https://orvex.invalid/a.jpg", 0.5f, Up)));
    const ARReferenceImages::RawPicture raw{.rawBytes = print.pixels, .width = 40, .height = 40};
    EXPECT_TRUE(Await(images.CreateAsync("raw", raw, 0.5f, Up)));
    EXPECT_FALSE(Await(images.CreateAsync("turned", raw, 0.5f, Right)));
    EXPECT_FALSE(images.Create("short", {.rawBytes = print.pixels, .width = 40, .height = 41}, 0.5f, Up));

    ARWorldTrackingConfiguration configuration;
    configuration.DetectionImages = {*wanted, *wrong};
    Run(configuration);
    StepFor(1.2f);
    ASSERT_EQ(Frame().Anchors().images.size(), 1u);
    const ARImageAnchor& found = Frame().Anchors().images[0];
    EXPECT_EQ(found.referenceImage.name, "print");
    EXPECT_LT(glm::distance(glm::vec3(found.transform[3]), glm::vec3(0, -0.05f, 2.4f)), 0.02f);
}

TEST_F(EngineServicesTest, ARecordingIsARealFilm) {
    std::string error;
    const auto context = GraphicsContext::CreateOffscreen({270, 480}, error);
    ASSERT_TRUE(context) << error;
    Run();
    const auto recorder = NativeARRecorder::CreateRecorder(*session, scope);
    recorder->SetPointOfInterest("well");
    recorder->Start({.Framerate = 10});
    StepFor(1);
    ARRecordingPreviewConfig preview;
    preview.EncodingConfig.TargetPath = folder / "preview.mp4";
    preview.EncodingConfig.CalculatePSNR = true;
    ARRecordingResearchConfig research{.TargetARDataPath = folder / "data.json"};
    research.EncodingConfig.VideoFormat = RecordingVideoFormat::None;
    auto results = recorder->Stop(preview, research, {folder / "unpacked"});
    const auto film = Await(std::move(results.preview));
    EXPECT_EQ(film.Status, ARRecordingStatus::Completed);
    EXPECT_GT(std::stof(film.PSNR), 25);
    const auto shown = Film::Open(film.VideoPath, error);
    ASSERT_TRUE(shown) << error;
    EXPECT_EQ(shown->Size(), glm::ivec2(540, 960));
    EXPECT_NEAR(shown->Length(), 1, 0.2);
    EXPECT_EQ(Await(std::move(results.research)).Status, ARRecordingStatus::Completed);
    EXPECT_THAT(*Files::Read(folder / "data.json"), testing::HasSubstr("well"));
    EXPECT_EQ(Await(std::move(results.unpack)).Status, ARRecordingStatus::Completed);

    recorder->ArchiveWorkingDirectory(folder / "unpacked", folder / "archive.tar");
    const auto archive = Orvex::AssetBundle::Open(folder / "archive.tar", folder / "again");
    ASSERT_TRUE(archive);
    EXPECT_TRUE(exists(folder / "again/0.png"));
    EXPECT_EQ(Files::Read(folder / "again/frames.json"), Files::Read(folder / "data.json"));
}

}  // namespace
}  // namespace Sightframe
