/*
 * Creates a recorder around the engine's own and, on Stop, turns the engine's three answers into
 * tasks for the caller.
 */
#include "sightframe/kit/recording/NativeARRecorder.h"

#include "sightframe/kit/NativeARSession.h"
#include "sightframe/kit/Told.h"

namespace Sightframe {

std::unique_ptr<NativeARRecorder> NativeARRecorder::CreateRecorder(IARSession& session, Container& scope) {
    if (!dynamic_cast<NativeARSession*>(&session)) return nullptr;
    auto engine = scope.Get<ArEngine>().OpenRecorder(session.StageIdentifier);
    // The constructor is private and so out of make_unique's reach.
    return std::unique_ptr<NativeARRecorder>(new NativeARRecorder(std::move(engine), scope.Loop()));
}

NativeARRecorder::Results NativeARRecorder::Stop(const ARRecordingPreviewConfig& preview,
                                                 const ARRecordingResearchConfig& research,
                                                 const ARRecordingUnpackConfig& unpack) {
    EngineRecorder::Answers answers;
    const auto result = [this]<class Result>(std::function<void(Result)>& answer) {
        return Told<Result>(_loop, [&answer](std::function<void(Result)> tell) { answer = std::move(tell); });
    };
    Results results{result(answers.preview), result(answers.research), result(answers.unpack)};
    // Told must have filled in the three answers by now: its functions refer to the local answers,
    // which move to the engine here, and an empty one would leave its task without a result.
    _engine->Stop(preview, research, unpack, std::move(answers));
    return results;
}

}  // namespace Sightframe
