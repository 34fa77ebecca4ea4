#pragma once

#include "engine/core/Task.h"

namespace Engine {
class Http;
class Texture;
}  // namespace Engine

namespace Orvex::UI {

// A picture from the web; null when there is none, for which the log has the reason.
Task<std::shared_ptr<Texture>> LoadTexture(Http& http, std::string url);

}  // namespace Orvex::UI
