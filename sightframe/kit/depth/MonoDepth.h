#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "sightframe/kit/Engine.h"

namespace Sightframe {

class ARFrame;

// Measures the depth of single pictures, with or without a session.
class MonoDepth : public Service {
public:
    struct Model {
        MonoDepthError error = MonoDepthError::None;
        ModelParams params;
    };
    Task<Model> LoadModel();

    struct Prediction {
        MonoDepthError error = MonoDepthError::None;
        std::shared_ptr<const DisparityBuffer> buffer;
    };
    // As it looks from where the frame was taken.
    Task<Prediction> Predict(const ARFrame& frame);
    // Upright pictures only.
    Task<Prediction> Predict(std::shared_ptr<Texture> texture);

private:
    using Answer = std::function<void(MonoDepthError, std::shared_ptr<const DisparityBuffer>)>;
    Task<Prediction> Ask(std::string what, std::function<void(Answer)> ask);

    Inject<ArEngine> _engine;
};

}  // namespace Sightframe
