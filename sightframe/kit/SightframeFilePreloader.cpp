#include "sightframe/kit/SightframeFilePreloader.h"

#include <set>

namespace Sightframe {

static std::unique_ptr<EngineFilePreloader> AtDesk() {
    struct Preloader : EngineFilePreloader {
        void Download(const std::vector<std::string>& urls) override {
            there.insert(urls.begin(), urls.end());
        }
        bool ExistsInCache(const std::string& url) const override { return there.contains(url); }
        bool IsDownloadFinished(const std::string& url) const override { return there.contains(url); }
        float CurrentProgress(const std::string& url) const override { return there.contains(url) ? 1 : 0; }
        FilePreloadStatus GetStatus(const std::string& url) const override {
            return there.contains(url) ? FilePreloadStatus::Finished : FilePreloadStatus::Invalid;
        }
        std::set<std::string> there;
    };
    return std::make_unique<Preloader>();
}

SightframeFilePreloader::SightframeFilePreloader(ArEngine* engine, std::initializer_list<Features> features)
    : _addresses(engine), _engine(engine ? engine->OpenFilePreloader() : AtDesk()) {
    for (const Features feature : features) AddFeature(feature);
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
