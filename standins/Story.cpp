#include "standins/Story.h"

#include "app/screens/ScreenSignals.h"
#include "guide/QuestChainController.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/quests/Quest.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "standins/PlayedGame.h"
#include "standins/server/Actions.h"
#include "standins/server/Player.h"

namespace Orvex::StandIns {

using Inventory::QuestStatusProto;
using namespace MainTutorialSteps;

// North of where they begin.
static void PlaceSettlement(Player& player, const PositionSource::Position& here) {
    RequestOf<Method::PLACE_SOLO_SETTLEMENT> request;
    request.set_card_uid(player.GiveCard(Known::Cards.SoloSettlement));
    request.set_lat_degrees(here.latitude + 0.0004);
    request.set_lon_degrees(here.longitude);
    request.set_is_valid(true);
    Answer(player, Method::PLACE_SOLO_SETTLEMENT, MessageBytes(request));
}

void TellStory(PlayedGame& game, size_t number) {
    game.LogIn({CORE_FTUE, CORE_FTUE_FACTION_CHOSEN, CORE_FTUE_NAME_CHOSEN});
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
                    for (const std::string_view step : quest.tutorialSteps) player.Learn(std::string(step));
            if (id == MainQuestIds.RESOURCE_GARDENS)
                PlaceSettlement(player, game.outside.position.At(double(player.World.Seconds())));
            player.Remove<QuestStatusProto>(id);
            player.FinishQuest(*player.World.Rule<Quest::QuestProto>(id));
        }
    });
    Container& scene = game.game.Scene();
    const auto record = scene.Get<PlayerApi>().GetPlayer();
    const auto refreshed = scene.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    game.WaitUntil([&] { return refreshed.Done() && !record.InProgress(); });
    scene.SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{kWorldView});
}

}  // namespace Orvex::StandIns
