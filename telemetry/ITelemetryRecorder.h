#pragma once

#include <cstdint>

namespace google::protobuf {
class Message;
}

namespace Corvane::Platform::Analytics::Telemetry {

class ITelemetryRecorder {
public:
    virtual ~ITelemetryRecorder() = default;
    // False as long as nothing may be known of the player.
    virtual bool IsEnabled() const = 0;
    // An event of the game or of the platform. The caller may change it afterwards.
    virtual void RecordEvent(const google::protobuf::Message& event) = 0;
    // The kind is one of a Datapoint.
    virtual void RecordMetric(int32_t metricType, bool value, int metricKind = 0) = 0;
};

}  // namespace Corvane::Platform::Analytics::Telemetry
