#pragma once

#include <map>

#include "engine/core/Task.h"
#include "sightframe/kit/Engine.h"

namespace Engine {
class Container;
class Files;
class Http;
struct HttpReply;
struct HttpRequest;
}  // namespace Engine

namespace Orvex::StandIns {

// Downloads the engine's large files and keeps them on the device.
class ArFiles : public Sightframe::EngineFilePreloader, public Engine::Owner {
public:
    explicit ArFiles(Engine::Container& device);
    ~ArFiles() override { EndOwned(); }

    void Download(const std::vector<std::string>& urls) override;
    bool ExistsInCache(const std::string& url) const override;
    bool IsDownloadFinished(const std::string& url) const override { return CurrentProgress(url) >= 1; }
    float CurrentProgress(const std::string& url) const override;
    Sightframe::FilePreloadStatus GetStatus(const std::string& url) const override;

    // Where they come from here: both are small and made up. None for requests to somebody else.
    static constexpr const char* kAddress = "https://sightframe.orvex.invalid/";
    static std::optional<Engine::HttpReply> Answer(const Engine::HttpRequest& request);

private:
    struct Part {
        Sightframe::FilePreloadStatus status = Sightframe::FilePreloadStatus::NotStarted;
        std::shared_ptr<std::atomic<float>> progress = std::make_shared<std::atomic<float>>(0.f);
    };
    Engine::Task<> Fetch(std::string url);
    std::filesystem::path PlaceOf(const std::string& url) const;

    Engine::Http& _http;
    const std::filesystem::path _folder;
    std::map<std::string, Part> _parts;
};

}  // namespace Orvex::StandIns
