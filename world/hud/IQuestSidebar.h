#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>

namespace Engine {
class Container;
class Node;
}  // namespace Engine

namespace Orvex {

// Something beside the quests that the player may want now.
struct PromotionData {
    std::string id;  // up to a "_" it names the picture; what follows is written on the bubble
    std::function<void()> callback;  // the bubble is tapped
    std::string flyout = {};         // slides out of it when it comes
    int64_t expiration = 0;          // seconds since 1970 to which it counts down
    int expirationAccuracy = 0;      // in that many units of time
};

// The quests at the side of the map. While nobody shows them, the journal's button leads there.
class IQuestSidebar {
public:
    virtual ~IQuestSidebar() = default;
    // Null while the server wants none. What it tells nobody else has to.
    static IQuestSidebar* In(Engine::Container& scope);

    // Only news for everybody, or all of it.
    virtual void SetGlobalNotificationsOnly(bool globalOnly) = 0;
    // Null when there is none of that id.
    virtual Engine::Node* GetQuestBubbleObj(std::string_view uid) = 0;

    // A bubble of a feature's own. It takes the place of one with the same id.
    virtual void AddPromotion(PromotionData promotion) = 0;
    virtual void RemovePromotion(std::string_view id) = 0;
    // A tap that leads nowhere now, and why.
    virtual void ShakeBubble(std::string_view uid) = 0;
    virtual void QueueFlyout(std::string_view uid, std::string text) = 0;
};

}  // namespace Orvex
