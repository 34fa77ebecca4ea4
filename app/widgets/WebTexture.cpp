/*
 * Fetches a picture over HTTP and decodes it in a coroutine. A failed request and a failed
 * decoding both end in one warning and a null texture, so a caller has one case to check.
 */
#include "app/widgets/WebTexture.h"

#include "engine/core/Log.h"
#include "engine/net/Http.h"
#include "engine/render/Texture.h"

namespace Orvex::UI {

Task<std::shared_ptr<Texture>> LoadTexture(Http& http, std::string url) {
    // Copied, not moved, as the warning below still needs the address.
    HttpRequest request(url);
    request.maxReply = 32 << 20;
    const HttpReply reply = co_await http.Send(std::move(request));
    std::string error = reply.Success() ? "" : "status " + std::to_string(reply.status) + " " + reply.error;
    std::shared_ptr<Texture> texture;
    if (error.empty())
        texture =
            Texture::Decode({reinterpret_cast<const uint8_t*>(reply.body.data()), reply.body.size()}, error);
    if (!texture) Log::Warning("no picture from " + url + ": " + error);
    co_return texture;
}

}  // namespace Orvex::UI
