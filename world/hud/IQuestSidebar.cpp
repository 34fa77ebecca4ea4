/*
 * Finds the quest sidebar of a scope only while its feature flag is on, which is read anew at each
 * call.
 */
#include "world/hud/IQuestSidebar.h"

#include "engine/core/Container.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"

namespace Orvex {

IQuestSidebar* IQuestSidebar::In(Engine::Container& scope) {
    return scope.Get<GameMasterTemplateUpdate>().IsFeatureEnabled(FeatureFlags::QUEST_SIDEBAR)
               ? scope.Find<IQuestSidebar>()
               : nullptr;
}

}  // namespace Orvex
