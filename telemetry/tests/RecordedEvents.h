/*
 * Gives tests OrvexTelemetry and Shop in a container of their own, with a recorder that keeps
 * copies of the events instead of sending them. A test calls Telemetry(), steps _loop if time
 * matters, and reads the result with Recorded(). The set _steps plays the part of the player's
 * completed steps.
 */
#pragma once

#include <gmock/gmock.h>
#include <google/protobuf/message.h>

#include "engine/core/FrameLoop.h"
#include "runtime/messages/Message.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

struct Recorder : ITelemetryRecorder {
    bool IsEnabled() const override { return enabled; }
    void RecordEvent(const google::protobuf::Message& event) override {
        // The event is only borrowed for this call, so a copy is kept.
        events.push_back(CloneMessage(event));
    }
    void RecordMetric(int32_t, bool, int) override {}

    bool enabled = true;
    std::vector<std::unique_ptr<google::protobuf::Message>> events;
};

// The front of telemetry with nothing behind it.
class RecordingTest : public testing::Test {
protected:
    RecordingTest() {
        _scope.Instance<Recorder, ITelemetryRecorder>(_recorder);
        _scope.Single<Shop>();
        _scope.Single<OrvexTelemetry>();
        // Answers whether a step is done for the first time: insert() reports true only if the
        // name was not in the set yet.
        Telemetry().CompletingStep.Add(
            [this](const std::string& step, bool& isFirst) { isFirst = _steps.insert(step).second; });
    }
    OrvexTelemetry& Telemetry() { return _scope.Get<OrvexTelemetry>(); }
    // What was recorded since the last call, a line for each event: "LevelUpTelemetryProto current_level: 5".
    std::vector<std::string> Recorded() {
        std::vector<std::string> lines;
        // Takes the events out of the recorder, so the next call starts with an empty list.
        for (const auto& event : std::exchange(_recorder.events, {}))
            lines.push_back(event->GetDescriptor()->name() + " " + event->ShortDebugString());
        return lines;
    }

    FrameLoop _loop;
    Recorder _recorder;
    std::set<std::string> _steps;
    // Declared last and so destroyed first, while the loop and the recorder it refers to still
    // exist.
    Container _scope{_loop};
};

}  // namespace Orvex
