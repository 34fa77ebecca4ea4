/*
 * Answers requests for photos with files that are read from the disk anew each time, and with a
 * 404 for one that can't be read.
 */
#include "standins/PhotoAlbum.h"

#include "engine/device/Files.h"
#include "engine/net/Http.h"

namespace Orvex::StandIns {

std::optional<HttpReply> PhotoAlbum::Answer(const HttpRequest& request) const {
    static constexpr std::string_view kAddress = "https://photos.orvex.invalid/";
    if (!request.url.starts_with(kAddress)) return std::nullopt;
    const std::filesystem::path name = request.url.substr(kAddress.size());
    // Only the last part of the path counts: "a/b.jpg" reads "b.jpg" directly in the folder.
    auto photo = Files::Read(_folder / name.filename());
    if (!photo) return HttpReply{.status = 404};
    return HttpReply{.status = 200, .body = std::move(*photo)};
}

}  // namespace Orvex::StandIns
