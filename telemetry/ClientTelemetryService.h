#pragma once

#include "engine/text/DateTime.h"
#include "telemetry/ClientTelemetrySettings.h"
#include "telemetry/ITelemetryRecorder.h"
#include "telemetry/Ulid.h"
#include "telemetry/Worker.h"

namespace Corvane::Platform::Auth {
class AuthService;
}
namespace Corvane::Platform::Marketing {
class PelloraSender;
}
namespace Corvane::Platform::Mimeo {
class DeviceManager;
}
namespace Engine {
class Device;
class Files;
}  // namespace Engine

namespace Corvane::Platform::Analytics::Telemetry {

class ClientTelemetryBatchProto;
class ClientTelemetryCommonFilterProto;
struct TelemetryOptions;
class TelemetryUploader;

// Takes events and metrics, and sees to it that the server gets them, from all who agree to that. A frame
// only pays for noting them down; the rest is done by a thread of its own.
class ClientTelemetryService : public Service, public ITelemetryRecorder {
public:
    ClientTelemetryService();
    ~ClientTelemetryService() override;

    bool IsEnabled() const override;
    void RecordEvent(const google::protobuf::Message& event) override;
    void RecordMetric(int32_t metricType, bool value, int metricKind) override;
    void Flush();
    // Until all that is recorded so far is on disk or on its way.
    void Finish();

    // Go with every event, like what is known of the device.
    void SetContext(std::string networkConnectivityType, std::string gameContext);

    void OnCreate() override;
    void OnLateUpdate() override;
    void OnPause(bool paused) override;
    void OnDestroy() override;

private:
    struct Recorded {
        int scopeId;
        std::string message;
        DateTime time;
        double samplingProbability = 0;
        std::optional<int32_t> metricType = {};
    };

    void OnConsentChanged();
    void OnConnected(bool isConnected);
    void Clear();
    void HandOver();
    // On the worker.
    void Add(Recorded recorded, const ClientTelemetryCommonFilterProto& filters);
    void UploadWithRpc(const std::filesystem::path& file,
                       std::shared_ptr<const ClientTelemetryBatchProto> batch);
    void Do(std::function<void(TelemetryUploader& uploader, double now)> work);

    Inject<Auth::AuthService> _authService;
    Inject<TelemetryConsent> _consent;
    Inject<ClientTelemetrySettingsDownloader> _settings;
    Inject<Mimeo::RpcManager> _rpcManager;
    Inject<Mimeo::DeviceManager> _deviceManager;
    Inject<Device> _device;
    Inject<Files> _files;
    Inject<TelemetryOptions> _options;
    Inject<Marketing::PelloraSender> _pelloraSender{Need::Optional};

    std::vector<Recorded> _recorded;
    bool _hasRecorded = false, _mustFlush = false;
    std::shared_ptr<const ClientTelemetryCommonFilterProto> _filters;
    const std::shared_ptr<bool> _isAlive = std::make_shared<bool>(true);  // for the main thread

    UlidSource _ids;  // the worker's, like the uploader
    std::unique_ptr<TelemetryUploader> _uploader;
    Worker _worker;
};

}  // namespace Corvane::Platform::Analytics::Telemetry
