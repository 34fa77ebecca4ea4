#pragma once

#include <string_view>

namespace Engine {
class Node;
}

namespace Orvex {

// The quests at the side of the map. While nobody shows them, the journal's button leads there.
class IQuestSidebar {
public:
    virtual ~IQuestSidebar() = default;
    // Only news for everybody, or all of it.
    virtual void SetGlobalNotificationsOnly(bool globalOnly) = 0;
    // Null when there is none of that id.
    virtual Engine::Node* GetQuestBubbleObj(std::string_view uid) = 0;
};

}  // namespace Orvex
