#include "standins/ar/ArFiles.h"

#include "engine/core/Container.h"
#include "engine/device/Files.h"
#include "engine/net/Http.h"

namespace Orvex::StandIns {

using Sightframe::FilePreloadStatus;

ArFiles::ArFiles(Container& device)
    : _http(device.Get<Http>()), _folder(device.Get<Files>().Data() / "sightframe") {}

std::filesystem::path ArFiles::PlaceOf(const std::string& url) const {
    return _folder / Sightframe::Guid::HashOf(url).ToString();
}

void ArFiles::Download(const std::vector<std::string>& urls) {
    for (const std::string& url : urls) {
        Part& part = _parts[url];
        if (part.status == FilePreloadStatus::Downloading || part.status == FilePreloadStatus::Finished)
            continue;
        if (ExistsInCache(url)) {
            part.status = FilePreloadStatus::Finished;
            *part.progress = 1;
        } else {
            part.status = FilePreloadStatus::Downloading;
            Fetch(url);
        }
    }
}

Task<> ArFiles::Fetch(std::string url) {
    HttpRequest request(url);
    request.progress = _parts[url].progress;
    const HttpReply reply = co_await _http.Send(std::move(request));
    const bool isKept = reply.Success() && Files::Write(PlaceOf(url), reply.body);
    Part& part = _parts[url];
    part.status = isKept ? FilePreloadStatus::Finished : FilePreloadStatus::Failed;
    *part.progress = isKept ? 1 : 0;
}

bool ArFiles::ExistsInCache(const std::string& url) const { return exists(PlaceOf(url)); }

float ArFiles::CurrentProgress(const std::string& url) const {
    const auto part = _parts.find(url);
    return part == _parts.end() ? 0 : part->second.progress->load();
}

FilePreloadStatus ArFiles::GetStatus(const std::string& url) const {
    const auto part = _parts.find(url);
    return part == _parts.end() ? FilePreloadStatus::Invalid : part->second.status;
}

std::optional<HttpReply> ArFiles::Answer(const HttpRequest& request) {
    if (!request.url.starts_with(kAddress)) return {};
    const std::string name = request.url.substr(std::string_view(kAddress).size());
    if (name != "monodepth_0_7_3.mlmodel" && name != "dbow_b50_l3.bin") return HttpReply{.status = 404};
    return HttpReply{.status = 200, .body = "What " + name + " would say."};
}

}  // namespace Orvex::StandIns
