#include "app/screens/Screen.h"
#include "economy/cards/CardsOnShow.h"
#include "engine/ui/Gestures.h"
#include "guide/ModuleSpawner.h"
#include "guide/Tutorial.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/inventory/Deals.h"
#include "services/inventory/InventoryApi.h"
#include "world/WorldSignals.h"
#include "world/camera/WorldTargetController.h"
#include "world/objects/MapObjects.h"
#include "world/objects/WorldRewards.h"
#include "world/objects/places/CollectGame.h"
#include "world/objects/places/FogOfWarPoi.h"
#include "world/objects/places/ResourceCenterGamePiece.h"
#include "world/objects/places/ResourceCenterPOI.h"
#include "world/objects/places/RewardsBox.h"
#include "world/objects/places/SwipeHint.h"

namespace Orvex {

// The player's first resource center is one of their own, right beside them, that can be harvested twice.
class ResourceCenterTutorial : public Screen {
public:
    void OnOpen() override {
        if (!_lesson.Running()) _lesson.Begin([this] { return Teach(); });
    }
    void OnDestroy() override {
        _lesson.Stop();
        if (_place) _place->Destroy();
        Fire(ResourceCenterClosed{});
        Fire(ShowAllPOIs{});
    }

private:
    Task<> Teach() {
        const Tutorial tutorial(*this);
        _quests->StartTutorialStep(MainTutorialSteps::RESOURCE_CENTER);
        Fire(HideAllPOIs{~ShowPoiTypeMask::Player});
        co_await Discover();
        Fire(ResourceCenterOpened{Resource::BRICK, _place});

        co_await Harvest(MainLootPacks.RESOURCE_CENTER_HARVEST_0);
        co_await _modules->Dialogue(
            "This is a <tag>resource center<off>. What you harvest goes into your backpack.");
        co_await _modules->Dialogue("Once it is empty, a sign tells when there is more.");
        co_await _modules->Dialogue("This time I have filled it up for you. Swipe through it again!");
        const std::string card = co_await Harvest(MainLootPacks.RESOURCE_CENTER_HARVEST_1);
        {
            const ShownCards found(Host(), {card.c_str()});
            co_await _modules->Dialogue("Now and then there is a card in a heap, too.");
        }
        co_await _modules->Dialogue("That's all you need to know. Off you go!");
        _quests->CompleteTutorialStep(MainTutorialSteps::RESOURCE_CENTER);
        GoBack();
    }

    Task<> Discover() {
        auto center = std::make_shared<Rpc::Entity>();
        center->set_id("tutorial_rc");
        center->mutable_static_object()->mutable_resource_center_info()->set_resource(Resource::BRICK);
        _place = _mapObjects->Host().AddChild(center->id());
        _place->SetPosition(_targets->ActiveTarget()->WorldTransform().Position() + glm::vec3(0, 0, 32));
        Fire(ResourceCenterInteractionOpened{Resource::BRICK, _place});

        const Ref<FogOfWarPoi> fog = _place->Create<FogOfWarPoi>(center);
        {
            const Flow says = _modules->Dialogue("Something hides in the fog over there. Tap it!",
                                                 ModuleSpawner::Display::WaitForInput);
            const TutorialHand hand = _modules->Hand(fog->Host());
            co_await Next(fog->Host().Get<TapGesture>()->Tapped);
        }
        co_await fog->LiftPin();
        fog->Host().Destroy();
        _center = _place->Create<ResourceCenterPOI>(center);
        co_await MapObjects::Drop(_place);
    }

    // Nobody else's center is touched: what it brings is a present. The card that is in it, if any.
    Task<std::string> Harvest(const char* present) {
        _center->ShowModel(false);
        if (_game) _game->Host().Destroy();
        _game = _place->Create<CollectGame>(Resource::BRICK);
        _hint->Begin();
        co_await Heard<ResourceTriggeredSignal>(*this);
        _hint->End();
        const auto reply = _inventoryApi->GrantTutorialLoot(present);
        _deals->Follow(reply);
        co_await reply;
        Inventory::RewardsProto rewards = reply->rewards();
        const std::string card = rewards.dev_cards().empty() ? "" : rewards.dev_cards(0).id();
        rewards.clear_dev_cards();
        if (!rewards.has_currencies()) rewards.mutable_currencies()->set_brick(100);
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
    Ref<Node> _place;
    Ref<ResourceCenterPOI> _center;
    Ref<CollectGame> _game;
    Flow _lesson;
};

static const ShownBy<ResourceCenterTutorial> kRow{kResourceCenterTutorial, {.behind = Behind::World}};

}  // namespace Orvex
