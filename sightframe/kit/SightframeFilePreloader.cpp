/*
 * Passes downloads and questions about them to one preloader: the engine's own or, with no engine,
 * a map in memory. The constructor settles which it is, and SetPreloadState and FeatureAsString
 * tell the two apart by whether _addresses is null. Features are turned into addresses before they
 * are queued or asked about, so the preloader deals in strings alone.
 */
#include "sightframe/kit/SightframeFilePreloader.h"

#include <map>

namespace Sightframe {

class SightframeFilePreloader::AtDesk : public EngineFilePreloader {
public:
    struct PreloadState {
        float progress = 0;
        FilePreloadStatus status = FilePreloadStatus::Invalid;
        bool inCache = false;
    };
    std::map<std::string, PreloadState> preloadStates;

    void Download(const std::vector<std::string>& urls) override {
        for (const std::string& url : urls) preloadStates[url] = {1, FilePreloadStatus::Finished, true};
    }
    bool ExistsInCache(const std::string& url) const override { return Of(url).inCache; }
    bool IsDownloadFinished(const std::string& url) const override { return Of(url).progress >= 1; }
    float CurrentProgress(const std::string& url) const override { return Of(url).progress; }
    FilePreloadStatus GetStatus(const std::string& url) const override { return Of(url).status; }

private:
    // An address that was never set gives the defaults: progress 0, Invalid, not in the cache.
    // Asking adds no entry to the map.
    PreloadState Of(const std::string& url) const {
        const auto state = preloadStates.find(url);
        return state == preloadStates.end() ? PreloadState() : state->second;
    }
};

SightframeFilePreloader::SightframeFilePreloader(ArEngine* engine, std::initializer_list<Features> features)
    : _addresses(engine), _engine(engine ? engine->OpenFilePreloader() : std::make_unique<AtDesk>()) {
    for (const Features feature : features) AddFeature(feature);
}

void SightframeFilePreloader::SetPreloadState(const std::string& url, float progress,
                                              FilePreloadStatus status) {
    // The cast below holds only without an engine, when the constructor has made an AtDesk.
    // inCache stays as it was, so a new address set to progress 1 still isn't in the cache.
    if (_addresses) return;
    auto& state = static_cast<AtDesk&>(*_engine).preloadStates[url];
    state.progress = progress;
    state.status = status;
}

std::string SightframeFilePreloader::FeatureAsString(Features feature) const {
    switch (feature) {
        case Features::MONODEPTH:
            return _addresses ? _addresses->GetMonodepthUrl() : "monodepth";
        case Features::DBOW:
            return _addresses ? _addresses->GetDbowUrl() : "dbow";
    }
    throw std::out_of_range("feature");
}

}  // namespace Sightframe
