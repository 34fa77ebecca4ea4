/*
 * Builds the shop from two sources: the layout, read once on opening, says which tabs and sections
 * there are, and StoreOffers says which offers can fill them. Load fetches offers and then calls
 * ShowTab, which rebuilds the current tab through ShowSection, NoteOf and Fill. The same ShowTab
 * runs after inventory updates and, while a timed offer is shown, on a repeating timer, so all of
 * these must stand being repeated. NoteOf leaves the next end time in _nextEnd, and that timer
 * reads it to know when to reload. Follow takes a link to its place after the first load.
 */
#include "economy/shop/IapShop.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/ScreenHistoryManager.h"
#include "app/screens/UiGenericConfirmation.h"
#include "app/widgets/PageTurner.h"
#include "economy/EconomySignals.h"
#include "economy/Goods.h"
#include "engine/core/Log.h"
#include "engine/text/Culture.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "runtime/Epoch.h"
#include "runtime/text/ReplaceText.h"
#include "services/inventory/IInventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/inventory/StoreRules.h"
#include "services/player/DailyReset.h"
#include "telemetry/OrvexTelemetry.h"

namespace Orvex {

using Npc::StoreItemProto;

static const ShownBy<IapShop> kRow{kIapShop, {.behind = Behind::Map | Behind::Objects}};

// As the server wants it; what is no colour changes nothing.
static void Paint(Graphic& part, const std::string& fill, const std::string& text) {
    if (const auto color = ParseColor(fill)) part.SetFill(*color);
    if (const auto color = ParseColor(text)) part.SetColor(*color);
}

void IapShop::OnCreate() {
    OnTap(_backButton, &IapShop::GoBack);
    constexpr float kRefreshInterval = 300;
    // Unscaled, so the reload goes on at the same pace if game time is slowed or paused.
    DelayedCall(*this, kRefreshInterval, [this] { Load(true); }).SetUnscaled().SetLoops(-1);
}

void IapShop::OnOpen(const ShopLink& link) {
    const auto screens = _history->ScreenHistory();
    // The last entry is taken to be this shop, so the one before it is where the player came from.
    // With a single entry _from stays empty.
    if (screens.size() > 1) _from = screens[screens.size() - 2];
    if (_telemetry) _telemetry->RecordShopEvent(true, _from);
    Fire(IAPScreenOpenedSignal{});
    _shown = _layout->Read();
    if (_shown.empty()) Log::Error("Dynamic Store - STORE INIT - failed iterate sections");
    _scroll->Host().GetOrAdd<PageTurner>().SetTabs(*_tabs);
    // Old toggles go first, because a toggle's child index has to equal its index in _shown;
    // Follow looks them up that way.
    _tabs->Host().DestroyChildren();
    for (size_t i = 0; i < _shown.size(); ++i) {
        auto& toggle = _tabs->Host().Create<Toggle>();
        toggle.SetStyle("tab");
        toggle.SetTextKey(_shown[i].Name);
        // The first tab is marked without a notification, as Load draws it later.
        toggle.SetOnWithoutNotify(i == 0);
        toggle.Changed.Add(*this, [this, i](bool on) {
            if (on) ShowTab(int(i));
        });
    }
    if (_offers->IsLoaded())
        _face->Hide();
    else
        _face->ShowLoading();
    _inventory->RequestInventoryAndPoiCollection();
    Follow(link.IapSkuId);
}

void IapShop::OnEnable() {
    // Prices the player can pay and offers already claimed both depend on the inventory.
    On<InventoryApiUpdatedSignal>([this] { ShowTab(_tab); });
    DelayedCall(*this, 1, [this] {
        if (!_nextEnd) return;
        // Must be read before ShowTab, which sets _nextEnd to 0 and works it out anew.
        const bool isOver = Utils::Epoch::CurrentLong() >= _nextEnd;
        ShowTab(_tab);
        if (isOver) Load(true);  // perhaps there is something new in its place
    }).SetLoops(-1);
    Fire(BackFromIAPScreenSignal{});
    if (!_shown.empty()) Load(true);  // something may have been bought
}

void IapShop::OnDestroy() {
    if (_telemetry) _telemetry->RecordShopEvent(false, _from);
    Fire(IAPScreenClosedSignal{});
}

Task<> IapShop::Load(bool refresh) {
    const bool isLoaded = co_await _offers->Load(refresh);
    // A failed refresh keeps the offers from an earlier load on screen. The failure face, with its
    // retry, comes up if there are none at all.
    if (isLoaded || _offers->IsLoaded())
        _face->Hide();
    else
        _face->ShowFailed([this] { Load(true); });
    ShowTab(_tab);
    if (isLoaded) LogSections();
}

void IapShop::LogSections() const {
    std::string text = "Dynamic Store";
    for (const JsonStoreTab& tab : _shown)
        for (const JsonStoreSection& section : tab.Sections) {
            // An item is ok if the section offers it, gate if the store knows it but the section
            // leaves it out, and missing if the store doesn't know it.
            const auto offers = _offers->OffersOf(section);
            text += "\n'" + section.Headline.Text + "' v: " + section.Version;
            for (const JsonStoreSectionItem& item : section.Items) {
                const bool isShown = std::ranges::any_of(
                    offers, [&](const StoreOffers::Offer& offer) { return offer.item->id() == item.Id; });
                text += (isShown                  ? "\n (ok) "
                         : _offers->Find(item.Id) ? "\n (gate) "
                                                  : "\n (missing) ") +
                        item.Id;
            }
        }
    Log::Info(text);
}

// To the tab and the section that it names, and to the item.
Task<> IapShop::Follow(std::string link) {
    co_await Load(false);
    if (_shown.empty() || link.empty()) co_return;
    // "General:Totems" gives the tab "general" and the section "totems". Without a colon, find
    // returns npos and npos + 1 wraps to 0, so the whole link serves as both tab and section name.
    const std::string tabName = ToLower(link.substr(0, link.find(':')));
    const std::string rest = link.substr(std::min(link.find(':') + 1, link.size()));
    const std::string sectionId = ToLower(rest.substr(0, rest.find(':')));
    int tab = 0, section = -1;
    for (int i = 0; i < int(_shown.size()); ++i) {
        if (ToLower(_shown[size_t(i)].Name) == tabName) tab = i;
        const auto& sections = _shown[size_t(i)].Sections;
        for (int j = 0; j < int(sections.size()) && section < 0; ++j) {
            // An item is compared with the whole link, case included, unlike tab and section
            // names.
            const bool hasItem =
                std::ranges::count(sections[size_t(j)].Items, link, &JsonStoreSectionItem::Id) > 0;
            if (hasItem || ToLower(sections[size_t(j)].DeepLinkSectionId) == sectionId) tab = i, section = j;
        }
    }
    _tabs->Host().Children()[size_t(tab)]->Get<Toggle>()->SetOn(true);
    // Called directly as well, since a toggle that is already on has no change to report.
    ShowTab(tab);
    co_await EndOfFrame();  // once all have their places
    // Section 0 stands at the top anyway, and -1 means that none was found.
    if (section > 0) _scroll->ScrollToTop(*_sections->Host().Children()[size_t(section)]->AsRect());
    if (_offers->Find(link)) Open(kIapShopDetail, {link});
    if (link == "General:Totems" && _inventory->Balances().totem() >= _gameMaster->CapLimitTotemTokens())
        RefuseTotems();
}

void IapShop::RefuseTotems() {
    // The button leaves the shop, not just the message.
    Fire(GenericConfirmationSignal{.TitleText = "You have all the totem tokens you can carry.",
                                   .OnPrimaryClick = [this] { GoBack(); },
                                   .Asker = *this});
}

void IapShop::ShowTab(int tab) {
    // The scroll position is reset on a change of tab alone; otherwise each timed redraw would
    // throw the player back.
    if (std::exchange(_tab, tab) != tab) _scroll->SetNormalizedPosition({0, 1});
    _nextEnd = 0;
    // Before the offers are loaded, or with an empty layout, the count is 0 and _shown is not
    // indexed.
    const size_t count =
        tab < int(_shown.size()) && _offers->IsLoaded() ? _shown[size_t(tab)].Sections.size() : 0;
    _sections->Show<ShopSection>(
        count, [&](ShopSection& view, size_t i) { ShowSection(view, _shown[size_t(tab)].Sections[i]); });
}

void IapShop::ShowSection(ShopSection& view, const JsonStoreSection& section) {
    const auto offers = _offers->OffersOf(section);
    // An empty section is hidden rather than left out, so that child indices still match the
    // layout's for Follow.
    view.Host().SetActive(!offers.empty() || !section.HideIfEmpty);
    view.header->SetTextKey(section.Headline.Text);
    Paint(*view.header, section.Headline.Rgba, section.Headline.FontRgba);
    const std::string note = NoteOf(section, offers);
    view.note->Show(!note.empty());
    view.note->SetText(note);
    Paint(*view.note, section.BundleBar.Rgba, section.BundleBar.FontRgba);
    const auto fill = [&](ShopRow& row, size_t i) { Fill(row, offers[i]); };
    // A section is all tiles or all rows: five offers with GridCols 3 make 5 tiles and 0 rows,
    // with GridCols 0 the reverse. Both lists are set each time, so the unused one is emptied.
    const size_t tiles = section.GridCols > 0 ? offers.size() : 0;
    view.tiles->Show(tiles > 0);
    view.tiles->Show<ShopTile>(tiles, fill);
    view.rows->Show<ShopRow>(offers.size() - tiles, fill);
}

// How long the first of the timed offers is there, else what the layout says of the section.
std::string IapShop::NoteOf(const JsonStoreSection& section, const std::vector<StoreOffers::Offer>& offers) {
    const JsonBundleBarInfo& bar = section.BundleBar;
    // Two offers for three items count as missing one, provided the layout has a text for that.
    const bool isMissingOne = offers.size() < section.Items.size() && !bar.MissingItemText.empty();
    const std::string& key = isMissingOne ? bar.MissingItemText : bar.DefaultText;
    for (const auto& offer : offers)
        if (const auto left = _offers->TimeLeft(*offer.item)) {
            const int64_t end = Utils::Epoch::CurrentLong() + *left;
            // Zero stands for no end yet. If one section gives 5000 and the next 4000, 4000 stays.
            _nextEnd = _nextEnd ? std::min(_nextEnd, end) : end;
            return _texts->FormatTime(*left);
        }
    if (key.empty()) return "";
    std::string text = _texts->Text(key);
    Utils::ReplaceAll(text, "[Hour]",
                      DailyResetText(_gameMaster->PlayerProperties().daily_stats_starting_hour()));
    return text;
}

void IapShop::Fill(ShopRow& row, const StoreOffers::Offer& offer) {
    const CardLook look = _offers->LookOf(*offer.item);
    const std::string& text = offer.item->description_loc_key();
    row.picture->SetIcon(look.picture);
    row.title->SetTextKey(look.title);
    // The localization key goes before the plain description. Not every row has this label.
    if (row.text) row.text->SetTextKey(text.empty() ? offer.item->description() : text);
    row.banner->Show(!offer.look.BannerText.empty());
    row.banner->SetText(_texts->Text(offer.look.BannerText));
    Paint(*row.banner, offer.look.BannerRgba, offer.look.BannerFontRgba);
    row.bubble->Show(offer.look.BubbleQuantity > 0);
    row.bubble->SetText("+" + std::to_string(offer.look.BubbleQuantity));

    const Charge price = ChargeOf(*offer.item);
    // An offer without a price good counts as affordable.
    const bool isEnough = !price.good || Shown(*price.good, _inventory->Balances()) >= price.amount;
    const auto next = NextPurchase(*offer.item, _inventory->Held().Get<Inventory::PurchasedItemsProto>(),
                                   _gameMaster->PlayerProperties().daily_stats_starting_hour());
    // Taken means that there is no next purchase time, or that it is still to come. This affects
    // the button of offers without a price good.
    const bool isTaken = !next || *next > Utils::Epoch::CurrentLong();
    row.buyButton->SetStyle(price.good ? isEnough ? "compact pay" : "compact pay lacks"
                            : isTaken  ? "compact"
                                       : "compact primary");
    row.buyButton->SetIcon(price.good ? price.good->icon : "");
    row.buyButton->SetText(price.good ? NumberText(price.amount)
                                      : _texts->Text(isTaken ? "Claimed" : "Free"));
    for (Button* button : {row.buyButton.Get(), row.face.Get()}) {
        // Fill can run again on the same row, and without Clear one tap would open the detail
        // screen several times. The id is copied, as the offer may be gone by the time of the tap.
        button->Clicked.Clear();
        button->Clicked.Add(*this, [this, id = offer.item->id()] { Open(kIapShopDetail, {id}); });
    }
}

}  // namespace Orvex
