#include "app/widgets/UrlImageLoader.h"

#include "engine/core/Log.h"
#include "engine/net/Http.h"
#include "engine/render/Texture.h"
#include "engine/text/Culture.h"

namespace Orvex::UI {

void UrlImageLoader::LoadImage(std::string url) {
    Loading.Run(true);
    SetOverride(nullptr);  // it belongs to something else
    ++_requests;
    if (!ToLower(url).starts_with("http"))
        return Log::Warning("UrlImageLoader LoadImage - not a url: $" + url);
    if (url.starts_with("httpss")) url.replace(0, 6, "https");
    Load(std::move(url), _requests);
}

Task<> UrlImageLoader::Load(std::string url, int request) {
    const HttpReply reply = co_await _http->Send(HttpRequest(url));
    if (request != _requests) co_return;
    Loading.Run(false);
    std::string error = reply.Success() ? "" : "status " + std::to_string(reply.status) + " " + reply.error;
    std::shared_ptr<Texture> texture;
    if (error.empty())
        texture =
            Texture::Decode({reinterpret_cast<const uint8_t*>(reply.body.data()), reply.body.size()}, error);
    if (texture)
        SetTexture(std::move(texture));
    else
        Log::Warning("no picture from " + url + ": " + error);
}

}  // namespace Orvex::UI
