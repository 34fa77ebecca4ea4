/*
 * Turns the engine's depth calls, which answer through callbacks, into tasks that can be awaited.
 * Each Predict checks its argument, wraps the fitting engine call in a lambda and passes it to
 * Ask, which waits for the answer by way of Told. Failures come back in the error field of the
 * result.
 */
#include "sightframe/kit/depth/MonoDepth.h"

#include "engine/core/Log.h"
#include "engine/render/Texture.h"
#include "sightframe/kit/ARFrame.h"
#include "sightframe/kit/NARConversions.h"
#include "sightframe/kit/Told.h"

namespace Sightframe {

Task<MonoDepth::Model> MonoDepth::LoadModel() {
    auto ask = [this](std::function<void(Model)> tell) {
        _engine->LoadDepthModel([tell](MonoDepthError error, ModelParams params) {
            tell({error, std::move(params)});
        });
    };
    co_return co_await Told<Model>(Loop(), ask);
}

// The check for the URL sits here so that both kinds of prediction share it; LoadModel does not
// pass through it. The text in what serves the log alone.
Task<MonoDepth::Prediction> MonoDepth::Ask(std::string what, std::function<void(Answer)> ask) {
    if (_engine->GetMonodepthUrl().empty()) {
        Log::Error("Cannot perform monodepth " + what +
                   " without setting Mondepth URL in SightframeGlobalConfig!");
        co_return Prediction{.error = MonoDepthError::MissingOption};
    }
    auto begin = [&ask](std::function<void(Prediction)> tell) {
        ask([tell](MonoDepthError error, std::shared_ptr<const DisparityBuffer> buffer) {
            tell({error, std::move(buffer)});
        });
    };
    co_return co_await Told<Prediction>(Loop(), begin);
}

Task<MonoDepth::Prediction> MonoDepth::Predict(const ARFrame& frame) {
    // Taken before the wait and held by the lambda, so that nothing after the wait needs the
    // caller's frame.
    const std::shared_ptr<EngineFrame> engine = frame.OfEngine();
    if (!engine) {
        Log::Warning("Frame argument is null");
        co_return Prediction{.error = MonoDepthError::InvalidArgument};
    }
    auto ask = [this, engine](Answer answer) { _engine->PredictDepth(engine, std::move(answer)); };
    Prediction prediction = co_await Ask("snapshot", ask);
    // An answer without a buffer goes on as it is, with its error.
    if (prediction.buffer) prediction.buffer = IntoScene(*prediction.buffer, 1);
    co_return prediction;
}

Task<MonoDepth::Prediction> MonoDepth::Predict(std::shared_ptr<Texture> texture) {
    if (!texture) {
        Log::Warning("Texture argument is null");
        co_return Prediction{.error = MonoDepthError::InvalidArgument};
    }
    // Square pictures pass: 512 by 512 is taken, 640 by 480 is not.
    if (texture->Size().y < texture->Size().x) {
        Log::Error("MonoDepth cannot predict from textures in landscape orientation.");
        co_return Prediction{.error = MonoDepthError::InvalidImage};
    }
    auto ask = [this, texture](Answer answer) { _engine->PredictDepth(texture, std::move(answer)); };
    co_return co_await Ask("prediction", ask);
}

}  // namespace Sightframe
