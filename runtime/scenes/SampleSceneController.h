#pragma once

#include "runtime/scenes/SceneManager.h"

namespace Orvex {

// Opens sample scenes one over the other, for development.
class SampleSceneController : public Service {
public:
    static std::string GetSampleDir(const std::string& sampleName);
    static std::string GetSampleScenePath(const std::string& sampleName);

    // One that is open already comes to the front.
    void PushSample(const std::string& sampleName);
    // Raises std::out_of_range when none is open.
    void PopSample();

private:
    Inject<SceneManager> _scenes;
    std::vector<std::string> _loadedSamples;
};

}  // namespace Orvex
