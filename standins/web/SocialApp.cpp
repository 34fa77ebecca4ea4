/*
 * Answers web requests for two origins and leaves others alone with nullopt. The stylesheet goes
 * to anyone, /embed/ calls need a known token each time and keep what they bring under its player,
 * and the remaining paths rely on the player that /token_signin stored in _player. Page puts that
 * player's accepted friends as JSON in front of the stored HTML.
 */
#include "standins/web/SocialApp.h"

#include <nlohmann/json.hpp>

#include "engine/device/Files.h"
#include "engine/net/Http.h"
#include "social/web/SocialWebViewRunner.h"
#include "social/web/WebBackend.h"
#include "standins/server/Company.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {

std::optional<HttpReply> SocialApp::Answer(const HttpRequest& request) {
    const std::string origin = OriginOf(request.url);
    if (origin != WebBackend::kAddress && origin != OriginOf(SocialWebViewRunner::kFrontend))
        return std::nullopt;
    // The URL's scheme is swapped for kScheme so that WebMessage can split it into path and
    // arguments.
    auto asked =
        *WebMessage::Parse(std::string(WebMessage::kScheme) + request.url.substr(request.url.find(':')));
    // Without a slash find gives npos, which substr would reject with an exception; the clamp
    // makes the path empty instead.
    const std::string path = asked.Path.substr(std::min(asked.Path.find('/'), asked.Path.size()));
    if (path == "/app.css")
        return HttpReply{.status = 200,
                         .body = Files::Read(_content / "hearthlight" / "app.css").value_or("")};

    const auto token = _world.WebTokens.find(asked["t"]);
    if (path.starts_with("/embed/")) {
        if (token == _world.WebTokens.end()) return HttpReply{.status = 401};
        if (path == "/embed/update_location")
            places[token->second] = asked["latitude"] + ", " + asked["longitude"];
        else if (path == "/embed/register_token")
            phones[token->second] = asked["gcmToken"];
        else if (path == "/embed/unregister_token")
            phones.erase(token->second);
        return HttpReply{.status = 200};
    }
    // An unknown token also signs out whoever was there before, so the next line answers 401.
    if (path == "/token_signin") _player = token == _world.WebTokens.end() ? "" : token->second;
    if (_player.empty()) return HttpReply{.status = 401};
    if (path == "/wave") return HttpReply{.status = 200, .body = asked["to"]};
    return Page();
}

HttpReply SocialApp::Page() const {
    const auto page = Files::Read(_content / "hearthlight" / "app.html");
    if (!page) return {.status = 404};
    nlohmann::json me = {{"friends", nlohmann::json::array()}};
    _world.With(_player, [&](Player& player) {
        me["name"] = player.Account.player().nickname();
        for (const auto& [key, friendship] : InOrder(player.World.State().friendships())) {
            const int mine = player.SideOf(*friendship);
            if (mine < 0 || !friendship->accepted()) continue;
            const auto& other = player.World.State().accounts().at(friendship->players(1 - mine));
            std::string says;
            for (const std::string& saying : other.habits().sayings())
                if (says.empty() && saying.find('{') == saying.npos) says = saying;
            me["friends"].push_back({{"name", NameOf(other)}, {"says", says}});
        }
    });
    std::string data = me.dump();
    // A name or saying could hold a closing script tag and end the script early, so each less-than
    // sign becomes an escape that JavaScript reads back as the same character.
    for (size_t at = 0; (at = data.find('<', at)) != data.npos;) data.replace(at, 1, "\\u003c");
    return {.status = 200, .body = "<!doctype html><script>const me = " + data + "</script>" + *page};
}

}  // namespace Orvex::StandIns
