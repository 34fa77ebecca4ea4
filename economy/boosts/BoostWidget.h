#pragma once

#include "app/widgets/FactionVisuals.h"
#include "app/widgets/UIRipple.h"
#include "economy/boosts/RunningBoosts.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

struct StaticMapEntityUpdated;
class CardApi;
class CardDeals;
class DevCardCollection;
class PlayerApi;

// "1:02", in hours and minutes or, in the last hour, in minutes and seconds.
std::string BoostTimeText(int seconds);

// What a boost does and how long it lasts. It closes by itself, and when another one opens.
class BoostInfoPanel : public Component {
public:
    void Show(const Card::CardProto& card);
    void SetTime(const std::string& text) { _time->SetText(text); }

    void OnCreate() override;
    void OnDisable() override { _life.Kill(); }

private:
    Slot<Label> _title{this, "title"}, _text{this, "text"}, _time{this, "time"};
    Slot<Picture> _picture{this, "picture"};
    Slot<Button> _closeButton{this, "closeButton"};
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Tween _life;
    static inline Ref<BoostInfoPanel> _open;
};

// One kind of boost, for the player or at a place: how long it still runs and who started it or, as long as
// it doesn't run, the way to start it.
class BoostWidget : public Component {
public:
    void Show(Modifier::ModifierType type, PlaceEntity place = nullptr);
    void Refresh();
    // Four of them fit beside the other buttons then.
    void SetNarrow(bool isNarrow) {
        _face->Transform().SetWidth(isNarrow ? 208 : 240);
        _mark->Transform().SetSize(glm::vec2(isNarrow ? 44 : 64));
    }

    void OnCreate() override;
    void OnEnable() override;

private:
    void Tick();
    void Use();
    void OnActivity(const BoostActivitySignal& signal);
    void OnPlace(const StaticMapEntityUpdated& signal);
    Task<> LoadPlayer(std::string playerId);

    Slot<Button> _face{this, "face"}, _useButton{this, "useButton"}, _purchaseButton{this, "purchaseButton"};
    Slot<Picture> _mark{this, "mark"};
    Slot<ProgressBar> _fill{this, "fill"};
    Slot<Label> _time{this, "time"}, _userName{this, "userName"};
    Slot<UI::FactionImage> _userFaction{this, "userFaction"};
    Slot<BoostInfoPanel> _info{this, "info"};
    Slot<UIRipple> _ripple{this, "ripple"};
    Inject<CardApi> _cards;
    Inject<CardDeals> _cardDeals;
    Inject<DevCardCollection> _collection;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<RunningBoosts> _boosts;
    const Card::CardProto* _card = nullptr;
    Modifier::ModifierType _type{};
    PlaceEntity _place;
    std::string _starter;
    double _lastRipple = -1;
    int _left = 0;
};

}  // namespace Orvex
