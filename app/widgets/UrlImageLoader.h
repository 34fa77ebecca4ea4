#pragma once

#include "engine/ui/Widgets.h"

namespace Engine {
class Http;
}

namespace Orvex::UI {

// Whether a text is one, such as that of a photo.
bool IsWebAddress(std::string_view text);

// Shows a picture from the web, once it is there. The last one asked for counts.
class UrlImageLoader : public Picture {
public:
    HandlerList<bool> Loading;
    void LoadImage(std::string url);
    // Is hidden without a web address, and tells whether it has one.
    bool ShowImage(const std::string& url);

private:
    Task<> Load(std::string url, int request);
    Inject<Http> _http;
    int _requests = 0;
};

}  // namespace Orvex::UI
