#pragma once

#include "engine/core/Scoped.h"
#include "engine/core/Task.h"
#include "services/social/Answer.h"
#include "social/web/WebView.h"

namespace Orvex {

class IRegionHashProvider;
class NativeLocationProvider;

namespace SocialWebview {
class NativeRequestService;
enum class PermissionStatus;
}  // namespace SocialWebview

// What pages of the app ask of the game and the phone. Each question is answered once, unless its page has
// gone.
class PageRequests : public Service {
public:
    // False for what nobody knows.
    bool Take(WebView& page, const WebMessage& message);

    static bool IsValidPromiseId(std::string_view id);

private:
    using Asked = Task<Answer<std::string>>;  // a value, as a script writes it
    struct Request {
        std::string_view action, name;
        Asked (PageRequests::*answer)(WebMessage message);
    };
    static const Request kRequests[];

    Task<> Settle(Ref<WebView> page, std::string promiseId, Asked asked);

    Asked Region(WebMessage);
    Asked QueryNotifications(WebMessage);
    Asked QueryLocation(WebMessage);
    Asked RequestNotifications(WebMessage);
    Asked Position(WebMessage);
    Asked Copy(WebMessage message);

    Inject<IRegionHashProvider> _regions{Need::Optional};
    Inject<NativeLocationProvider> _location;
    Inject<SocialWebview::NativeRequestService> _phone;
};

}  // namespace Orvex
