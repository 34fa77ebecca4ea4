#pragma once

#include "app/localization/LocalizationManager.h"
#include "app/screens/Screen.h"
#include "app/widgets/Carousel.h"
#include "app/widgets/ListFace.h"
#include "economy/EconomySignals.h"
#include "economy/cards/CardView.h"
#include "protocol/inventory/Resource.pb.h"
#include "rpc/ApiResponse.h"

namespace Orvex {

class Deals;
class IInventoryManager;
class PlayerInventoryUpdate;
struct Good;

// What is said of one thing and can be done with it, in the player's language.
struct Exhibit {
    struct Fact {
        std::string icon, text;
    };
    std::string title, text;
    std::vector<Fact> facts;        // short, beside each other
    std::vector<Fact> contents;     // a line each
    Resource::CurrencyProto price;  // for one
    int most = 1;                   // more than one: the player chooses how many
    std::string action;             // "Craft {0}"; without one there is nothing to do
    std::string notice;             // why that can't be done now
    bool isOnlyTold = false;        // the notice: it can be done
    std::string side;               // "Salvage"
    std::string sideWarning;        // what the player is asked then
    std::string warning;            // the player is asked, with this, before it is done
    bool isTimed = false;           // tells how long something lasts
};

// The things that a showcase holds, each known by an id of its own.
class Exhibition : public Component {
public:
    virtual std::string Title() const = 0;
    // Whatever must be had before anything can be shown; false when it could not be had.
    virtual Task<bool> Prepare(const Showing&) { co_return true; }
    // What there is now, in order, beside the one that is looked for.
    virtual std::vector<std::string> Gather(const std::string& id) = 0;
    // Where that one stands; behind the last when it doesn't.
    virtual size_t PlaceOf(const std::vector<std::string>& ids, const std::string& id) const {
        return size_t(std::ranges::find(ids, id) - ids.begin());
    }
    // The one to look at when the last one is gone; it stood at `place`.
    virtual size_t Next(const std::vector<std::string>& ids, size_t place) const {
        return std::min(place, ids.size() - 1);
    }
    virtual void Fill(CardView& view, const std::string& id) = 0;
    virtual Exhibit Tell(const std::string& id) = 0;
    // Its card, which a tap on it tells all about; empty for what is none.
    virtual std::string CardOf(const std::string& /*id*/) const { return ""; }
    virtual Task<BasePlatformApiResponse> Act(const std::string& id, int amount) = 0;
    virtual Task<BasePlatformApiResponse> ActAside(const std::string& id) { return Act(id, 1); }
    // What the player reads when the server refuses.
    virtual std::string Refusal(const BasePlatformApiResponse& reply) const {
        return std::string(reply.ResultName());
    }
    // What the player reads when it is done, before the screen closes; empty: it stays.
    virtual std::string Farewell() const { return ""; }
    // The first one grows out of what the player has tapped, and goes back there.
    struct ZoomSounds {
        const char *in = "gn_carousel_card_zoom_in", *out = "gn_carousel_card_zoom_out";
    };
    virtual ZoomSounds Sounds() const { return {}; }
    // What is explained when the player has come, and when something has worked, before it goes on.
    virtual Task<> Introduce() { co_return; }
    virtual Task<> Explain(std::string /*id*/) { co_return; }

protected:
    std::string Text(std::string_view key) const { return _texts->Text(key); }
    Inject<PlatformAPI::LocalizationManager> _texts;
};

class FactRow : public Component {
public:
    Slot<Picture> icon{this, "icon"};
    Slot<Label> text{this, "text"};
};

// Things side by side, large, and under the one in the middle what it is, costs and does. Every screen that
// looks at cards or offers one by one is a row:
//   static const ExhibitedIn<CraftCards> kRow{kCraftCards};
class Showcase : public ScreenFor<Showing> {
public:
    using Make = Exhibition& (*)(Node&);
    static std::map<std::string, Make>& Exhibitions();

    void OnCreate() override;
    void OnOpen(const Showing& at) override { Load(at); }
    void OnReturn() override;
    void OnEnable() override;
    // Not while the server works.
    void OnBackKey() override;
    // What stands in the middle; null when nothing does.
    CardView* Middle() const;
    Button& ActionButton() const { return *_actionButton; }

private:
    Task<> Load(Showing at);
    void Refresh();
    void Show(std::vector<std::string> ids, size_t current);
    void Look(int i);
    void Tell();
    Task<> TellAfterDeal();
    void TellPrice(const Good* missing);
    Task<> Act();
    Task<> ActAside();
    Task<bool> Await(std::string id, Task<BasePlatformApiResponse> deal);
    void GetResources();
    const std::string& Current() const { return _ids[size_t(_carousel->Current())]; }

    Slot<Button> _backButton{this, "backButton"}, _actionButton{this, "actionButton"},
        _sideButton{this, "sideButton"}, _lessButton{this, "lessButton"}, _moreButton{this, "moreButton"},
        _getButton{this, "getButton"};
    Slot<Label> _screenTitle{this, "screenTitle"}, _title{this, "title"}, _text{this, "text"},
        _notice{this, "notice"}, _gold{this, "gold"}, _research{this, "research"};
    Slot<Grid> _contents{this, "contents"};
    Slot<Row> _facts{this, "facts"}, _price{this, "price"};
    Slot<Carousel> _carousel{this, "carousel"};
    Slot<Node> _things{this, "things"};
    Slot<ListFace> _face{this, "face"};
    Inject<Deals> _deals;
    Inject<IInventoryManager> _inventoryManager;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Exhibition* _exhibition = nullptr;
    std::vector<std::string> _ids;
    Exhibit _exhibit;     // the one in the middle
    std::string _answer;  // what became of the last deal
    int _amount = 0;      // 0: as many as can be had
    bool _acting = false;
    Task<> _waiting;
};

template <class T>
struct ExhibitedIn : ShownBy<Showcase> {
    explicit ExhibitedIn(ScreenId<Showing> id, const ScreenRow& row = {}) : ShownBy(id, row) {
        Showcase::Exhibitions()[id] = [](Node& node) -> Exhibition& { return node.Add<T>(); };
    }
};

}  // namespace Orvex
