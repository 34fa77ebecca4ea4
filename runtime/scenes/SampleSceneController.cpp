/*
 * Turns a sample's name into a path, opens that scene through the scene manager and keeps the open
 * paths as a stack whose last entry is in front.
 */
#include "runtime/scenes/SampleSceneController.h"

namespace Orvex {

std::string SampleSceneController::GetSampleDir(const std::string& sampleName) {
    static constexpr std::string_view kSuffix = "Sample";
    // Six characters go from the end, whatever they are: "MapSample" has nine and gives "Map", and
    // a name of six or fewer gives an empty folder name.
    const size_t length = sampleName.size() - std::min(sampleName.size(), kSuffix.size());
    return "Assets/Mimeo/Samples/" + sampleName.substr(0, length);
}

std::string SampleSceneController::GetSampleScenePath(const std::string& sampleName) {
    return GetSampleDir(sampleName) + "/" + sampleName + ".scene";
}

void SampleSceneController::PushSample(const std::string& sampleName) {
    const std::string path = GetSampleScenePath(sampleName);
    // Taken out here and pushed again below, so the path moves to the top of the stack.
    const bool isOpen = std::erase(_loadedSamples, path) > 0;
    if (isOpen) _scenes->SetActive(path);
    if (isOpen || _scenes->AddScene(path)) _loadedSamples.push_back(path);
}

void SampleSceneController::PopSample() {
    if (_loadedSamples.empty()) throw std::out_of_range("No sample is open");
    _scenes->UnloadScene(_loadedSamples.back());
    _loadedSamples.pop_back();
}

}  // namespace Orvex
