/*
 * Registers the chat's services as singles in the scene's container, two of them under their
 * interfaces as well.
 */
#include "chat/Install.h"

#include "chat/ChatApi.h"
#include "chat/ChatGuidelines.h"
#include "chat/RegionHashProvider.h"

namespace Orvex {

void InstallChat(Container& scene) {
    scene.Single<ChatApi>();
    scene.Single<ChatGuidelines, IChatGuidelinesPrompt>();
    scene.Single<RegionHashProvider, IRegionHashProvider>();
}

}  // namespace Orvex
