/*
 * Fetches a picture from a web address and sets it when it arrives, unless another was asked for
 * meanwhile. LoadImage numbers the requests, and Load carries its number across the wait to
 * compare it afterwards.
 */
#include "app/widgets/UrlImageLoader.h"

#include "app/widgets/WebTexture.h"
#include "engine/core/Log.h"
#include "engine/text/Culture.h"

namespace Orvex::UI {

bool IsWebAddress(std::string_view text) { return ToLower(text).starts_with("http"); }

void UrlImageLoader::LoadImage(std::string url) {
    SetOverride(nullptr);  // it belongs to something else
    // Counted for an empty address too, so that a picture still on its way cannot turn up later.
    ++_requests;
    if (url.empty()) return;  // there is none
    Loading.Run(true);
    if (!IsWebAddress(url)) return Log::Warning("UrlImageLoader LoadImage - not a url: $" + url);
    if (url.starts_with("httpss")) url.replace(0, 6, "https");
    Load(std::move(url), _requests);
}

bool UrlImageLoader::ShowImage(const std::string& url) {
    const bool isThere = IsWebAddress(url);
    Show(isThere);
    if (isThere) LoadImage(url);
    return isThere;
}

Task<> UrlImageLoader::Load(std::string url, int request) {
    std::shared_ptr<Texture> texture = co_await LoadTexture(*_http, std::move(url));
    if (request != _requests) co_return;
    Loading.Run(false);
    // After a failed load the override stays cleared.
    if (texture) SetTexture(std::move(texture));
}

}  // namespace Orvex::UI
