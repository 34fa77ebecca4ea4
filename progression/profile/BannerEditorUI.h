#pragma once

#include "app/screens/Screen.h"
#include "avatar/banner/BannerContainer.h"
#include "progression/profile/BannerEditorBadgeUI.h"
#include "protocol/Forward.h"
#include "rpc/ApiResponse.h"

namespace Orvex {

class GameMasterTemplateUpdate;
class IStore;
class PlayerApi;
class PlayerInventoryUpdate;
class PurchaseApi;

inline constexpr ScreenId<> kBannerEditor{"BannerEditor"};

bool IsWorn(const Badge::BannerProto& banner, const std::string& achievement);
// Puts an achievement's badge on the banner, or takes it off; false when there is no room for it.
bool ToggleBadge(Badge::BannerProto& banner, const std::string& achievement);
// With the latest changes, also those that the server doesn't know yet.
Badge::BannerProto ChosenBanner(Scoped& asker);
// The banner goes as a whole. An empty response if a newer one has taken its place.
Task<BasePlatformApiResponse> SendBanner(Scoped& asker, Badge::BannerProto banner);

// A pattern, as it would hang on the player's banner.
class BannerListItemUI : public Component {
public:
    Slot<Button> button{this, "button"};
    Slot<Picture> icon{this, "icon"};
    Slot<Label> title{this, "title"}, price{this, "price"};
};

// The player's banner: a pattern, and badges of what they have achieved. Each change counts at once. A
// pattern that is for sale can be tried on first.
class BannerEditorUI : public Screen {
public:
    ~BannerEditorUI() override;
    BannerEditorUI();
    void OnCreate() override;
    void OnOpen() override;

private:
    struct Offer {
        std::shared_ptr<const Badge::BannerCustomizationProto> what;
        int price;  // 0 for what the player has
    };
    std::vector<Offer> Offers(bool isPattern) const;
    int Purchases(const std::string& item) const;  // how often the player has bought it
    const Offer* Find(const std::vector<Offer>& offers, const std::string& id) const;
    void Refresh();
    void ShowPlaces();
    void Tap(const BannerEditorBadgeUI& place, int slot);
    void Move(int from, glm::vec2 to);
    void Toggle(const std::string& achievement);
    void Say(std::string text);
    Task<> Load();
    Task<> Save();
    Task<> BuySlot();
    Task<> BuyPattern();
    Task<bool> Buy(Offer offer);

    Slot<Button> _backButton{this, "backButton"}, _buyButton{this, "buyButton"},
        _slotButton{this, "slotButton"};
    Slot<Element> _footer{this, "footer"};
    Slot<BannerContainer> _banner{this, "banner"};
    Slot<Label> _slots{this, "slots"}, _notice{this, "notice"}, _noBadges{this, "noBadges"};
    Slot<Row> _places{this, "places"};
    Slot<Grid> _patterns{this, "patterns"};
    Slot<Column> _achievements{this, "achievements"};
    Inject<BadgeSpriteMappings> _badges;
    Inject<BannerCustomizationMappings> _looks;
    Inject<GameMasterTemplateUpdate> _gameMaster;
    Inject<IStore> _store;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PurchaseApi> _purchases;
    const std::unique_ptr<Badge::BannerProto> _edited;
    std::string _triedOn;  // a pattern that isn't the player's yet
};

}  // namespace Orvex
