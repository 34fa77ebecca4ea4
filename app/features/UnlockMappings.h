#pragma once

#include "engine/core/Container.h"
#include "engine/data/InsertionMap.h"
#include "protocol/Forward.h"
#include "services/inventory/ClientFeatureFlags.h"

namespace Orvex {

// How something new is announced, by a level as well as by a quest.
struct UnlockMapping {
    std::string Icon, Title;
    bool InStory = false;  // a quest tells of it, to those who have the story
};
struct ClientUiUnlockMappings : InsertionMap<ClientUiFeatureFlags, UnlockMapping> {};
struct FeatureUnlockMappings : InsertionMap<Feature::Feature, UnlockMapping> {};

// Binds both, as content/unlocks.json has them.
void InstallUnlockMappings(Container& scope);

}  // namespace Orvex
