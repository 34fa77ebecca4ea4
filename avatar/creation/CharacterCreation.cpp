/*
 * Lets the player dress a figure and choose its build and colours, then save the result. OnOpen
 * puts the current look on the figure, and DrawPieces fills the pages with pictures of it in each
 * piece. What is chosen goes through Changed, which marks the look as unsaved and draws the pages
 * again after a pause. A piece still to be bought is only tried on: _beforePreview holds what it
 * replaced, and ResetClothingItem puts that back before the look is saved.
 */
#include "avatar/creation/CharacterCreation.h"

#include "avatar/AvatarLook.h"
#include "avatar/NewGame.h"
#include "avatar/ProfileTextureGenerator.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/math/Random.h"
#include "services/Choices.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/player/PlayerProfileManager.h"
#include "telemetry/Events.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

using Gmt::ClothingProto;
using Channel = AvatarContainer::Channel;

static const ShownBy<CharacterCreation> kRow{kCharacterCreation,
                                             {.behind = Behind::Sun | Behind::Map | Behind::Objects}};

void CharacterCreation::OnCreate() {
    _pictures = Host().Add<ProfileTextureGenerator>();
    _currentAvatar->KeepWhileHidden();  // with what isn't saved yet
    _camera = _currentAvatar->Eye().Add<CharacterCreationCamera>();

    // Page number plus Inventory::HAIR gives the clothing channel, so this order has to follow the
    // channels. Body has no list of clothes and stays last, where _pages.back() finds it.
    for (const char* part : {"Hair", "Face", "Top", "Legs", "Body"})
        _pages.emplace_back(_tabs->AddTab<CharacterCreationTabUI>(part));
    // The piece is looked up at the tap, as OnOpen fills _items anew each time.
    for (size_t page = 0; page < _items.size(); ++page)
        _pages[page]->Chosen.Add(
            *this, [this, page](int index) { ClothingItemSelected(*_items[page][size_t(index)]); });
    _pages.back()->Chosen.Add(*this, &CharacterCreation::BodyShapeSelected);
    _tabs->TabChange.Add(*this, [this] {
        ResetClothingItem();
        _bodyShapePanel->Slide(false);
    });
    _tabs->Scrolled.Add(*this, [this] {
        _camera->SetNear(_tabs->tabContainers[0].Value() + _tabs->tabContainers[1].Value());
    });

    const auto sets = [this](Slot<CharacterCreationColorPicker>& picker,
                             void (AvatarContainer::*set)(float)) {
        picker->Picked.Add(*this, [this, set](float value) {
            (Avatar().*set)(value);
            Changed();
        });
    };
    sets(_skinColor, &AvatarContainer::SetAllSkinColor);
    sets(_hairColor, &AvatarContainer::SetHairColor);
    sets(_eyeColor, &AvatarContainer::SetEyeColor);
    // Pages stay while something lies over them; their toggles take it away.
    const auto holdPages = [this] {
        _tabs->scrollView->SetInteractable(!_bodyShapePanel->IsIn() && !_premiumPanel->IsIn());
    };
    _bodyShapePanel->Slid.Add(*this, holdPages);
    _premiumPanel->Slid.Add(*this, holdPages);
    _bodyShapePanel->Changed.Add(*this, &CharacterCreation::Changed);
    _premiumPanel->Bought.Add(*this, &CharacterCreation::ClothingItemSelected);
    _premiumPanel->Closed.Add(*this, &CharacterCreation::ResetClothingItem);

    OnTap(_randomButton, &CharacterCreation::Randomize);
    OnTap(_closeButton, &CharacterCreation::ConfirmClose);
    OnTap(_saveButton, &CharacterCreation::ConfirmSave);
    OnTap(_confirmPanel->saveButton, &CharacterCreation::Save);
    OnTap(_confirmPanel->deleteButton, &CharacterCreation::GoBack);
    // The first time, Save opens the name selector and doesn't leave this screen; it closes once
    // the name is saved.
    On<NicknameSavedSignal>([this] {
        if (_tutorial) Close();
    });
}

void CharacterCreation::OnOpen(const Choosing& when) {
    _tutorial = when == Choosing::FirstTime;
    _closeButton->Show(!_tutorial);
    const NewGame::Data& chosen = _newGame->LoadData();
    // A newcomer's own choices come before what the services hold.
    _faction = chosen.Faction ? chosen.Faction : _playerApi->PlayerFaction();
    _currentAvatar->SetAvatar(chosen.Avatar.value_or(_inventoryManager->Avatar()), _faction);
    Avatar().CharacterAnimator().SetTrigger("Character_Creation");
    InitializeColorPickers();
    for (size_t page = 0; page < _items.size(); ++page)
        _items[page] = ItemsOf(Channel(int(page) + Inventory::HAIR));
    DrawPieces();
    // Comes before RefreshMarks, which reads it for the save button.
    _unsaved = false;
    RefreshMarks();
}

void CharacterCreation::OnBackKey() {
    if (!_tutorial) ConfirmClose();
}

void CharacterCreation::InitializeColorPickers() {
    const auto& look = Avatar().tempProto();
    _skinColor->Initialize(_colors->SkinColors, look.skin_color());
    _hairColor->Initialize(_colors->HairColors, look.hair_color());
    _eyeColor->Initialize(_colors->EyeColors, look.eye_color());
}

// --- What there is to choose

bool CharacterCreation::IsPremium(const ClothingProto& item) const {
    // Premium means still to be bought: it has a store item, and the player holds neither the
    // piece nor a purchase of that item.
    const Holdings& held = _inventory->Held();
    return !item.store_item_id().empty() && !held.Find<Inventory::ClothingItemProto>(item.id()) &&
           !held.Get<Inventory::PurchasedItemsProto>().purchased_items().contains(item.store_item_id());
}

CharacterCreation::Clothes CharacterCreation::ItemsOf(Channel channel) const {
    const bool withShop = _gates->IsOpen(Gate::Shop);
    Clothes items;
    // Premium pieces go in at the front and so end up in reverse: free A, premium B, premium C
    // become C, B, A. With the shop closed, whatever has a store item is left out, even if owned.
    for (const auto& item : _gmt->Clothing())
        if (item->channel_type() == channel && (withShop || item->store_item_id().empty()))
            items.insert(IsPremium(*item) ? items.begin() : items.end(), item.get());
    return items;
}

// Each on the player's own figure.
void CharacterCreation::DrawPieces() {
    const auto& look = Avatar().tempProto();
    const Tailor& tailor = _clothes->TailorFor(true);
    for (size_t page = 0; page < _items.size(); ++page) {
        const auto channel = Channel(int(page) + Inventory::HAIR);
        const Clothes& items = _items[page];
        _pages[page]->Fill(int(items.size()), [&](Picture& picture, int index) {
            auto wearing = look;
            // Only the page's own channel changes. On the hair page a hat also gives way to what
            // FaceOf returns for it, so that the hair can be seen.
            for (auto& worn : *wearing.mutable_channels())
                if (worn.type() == channel)
                    worn.set_clothing_id(items[size_t(index)]->id());
                else if (channel == Inventory::HAIR && tailor.IsHat(worn.clothing_id()))
                    worn.set_clothing_id(tailor.FaceOf(worn.clothing_id()));
            _pictures->SetClothingImage(picture, wearing, _faction, channel);
        });
    }
    const int shapes = int(_bodyShapes->size());
    // The count itself stands for the edit cell: with 6 shapes, 0 to 5 are listed and 6 opens the
    // sliders. It holds unless a shape below leaves the look the same byte for byte, which means
    // the figure already has it.
    _bodyShape = shapes;
    _pages.back()->Fill(shapes + 1, [&](Picture& picture, int index) {
        if (index == shapes) return picture.SetIcon("edit");
        const auto shaped = AvatarLook::WithBodyShape(look, std::next(_bodyShapes->begin(), index)->second);
        _pictures->SetProfileImageLarge(picture, shaped, _faction);
        if (shaped.SerializeAsString() == look.SerializeAsString()) _bodyShape = index;
    });
}

// What is only tried on isn't marked.
void CharacterCreation::RefreshMarks() {
    for (size_t page = 0; page < _items.size(); ++page) {
        const Clothes& items = _items[page];
        const auto channel = Channel(int(page) + Inventory::HAIR);
        const bool tries = _beforePreview && _beforePreview->channel_type() == channel;
        // While something is tried on, the mark stays with the piece to be put back. If nothing is
        // found, the index is items.size(), which no cell has.
        const auto worn = std::ranges::find(
            items, tries ? _beforePreview->id() : Avatar().GetProtoChannel(channel).clothing_id(),
            &ClothingProto::id);
        _pages[page]->Mark(int(worn - items.begin()),
                           [&](int index) { return IsPremium(*items[size_t(index)]); });
    }
    _pages.back()->Mark(_bodyShape, [](int) { return false; });
    _saveButton->SetInteractable(_unsaved || _tutorial);
}

// --- Choosing

void CharacterCreation::ClothingItemSelected(const ClothingProto& item) {
    // Takes off an earlier try first, or _beforePreview would remember a piece that was itself
    // only tried on.
    ResetClothingItem();
    if (IsPremium(item)) {
        for (const ClothingProto* worn : _items[size_t(item.channel_type() - Inventory::HAIR)])
            if (worn->id() == Avatar().GetProtoChannel(item.channel_type()).clothing_id())
                _beforePreview = worn;
        Avatar().SetChannelItem(item, Faction::UNSET_FACTION);
        _premiumPanel->Offer(item);
        return;
    }
    // Bought pieces come through here too: once held, they are no longer premium and stay on.
    Avatar().SetChannelItem(item, _faction);
    Changed();
}

void CharacterCreation::ResetClothingItem() {
    // With nothing tried on there is nothing to undo, so callers needn't check.
    if (!_beforePreview) return;
    // Comes before Withdraw, because it reads the panel's piece and viewing time. 2.5 seconds are
    // recorded as 2500.
    _telemetry->Record<ScreenTelemetryProto>([&](auto& event) {
        event.set_open_screen_id(Id() + "/" + _premiumPanel->CurrentClothingItem().id());
        event.set_prev_screen_id(Id());
        event.set_milliseconds_on_screen(int64_t(_premiumPanel->ViewTime() * 1000));
    });
    _premiumPanel->Withdraw();
    // Emptying _beforePreview also lets a waiting DrawAnew go on.
    Avatar().SetChannelItem(*std::exchange(_beforePreview, nullptr), _faction);
}

void CharacterCreation::BodyShapeSelected(int index) {
    _bodyShape = index;
    if (size_t(index) == _bodyShapes->size()) {
        // Opening the sliders changes nothing yet; Changed comes with the first move.
        _bodyShapePanel->Open(Avatar());
        RefreshMarks();
        return;
    }
    Avatar().SetBodyShape(std::next(_bodyShapes->begin(), index)->second);
    Changed();
}

void CharacterCreation::Randomize() {
    ResetClothingItem();
    for (size_t page = 0; page < _items.size(); ++page) _pages[page]->RandomItem();
    BodyShapeSelected(OrvRandom::Range(0, int(_bodyShapes->size())));
    // The redraw that a listed shape has just started waits 0.2 seconds, so it already shows these
    // colours.
    Avatar().SetAllSkinColor(OrvRandom::Range(0.f, 1.f));
    Avatar().SetHairColor(OrvRandom::Range(0.f, 1.f));
    Avatar().SetEyeColor(OrvRandom::Range(0.f, 1.f));
    InitializeColorPickers();
}

void CharacterCreation::Changed() {
    _unsaved = true;
    RefreshMarks();
    // The new task takes the place of the earlier one, so the pause in DrawAnew counts from the
    // last change.
    _drawing = DrawAnew();
}

// Not while a slider moves, nor with what is only tried on.
Task<> CharacterCreation::DrawAnew() {
    co_await Seconds(0.2f);
    co_await Until([this] { return !_beforePreview; });
    DrawPieces();
    // DrawPieces works out _bodyShape anew: moved sliders may have left a listed shape or arrived
    // at one.
    RefreshMarks();
}

// --- Leaving

void CharacterCreation::ConfirmClose() {
    ResetClothingItem();
    if (_unsaved)
        _confirmPanel->Ask("Keep your new look?", true);
    else
        GoBack();
}

void CharacterCreation::ConfirmSave() {
    ResetClothingItem();
    _confirmPanel->Ask("Keep this look?", false);
}

Task<> CharacterCreation::Save() {
    ResetClothingItem();  // tried on while the question stood there
    // Copied once, so what is sent and what SetAvatarSignal carries are the same look.
    const auto look = Avatar().tempProto();
    auto& all = Host().GetOrAdd<CanvasGroup>();
    all.SetInteractable(false);  // what changes now would be lost
    _confirmPanel->Rest(true);
    const auto send = [&players = *_playerApi, look] { return players.SetAvatar(look); };
    const auto reply = co_await _choices->Send("look", send);
    all.SetInteractable(true);
    _confirmPanel->Rest(false);
    // _unsaved stays as it was, so closing after a failed save still asks about changes.
    if (!reply.Success()) {
        _confirmPanel->Slide(false);
        co_return;  // the player has been told, and can try again
    }
    _unsaved = false;
    Fire(SetAvatarSignal{look});
    Fire(CharacterCreationSaved{});
    _confirmPanel->Slide(false);
    if (_tutorial)
        Open(kNameSelector, Choosing::FirstTime);
    else
        GoBack();
}

}  // namespace Orvex
