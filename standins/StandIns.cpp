#include "standins/StandIns.h"

#include "engine/device/Device.h"
#include "engine/net/Http.h"
#include "protocol/world/Tile.pb.h"
#include "runtime/messages/Message.h"
#include "standins/ar/ArFiles.h"

namespace Orvex::StandIns {

static ServerClock Milliseconds(const std::function<double()>& clock) {
    if (clock) return [clock] { return static_cast<int64_t>(clock() * 1000); };
    return [] {
        auto now = std::chrono::system_clock::now().time_since_epoch();
        return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
    };
}

StandIns::StandIns(const Options& options)
    : position(options.route),
      _ownServer(options.server
                     ? nullptr
                     : std::make_unique<Server>(options.content, options.world, Milliseconds(options.clock))),
      server(options.server ? *options.server : *_ownServer),
      plugin(server, position,
             {.clock = options.clock, .ownThread = !options.clock, .isGuest = options.server != nullptr}),
      accounts(options.world.parent_path() / "signed-in.json"),
      kidsAccounts(options.content),
      helpDesk(options.content),
      phone(options.content, options.world.parent_path() / "phone.json"),
      contentStore(options.content / "bundles"),
      photos(options.content),
      socialApp(server.World(), options.content),
      maps(
          options.content,
          [this, now = Milliseconds(options.clock)] {
              const auto at = position.At(double(now()) / 1000);
              MapServer::Places places{{at.latitude, at.longitude}};
              for (const auto& view : plugin.Views()) places.push_back({view.latitudeDeg, view.longitudeDeg});
              return places;
          },
          bool(options.clock)) {
    plugin.PushSettings(MessageBytes(MapServer::Settings()));  // the map needs nobody who has signed in
    server.World().ContentUrls = [this] { return contentStore.SignedUrls(); };
}

Outside StandIns::ForGame() {
    return {.plugin = _ownServer ? Plugin::GetN2Api : Plugin::GetGuestN2Api,
            .install = [this](Container& device) {
                _device = &device.Get<Device>();
                SetOnline(true);  // all of it is on this machine
                accounts.Install(device);
                libraries.Install(device);
                helpDesk.Install(device);
                phone.Install(device);
                if (WebViews::AreThere()) device.Instance<WebViews, IWebViews>(webViews);
                arPhone.Install(device);
                SharedYard::Define(device, sharedYard);
                device.Loop().beforeUpdate.Add([this, &device] {
                    LocationService& location = device.Get<Device>().location;
                    const auto now = double(server.World().Seconds());
                    if (location.status != LocationServiceStatus::Running || location.last.timestamp == now)
                        return;
                    const auto at = position.At(now);
                    location.last = {.latitude = float(at.latitude),
                                     .longitude = float(at.longitude),
                                     .horizontalAccuracy = location.horizontalAccuracy,
                                     .timestamp = now};
                });
                device.Instance<MapServer, Corvane::Platform::Maps::INetwork>(maps);
                device.Get<Http>().standIn = [this](const HttpRequest& request) -> std::optional<HttpReply> {
                    if (!plugin.isOnline) return HttpReply{.error = "no network"};
                    if (auto content = contentStore.Answer(request)) return content;
                    if (auto photo = photos.Answer(request)) return photo;
                    if (auto file = ArFiles::Answer(request)) return file;
                    if (auto page = socialApp.Answer(request)) return page;
                    if (!request.url.ends_with("/client_upgrade")) return kidsAccounts.Answer(request);
                    return HttpReply{.status = 200, .body = server.ClientUpgrade(request.body.value_or(""))};
                };
            }};
}

void StandIns::SetOnline(bool isOnline) {
    _device->internet = isOnline ? Reachability::Lan : Reachability::None;
    plugin.isOnline = maps.reachable = isOnline;
}

bool StandIns::TapMessage() {
    auto& messages = server.World().PushMessages;
    const auto latest = std::find_if(messages.rbegin(), messages.rend(), [&](const auto& message) {
        return message.token == libraries.PushToken();
    });
    if (latest == messages.rend()) return false;
    const auto data = latest->data;
    messages.erase(std::next(latest).base());
    libraries.TapMessage(data);
    return true;
}

}  // namespace Orvex::StandIns
