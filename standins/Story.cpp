#include "standins/Story.h"

#include "app/screens/ScreenSignals.h"
#include "guide/QuestChainController.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "services/inventory/InventoryApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {

using Inventory::QuestStatusProto;
using namespace MainTutorialSteps;

void TellStory(PlayedGame& game, size_t number) {
    std::vector<std::string> known = {CORE_FTUE, CORE_FTUE_FACTION_CHOSEN, CORE_FTUE_NAME_CHOSEN};
    game.LogIn(known);
    game.With([&](Player& player) {
        Core::ClientPlayerProto& record = player.Edit(&Account::mutable_player);
        record.set_faction(Faction::RED);
        record.set_nickname("Ann");
        for (size_t told = 1; told < number; ++told) {
            const auto held = player.All<QuestStatusProto>();
            if (held.empty()) throw std::runtime_error("the story isn't that long");
            const std::string id = held[0]->id();
            for (const QuestNode& quest : QuestChainController::MainQuestOrder)
                if (quest.questId == id)
                    known.insert(known.end(), quest.tutorialSteps.begin(), quest.tutorialSteps.end());
            player.Remove<QuestStatusProto>(id);
            player.Give(player.World.Rule<Quest::QuestProto>(id)->rewards());
        }
    });
    Container& scene = game.game.Scene();
    std::vector<BasePlatformApiResponse> told;
    for (const std::string& step : known)
        told.push_back(scene.Get<InventoryApi>().AddPlayerCompletedTutorialStep(step));
    game.WaitUntil([&] { return std::ranges::none_of(told, &BasePlatformApiResponse::InProgress); });
    const auto record = scene.Get<PlayerApi>().GetPlayer();
    const auto refreshed = scene.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    game.WaitUntil([&] { return refreshed.Done() && !record.InProgress(); });
    scene.SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{kWorldView});
}

}  // namespace Orvex::StandIns
