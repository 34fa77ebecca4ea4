/*
 * Runs the harvest lesson as a screen, in one of two ways. Teach sets up a brick center of its own
 * beside the player and has it harvested twice; Refill takes a real center that has just been
 * harvested and has it harvested once more. Both share Explain and Harvest, and Harvest works on
 * _center, so Discover or Refill has to set that first. _lesson holds the running task, and
 * OnDestroy stops it before clearing up the map.
 */
#include "app/screens/Screen.h"
#include "economy/cards/CardsOnShow.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "guide/TutorialState.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/UntilAnswered.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/data/Pieces.h"
#include "services/inventory/Currency.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "world/WorldSignals.h"
#include "world/camera/WorldTargetController.h"
#include "world/objects/MapObjects.h"
#include "world/objects/MapTutorials.h"
#include "world/objects/WorldRewards.h"
#include "world/objects/places/CollectGame.h"
#include "world/objects/places/FogOfWarPoi.h"
#include "world/objects/places/ResourceCenterGamePiece.h"
#include "world/objects/places/ResourceCenterPOI.h"
#include "world/objects/places/RewardsBox.h"
#include "world/objects/places/SwipeHint.h"

namespace Orvex {

// The player's first resource center is one of their own, right beside them, that can be harvested twice. Who
// knows the old story has just harvested a real one, with which this opens: it fills up again.
class ResourceCenterTutorial : public ScreenFor<MapEntity> {
public:
    void OnOpen(const MapEntity& harvested) override {
        // Opening the screen again doesn't restart a lesson that is under way. The lambda holds
        // its own copy of harvested, as it may run after this call has returned.
        if (!_lesson.Running())
            _lesson.Begin([this, harvested] { return harvested ? Refill(harvested) : Teach(); });
    }
    void OnDestroy() override {
        // The task goes first, since it works with the nodes that are destroyed below.
        _lesson.Stop();
        if (_game) _game->Host().Destroy();
        // In Refill this is a real center that stays on the map, so its model has to come back.
        if (_center) _center->ShowModel(true);
        if (_place) _place->Destroy();
        Fire(ResourceCenterClosed{});
        Fire(ShowAllPOIs{});
    }

private:
    using State = TutorialState;

    Task<> Teach() {
        const Tutorial tutorial(*this);
        _quests->StartTutorialStep(MainTutorialSteps::RESOURCE_CENTER);
        Fire(HideAllPOIs{~ShowPoiTypeMask::Player});
        Tutorial::At(State::Phase2PreDiscover);
        // Sets _place, which the next signal needs, and _center, which Harvest needs.
        co_await Discover();
        Fire(ResourceCenterOpened{Resource::BRICK, _place});

        Tutorial::At(State::Phase2SwipeTokens);
        co_await Harvest(MainLootPacks.RESOURCE_CENTER_HARVEST_0);
        co_await Explain();
        Tutorial::At(State::Phase2SwipeTwo);
        // The first harvest's card is dropped; this one's is kept for the dialogue below. The
        // string outlives found, which is given a pointer into it.
        const std::string card = co_await Harvest(MainLootPacks.RESOURCE_CENTER_HARVEST_1);
        Tutorial::At(State::Phase2Goodbye);
        {
            const ShownCards found(Host(), {card.c_str()});
            co_await _modules->Dialogue("Now and then there is a card in a heap, too.");
        }
        co_await _modules->Dialogue("That's all you need to know. Off you go!");
        Tutorial::At(State::Phase2End);
        _quests->CompleteTutorialStep(MainTutorialSteps::RESOURCE_CENTER);
        GoBack();
    }

    Task<> Refill(MapEntity center) {
        static constexpr std::pair<Resource::ResourceType, const char*> kPresents[] = {
            {Resource::GRAIN, Known::Loot.GrainCenterTokens},
            {Resource::LUMBER, Known::Loot.LumberCenterTokens},
            {Resource::WOOL, Known::Loot.WoolCenterTokens},
            {Resource::BRICK, Known::Loot.BrickCenterTokens},
            {Resource::ORE, Known::Loot.OreCenterTokens}};
        const Tutorial tutorial(*this);
        Node* place = _mapObjects->Find(center->id());
        _center = place ? place->GetInChildren<ResourceCenterPOI>(true) : nullptr;
        // The place may be gone from the map by now. The lesson then closes without completing its
        // step.
        if (!_center) {
            GoBack();
            co_return;
        }
        const auto resource = _center->GetResource();
        Fire(ResourceCenterOpened{resource, _center->Host()});
        co_await Explain();
        // WOOL finds the third row and so WoolCenterTokens. A resource that has no row gets the
        // present of the first one, grain.
        const auto present = std::ranges::find(kPresents, resource, [](auto& row) { return row.first; });
        Tutorial::At(State::Phase2SwipeTwo);
        co_await Harvest((present == std::end(kPresents) ? kPresents : present)->second);
        Tutorial::At(State::Phase2End);
        // ResourceCenterPOI::Visit asks for this same step before it announces that the tutorial
        // is due, so it is completed only once the harvest is done.
        _quests->CompleteTutorialStep(kFirstHarvest, kFirstHarvestQuests);
        GoBack();
    }

    Task<> Explain() {
        Tutorial::At(State::Phase2Replenishing);
        co_await _modules->Dialogue(
            "This is a <tag>resource center<off>. What you harvest goes into your backpack.");
        co_await _modules->Dialogue("Once it is empty, a sign tells when there is more.");
        co_await _modules->Dialogue("This time I have filled it up for you. Swipe through it again!");
    }

    Task<> Discover() {
        // This entity is made up here and has just what the lesson reads: an id and a resource.
        auto center = std::make_shared<Rpc::Entity>();
        center->set_id("tutorial_rc");
        center->mutable_static_object()->mutable_resource_center_info()->set_resource(Resource::BRICK);
        _place = _mapObjects->Host().AddChild(center->id());
        _place->SetPosition(_targets->ActiveTarget()->WorldTransform().Position() + glm::vec3(0, 0, 32));
        Fire(ResourceCenterInteractionOpened{Resource::BRICK, _place});

        const Ref<FogOfWarPoi> fog = _place->Create<FogOfWarPoi>(center);
        co_await fog->Introduce();
        Tutorial::At(State::Phase2Discovering);
        co_await fog->LiftPin();
        // The fog has a node of its own under _place. That one goes, while _place stays to bear
        // the center.
        fog->Host().Destroy();
        Tutorial::At(State::Phase2Discovered);
        _center = _place->Create<ResourceCenterPOI>(center);
        co_await MapObjects::Drop(_place);
    }

    // Nobody else's center is touched: what it brings is a present. The card that is in it, if any.
    Task<std::string> Harvest(const char* present) {
        // The heap of the game stands in the same spot, so the center's own model makes way for
        // it.
        _center->ShowModel(false);
        // In Teach the second harvest still finds the game of the first one here.
        if (_game) _game->Host().Destroy();
        _game = _center->Host().Create<CollectGame>(_center->GetResource());
        _hint->Begin();
        co_await Heard<ResourceTriggeredSignal>(*this);
        _hint->End();
        // A function rather than a single call, so that the request can be made anew until there
        // is an answer.
        const auto ask = [&] { return _inventoryApi->GrantTutorialLoot(present); };
        const auto reply = co_await UntilAnswered(*this, ask);
        // The deals get the reply as it came; what is changed below is a copy that serves the
        // show.
        _deals->Follow(reply);
        Inventory::RewardsProto rewards = reply->rewards();
        const std::string card = rewards.dev_cards().empty() ? "" : rewards.dev_cards(0).id();
        // The card doesn't fly with the rest. It goes back to the caller by its id, and Teach
        // shows it in a dialogue.
        rewards.clear_dev_cards();
        // A successful reply without currencies would let nothing fall out of the heap, so the
        // copy gets kPiecesPerCard of the center's resource.
        if (reply.Success() && !rewards.has_currencies())
            AddAmount(*rewards.mutable_currencies(), _center->GetResource(), kPiecesPerCard);
        _game->Open();
        co_await _rewards->Fly(_game->Box().Host().Position(), rewards);
        co_await Seconds(1);
        co_return card;
    }

    Slot<SwipeHint> _hint{this, "swipeHint"};
    Inject<Deals> _deals;
    Inject<InventoryApi> _inventoryApi;
    Inject<MapObjects> _mapObjects;
    Inject<ModuleSpawner> _modules;
    Inject<QuestChainController> _quests;
    Inject<WorldRewards> _rewards;
    Inject<WorldTargetController> _targets;
    // Set by Discover alone. In Refill it stays empty, and so OnDestroy doesn't remove the real
    // center.
    Ref<Node> _place;
    Ref<ResourceCenterPOI> _center;
    Ref<CollectGame> _game;
    Flow _lesson;
};

static const ShownBy<ResourceCenterTutorial> kRow{kResourceCenterTutorial, {.behind = Behind::World}};

}  // namespace Orvex
