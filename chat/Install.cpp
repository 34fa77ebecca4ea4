#include "chat/Install.h"

#include "chat/ChatApi.h"
#include "chat/ChatGuidelines.h"
#include "chat/RegionHashProvider.h"
#include "world/scene/WorldParts.h"

namespace Orvex {

void InstallChat(Container& scene) {
    scene.Single<ChatApi>();
    scene.Single<ChatGuidelines, IChatGuidelinesPrompt>();
    scene.Get<WorldParts>().Service<RegionHashProvider, IRegionHashProvider>();
}

}  // namespace Orvex
