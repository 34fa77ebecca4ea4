#pragma once

#include "sightframe/kit/Engine.h"

namespace Sightframe {

// Has the engine fetch its large files ahead of time, so that a later session needn't wait for them. At a
// desk, where there is no engine, whatever is asked for is there at once, unless its
// state is set.
class SightframeFilePreloader {
public:
    enum class Features : int32_t { MONODEPTH, DBOW };
    friend constexpr std::string_view WireName(Features) {
        return "Sightframe.Utilities.Downloader.Features";
    }

    explicit SightframeFilePreloader(ArEngine* engine, std::initializer_list<Features> features = {});

    // Where its file is at this moment; a later change of the engine's addresses doesn't count.
    void AddFeature(Features feature) { _urlsToDownload.push_back(FeatureAsString(feature)); }
    void Download() { _engine->Download(_urlsToDownload); }

    // By feature or by address.
    float GetProgress(const auto& file) const { return _engine->CurrentProgress(Url(file)); }  // up to 1
    FilePreloadStatus GetStatus(const auto& file) const { return _engine->GetStatus(Url(file)); }
    bool ExistsInCache(const auto& file) const { return _engine->ExistsInCache(Url(file)); }
    bool IsFinishedDownloading(const auto& file) const { return _engine->IsDownloadFinished(Url(file)); }

    // At a desk only: as if it were on its way or had failed.
    void SetPreloadState(const std::string& url, float progress, FilePreloadStatus status);

    std::string FeatureAsString(Features feature) const;

private:
    class AtDesk;
    std::string Url(Features feature) const { return FeatureAsString(feature); }
    std::string Url(std::string url) const { return url; }

    const ArEngine* const _addresses;
    const std::unique_ptr<EngineFilePreloader> _engine;
    std::vector<std::string> _urlsToDownload;
};

}  // namespace Sightframe
