/*
 * Celebrates a new level with the player's figure in close view and opens the chests that arrived
 * as letters. Enabling the screen takes over controls, light and camera, and disabling it gives
 * controls and light back. Play goes round once per level: banner, letter, chest, unlocks, then
 * the question whether to go on with another. The inventory decides whether a chest was opened: as
 * long as its letter can be found there, it was not.
 */
#include "progression/levels/LevelUpScreenController.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/Tapped.h"
#include "guide/QuestChainController.h"
#include "progression/levels/LevelUpWatch.h"
#include "progression/levels/LootBox.h"
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/inventory/Loot.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/Feature.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "runtime/math/MathExt.h"
#include "runtime/media/SoundManager.h"
#include "services/NewsApi.h"
#include "services/inventory/Deals.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/PurchaseApi.h"
#include "services/player/PlayerApi.h"
#include "world/WorldSignals.h"
#include "world/camera/CameraFocus.h"
#include "world/camera/EnvironmentController.h"
#include "world/camera/PlayerAvatarMovementController.h"

namespace Orvex {

static const ShownBy<LevelUpScreenController> kRow{kLevelUp, {.behind = Behind::World, .isBusy = true}};

// --- The player's figure, with nothing else around

void LevelUpScreenController::OnEnable() {
    constexpr glm::vec2 kPlace{0.5f, 0.47f};
    constexpr float kMiddle = 5, kDistance = 58, kPitch = 10, kSeconds = 0.5f;
    Fire(HideAllPOIs{~ShowPoiTypeMask::Player});
    Fire(LevelUpStart{});
    _player->DisablePlayerControls(true);
    // Remembered only so that OnDisable can tell whether the world still exists.
    _world = _player->Host();
    const Node& figure = _player->PlayerContainerTransform();
    const float heading = MathExt::ToEuler(figure.Rotation()).y;
    // Added to the figure's heading, so the light falls on it from the same side whichever way it
    // faces.
    _light->SetSunRotation(FromEuler({52, heading + 220, 0}));  // on the face
    _camera->FrameTarget(figure.Position() + glm::vec3(0, kMiddle, 0), kPlace, kDistance, kPitch, heading,
                         kSeconds, {});
}
void LevelUpScreenController::OnDisable() {
    // Nothing below may be touched then: the controls and the chest belong to the world that is
    // gone.
    if (!_world) return;  // it has gone first
    if (_chest) _chest->Host().Destroy();
    _player->DisablePlayerControls(false);
    _light->UseDefaultSunRotation();
    Fire(LevelUpEnd{});
    Fire(ShowAllPOIs{~ShowPoiTypeMask::Player});
}

void LevelUpScreenController::DropChest() {
    constexpr glm::vec3 kPlace{3.4f, 0, 1.6f};
    constexpr float kSize = 5;
    if (_chest) _chest->Host().Destroy();
    // A child of the figure's container, so the place and rotation below are relative to the
    // player. An earlier round's chest has been removed first.
    _chest =
        _player->PlayerContainerTransform().AddChild("LootBox").Add<LootBox>(_playerApi->PlayerFaction());
    _chest->Host().SetLocalPosition(kPlace);
    _chest->Host().SetLocalRotation(FromEuler({0, 160, 0}));
    _chest->Host().SetLocalScale(glm::vec3(kSize));
    _chest->Drop();
}

// --- One chest after the other

Task<> LevelUpScreenController::Play(int level) {
    constexpr int kMustOpen = 3;  // until then the player is led through it
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    _store->GetStoreItems(true);  // a level brings offers
    // Only the first round asks before opening. Later rounds were agreed to at the end of the one
    // before, and level 0 ends the loop.
    for (bool isAsked = true; level > 0; isAsked = false) {
        _unlocks->Hide();
        _openButton->Hide();
        _laterButton->Hide();
        _sound->PlaySfx("stg_player_levelup");
        _banner->Reveal(level, _playerApi->PlayerFaction());
        _player->TriggerTreasureBoxSurpriseAnimation();
        // The level can be known before its letter is here, so the inventory is fetched once more.
        // If there is still none, the round goes on without a chest.
        if (!FindLevelLetter(*_inventory, level)) co_await _inventory->RequestInventoryAndPoiCollection();
        const auto* letter = FindLevelLetter(*_inventory, level);
        // Copied out, because opening the chest can change the inventory and leave the pointer to
        // the letter dangling.
        const std::string uid = letter ? letter->uid() : "", loot = letter ? letter->loot_package_id() : "";
        if (letter) {
            DropChest();
            _text->SetTextKey("A chest for the new level!");
            // Up to level 3 there is no button for later; from level 4 there is. Putting it off
            // leaves the loop with the letter untouched, so the chest can be offered again.
            if (isAsked && !co_await Agrees(texts.Text("Open it"), level > kMustOpen)) break;
            co_await OpenChest(uid);
        }
        // Still finding the letter after OpenChest means that it was not redeemed. A round that
        // had no letter goes to the unlocks with an empty loot id.
        if (FindLevelLetter(*_inventory, level))
            _text->SetTextKey("That didn't work. Nothing is lost: please try again.");
        else
            ShowUnlocks(level, loot);

        // Without a level this finds the lowest one still open. After a failure that may be the
        // same level again, which makes the button a second try.
        const auto* next = FindLevelLetter(*_inventory);
        const int nextLevel = next ? int(next->additional_contents().level()) : 0;
        std::string answer =
            next ? texts.Format("Open the chest of level {0}", nextLevel) : texts.Text("Go on");
        const bool goesOn = co_await Agrees(std::move(answer), next);
        co_await _banner->Wipe();
        // When no letter is left, nextLevel is 0, so "Go on" ends the loop as well.
        level = goesOn ? nextLevel : 0;
    }
    GoBack();
}

// Both buttons are hidden again before returning, so no tap reaches them between questions. With
// canWait false the answer can only be true.
Task<bool> LevelUpScreenController::Agrees(std::string answer, bool canWait) {
    _openButton->SetText(std::move(answer));
    _openButton->Show();
    _laterButton->Show(canWait);
    const Button* tapped = co_await Tapped(*this, *_openButton, *_laterButton);
    _openButton->Hide();
    _laterButton->Hide();
    co_return tapped == _openButton.Get();
}

// The id is taken by value because the coroutine waits, and `take` refers to it until the deal is
// done.
Task<> LevelUpScreenController::OpenChest(std::string letter) {
    const auto take = [&] { return _letters->SetPrivateMessageStatus(letter, Event::REDEEMED); };
    const auto open = [chest = _chest] { return chest ? chest->Open() : Task<>(); };
    const auto reply = co_await _deals->Make(take, open, RewardsShown::OverMap, Proof::Gain);
    // Says nothing itself; Play notices that the letter remains and tells the player.
    if (!reply.Success()) co_return;
    _sound->PlaySfx("tut_scrolls_show");
    _player->TriggerHeelClickAnimation();
}

void LevelUpScreenController::ShowUnlocks(int level, const std::string& lootId) {
    std::vector<UnlockMapping> news;
    // In this version of the story, features marked InStory are left out here.
    const bool hasStory = _chain->Version() == MainQuestVersion::V3;
    for (const auto& row : _playerApi->LevelProtos->levels())
        if (int(row.level()) == level)
            for (const int feature : row.level_rewards().unlocked_features())
                if (const auto known = _features->find(Feature::Feature(feature));
                    known != _features->end() && !(hasStory && known->second.InStory))
                    news.push_back(known->second);
    if (const auto* loot = _harvest->FindLootPackage(lootId))
        for (const std::string& id : loot->client_ui_unlock_id())
            if (const auto flag = Engine::ParseEnum<ClientUiFeatureFlags>(id))
                if (const auto known = _interface->find(*flag); known != _interface->end())
                    news.push_back(known->second);
    _text->SetTextKey(news.empty() ? "Well done!" : "New for you:");
    _unlocks->Show(!news.empty());
    _unlocks->Show<Label>(news.size(), [&](Label& label, size_t i) {
        label.SetStyle("well tally");
        label.SetIcon(news[i].Icon);
        label.SetTextKey(news[i].Title);
    });
    // A single unlock gets one column, so it does not stand beside an empty place.
    _unlocks->SetColumns(news.size() == 1 ? 1 : 2);
}

}  // namespace Orvex
