/*
 * Moves a card between its place and the area that the player tapped, and replaces the still
 * picture of a building with a turning model. RememberEntry has to come before Grow, which needs
 * the area, and Shrink returns only the card that Grow has brought out. The model has its own
 * state: Turn sets it up, and StopTurning restores the picture.
 */
#include "economy/cards/CardInFront.h"

#include "app/widgets/ModelPictures.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"
#include "protocol/player/Card.pb.h"
#include "runtime/media/SoundManager.h"
#include "services/inventory/CardApi.h"
#include "services/player/IPlayer.h"

namespace Orvex {

void CardInFront::RememberEntry() {
    const Control* tapped = Ui::In(Scope()).input->Selected();
    // An empty area tells Grow to leave the card as it is.
    _entry = tapped && tapped->Host().ActiveInHierarchy() ? tapped->Transform().WorldArea() : Rect();
}

Task<> CardInFront::Grow(CardView& card, const char* sound) {
    constexpr float kSeconds = 0.5f;
    // The view can be destroyed during any wait below, so it is checked again before it is used.
    const Ref<CardView> growing(card);
    if (_entry.IsEmpty()) co_return;
    card.frame->SetAlpha(0);
    // Waits until two frames in a row give the same area, with the card invisible meanwhile. The
    // first value is one that no real area should equal, so at least one frame passes.
    for (Rect place{-1}; growing && growing->Host().AsRect()->WorldArea() != place;) {  // until it stands
        place = growing->Host().AsRect()->WorldArea();
        co_await NextFrame();
    }
    if (!growing) co_return;
    growing->frame->SetAlpha(1);
    _sound->PlaySfx(sound);
    _grown = growing->CardId();
    _lifted.emplace(*growing);
    _lifted->Put(_lifted->Over(_entry));
    co_await _lifted->MoveTo({}, kSeconds, Ease::OutQuad);
    _lifted.reset();
}

void CardInFront::Shrink(CardView& card, float seconds, const char* sound) {
    // If another card is in front by now, it must not fly to an area it didn't come from.
    if (_grown.empty() || card.CardId() != _grown) return;
    _sound->PlaySfx(sound);
    if (!_lifted) _lifted.emplace(card);
    _lifted->MoveTo(_lifted->Over(_entry), seconds, Ease::InQuad);
}

static Picture& ArtOf(const CardView& card) { return *card.Host().Find("picture")->Get<Picture>(); }

void CardInFront::Turn(CardView& view, const std::string& id) {
    // Both must match: a view can be filled with another card, which needs another model.
    if (_turning.Get() == &view && _shown == view.CardId()) return;
    StopTurning();
    _turning = view;
    _shown = view.CardId();
    const Card::CardProto* card = _cards->GetCardProtoById(id);
    if (!card || card->building_id().empty()) return;
    _picture = PictureOf(*card, *_buildings, *_monuments, _playerApi->PlayerFaction());
    Picture& art = ArtOf(view);
    _model = art.Host().Create<TurningModel>();
    _model->Transform().Fill();
    // The still picture is cleared only if the model turns; otherwise it stays and the model goes.
    if (_model->Turn(_picture))
        art.SetIcon("");
    else
        _model->Host().Destroy();
}

void CardInFront::StopTurning() {
    if (!_model) return;
    _model->Host().Destroy();
    _model = nullptr;
    // Else another one stands there by now.
    if (_turning && _turning->CardId() == _shown) ArtOf(*_turning).SetIcon(_picture);
}

}  // namespace Orvex
