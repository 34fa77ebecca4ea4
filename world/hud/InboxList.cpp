/*
 * Shows the letters and posts that Inbox holds in two columns, new ones above and read ones below.
 * Refresh runs on enabling, on each InventoryApiUpdatedSignal and around a fetch or a delete; it
 * asks Inbox for the items afresh and hands them to Fill, which has a row show each one and binds
 * its two buttons. Load keeps the outcome of the fetch in _hasNews, which matters only to the face
 * that stands in while there are no items at all.
 */
#include "world/hud/InboxList.h"

#include "app/localization/LocalizationManager.h"
#include "engine/core/FrameLoop.h"
#include "engine/text/Format.h"
#include "protocol/inventory/Loot.pb.h"
#include "runtime/text/IconText.h"
#include "services/inventory/HarvestApi.h"
#include "services/inventory/InventorySignals.h"
#include "services/inventory/LootPackage.h"

namespace Orvex {

static std::string DateOf(int64_t seconds) {
    const DateTime date{std::chrono::seconds(seconds)};
    const std::string shown = Format("{0:d}", date);
    // Both are compared as formatted days, so the hour plays no part.
    return shown == Format("{0:d}", DateTime::Now()) ? "Today" : shown;
}

// What comes with it says more than an envelope.
static std::string IconOf(Container& scope, const InboxItem& item, const Letter& letter) {
    const auto* loot = scope.Get<HarvestApi>().FindLootPackage(item.LootPackage());
    if (!letter.icon.empty()) return letter.icon;
    if (!loot) return item.IsNew() ? "mail" : "mailOpen";
    const auto& money = loot->currencies();
    const bool hasGoods = money.brick() || money.lumber() || money.ore() || money.wool() || money.grain();
    const bool hasCards = !Loot::CardIds(*loot).empty();
    // Cards beside anything else make a gift, cards alone show as cards. Without cards, goods come
    // before gold: ore with gold gives "crate", gold alone "coin", and research alone "gift".
    if (hasCards) return hasGoods || money.gold() || money.research() ? "gift" : "cards";
    return hasGoods ? "crate" : money.gold() ? "coin" : "gift";
}

void InboxRow::Show(const InboxItem& item, const Letter& letter) {
    const auto& texts = Scope().Get<PlatformAPI::LocalizationManager>();
    const bool isDeleted = item.status == Event::DELETED;
    openButton->SetInteractable(!isDeleted);
    if (isDeleted) {
        openButton->SetIcon("trash");
        openButton->SetTextKey("Deleted");
        openButton->SetReach(0);
        deleteButton->Hide();
        return;
    }
    std::string below = item.Timestamp() > 0 ? texts.Text(DateOf(item.Timestamp())) : "";
    std::string about = item.post ? item.post->short_description() : "";
    if (about.empty() && !item.LootPackage().empty())
        about = item.IsNew() ? "Claim your reward!" : "You have claimed this reward.";
    if (!about.empty()) below += (below.empty() ? "" : " · ") + texts.Text(about);
    openButton->SetStyle(item.IsNew() ? "button item picked" : "button item muted");
    openButton->SetIcon(IconOf(Scope(), item, letter));
    const std::string& title = item.post && !item.post->name().empty() ? item.post->name() : letter.subject;
    const std::string rank = letter.rank ? " " + IconText("rank" + std::to_string(letter.rank)) : "";
    openButton->SetText("<b>" + title + "</b>" + rank +
                        (below.empty() ? "" : "\n<size=80%>" + below + "</size>"));
    openButton->SetAlign(TextAlign::Start);
    openButton->SetReach(item.IsNew() ? 0 : 140);
    deleteButton->Show(!item.IsNew());
}

void InboxList::OnCreate() { Load(); }
void InboxList::OnEnable() {
    On<InventoryApiUpdatedSignal>(&InboxList::Refresh);
    Refresh();
}
Task<> InboxList::Load() {
    // A retry starts from unknown again, so an empty list shows loading in place of the earlier
    // failure.
    _hasNews.reset();
    Refresh();
    _hasNews = co_await _inbox->Fetch();
    Refresh();
}

void InboxList::Refresh() {
    std::vector<InboxItem> items = _inbox->Items(_withLevels, _leaving);
    // Stable, so both parts keep the order in which Inbox gave them. done spans the items that are
    // not new; they are copied out before erase drops them.
    const auto done = std::ranges::stable_partition(items, &InboxItem::IsNew);
    const std::vector<InboxItem> archived(done.begin(), done.end());
    items.erase(done.begin(), done.end());
    const bool isEmpty = items.empty() && archived.empty();
    _newTitle->Show(!isEmpty);
    _noNew->Show(items.empty() && !isEmpty);
    _readTitle->Show(!archived.empty());
    Fill(*_new, items);
    Fill(*_archive, archived);
    if (!isEmpty)
        _face->Hide();
    else if (!_hasNews)
        _face->ShowLoading();
    else if (!*_hasNews)
        _face->ShowFailed([this] { Load(); });
    else
        _face->ShowEmpty("mail", "No letters yet", "News and gifts will arrive here.");
}

// It says so for a while, whatever becomes of the call.
Task<> InboxList::Delete(InboxItem item) {
    // Taken now, since item is moved from before the id is needed again.
    const std::string id = item.Id();
    _leaving.insert(id);
    _inbox->Delete(std::move(item));
    // The click that led here runs in a handler that Refresh clears through Fill, so the refresh
    // waits a frame for that handler to return.
    co_await NextFrame();
    Refresh();
    co_await RealSeconds(2);
    _leaving.erase(id);
    Refresh();
}

void InboxList::Fill(Column& list, const std::vector<InboxItem>& items) {
    list.Show<InboxRow>(items.size(), [&](InboxRow& row, size_t i) {
        const InboxItem& item = items[i];
        row.Show(item, _inbox->Read(item));
        _inbox->MarkAsSeen(item);
        // Without this, a row that is filled again would also run the handler of its earlier item.
        row.openButton->Clicked.Clear();
        // The items belong to Refresh and end with it, so the handlers hold copies.
        row.openButton->Clicked.Add(*this, [this, id = item.Id()] { Selected.Run(id); });
        row.deleteButton->Clicked.Clear();
        row.deleteButton->Clicked.Add(*this, [this, item] { Delete(item); });
    });
}

}  // namespace Orvex
