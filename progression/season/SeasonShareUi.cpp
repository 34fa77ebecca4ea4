/*
 * Composes a picture of the ended season from stats, standings and avatar and saves it to the
 * gallery. OnOpen starts ShowStats and ShowStandings side by side; each sets its flag when done,
 * and AllowSaving opens the save button when both are set and no visible photo is loading. The
 * toggle between world and region starts ShowStandings anew. Save paints the frame, and Tell
 * reports how it went.
 */
#include "app/localization/LocalizationManager.h"
#include "app/screens/Screen.h"
#include "app/startup/LoadingGraphic.h"
#include "avatar/CustomUiAvatar.h"
#include "engine/device/Device.h"
#include "engine/render/Image.h"
#include "engine/text/Format.h"
#include "progression/season/BetweenSeasonsUi.h"
#include "progression/season/FinalStandings.h"
#include "progression/season/StatCell.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/progression/Season.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/media/PhotoGallery.h"
#include "services/RegionMapApi.h"
#include "services/inventory/InventoryManager.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/player/PlayerProfileManager.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

// The player's season in one picture, to keep.
class SeasonShareUi : public Screen {
    void OnCreate() override;
    void OnOpen() override;

    Task<> ShowStats(std::string season);
    Task<> ShowStandings(bool isWorld);
    void AllowSaving();
    Task<> Save();
    Task<> Tell(std::string text, bool isDone);

    Slot<Button> _backButton{this, "backButton"}, _saveButton{this, "saveButton"},
        _settingsButton{this, "settingsButton"};
    Slot<ToggleGroup> _tabs{this, "tabs"};
    Slot<Toggle> _worldToggle{this, "worldToggle"}, _regionToggle{this, "regionToggle"};
    Slot<Element> _frame{this, "frame"};
    Slot<CustomUiAvatar> _avatar{this, "avatar"};
    Slot<Label> _name{this, "name"}, _season{this, "season"}, _place{this, "place"}, _notice{this, "notice"};
    Slot<FactionScore> _first{this, "first"}, _second{this, "second"}, _third{this, "third"};
    Slot<Column> _stats{this, "stats"};
    Slot<GlobalMap> _globe{this, "globe"};
    Slot<UI::UrlImageLoader> _photo{this, "photo"};
    Inject<InventoryManager> _inventoryManager;
    Inject<PhotoGallery> _gallery;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Inject<PlayerApi> _playerApi;
    Inject<PlayerInventoryUpdate> _inventory;
    Inject<PlayerProfileManager> _gates;
    Inject<RegionMapApi> _regions;
    Inject<SeasonUtility> _seasons;
    // Together these decide about the save button, so AllowSaving must follow every change to
    // them.
    bool _hasStats = false, _hasStandings = false, _isPhotoLoading = false;
    std::optional<bool> _saved;  // with the standings of the world, or with those of the region
    Task<> _standings, _notices;
};
static const ShownBy<SeasonShareUi> kRow{kSeasonShare, {.isBusy = true}};

void SeasonShareUi::OnCreate() {
    OnTap(_backButton, &SeasonShareUi::GoBack);
    OnTap(_saveButton, &SeasonShareUi::Save);
    OnTap(_settingsButton, [this] { Scope().Get<Device>().OpenAppSettings(); });
    _notice->Hide();
    _settingsButton->Hide();
    // Set without a notification, as OnOpen starts the first ShowStandings itself.
    _worldToggle->SetOnWithoutNotify(true);
    // Without a region there is nothing to switch to, and the world stays.
    _regionToggle->Show(!_inventory->Held().Get<Inventory::PlayerStatsProto>().region_id().empty());
    _photo->Loading.Add(*this, [this](bool isLoading) {
        _isPhotoLoading = isLoading;
        AllowSaving();
    });
    _worldToggle->Changed.Add(*this, [this](bool isOn) {
        // The earlier run may still be waiting; left alone, its late answer could overwrite the
        // newer standings.
        _standings.Stop();
        _standings = ShowStandings(isOn);
    });
}

void SeasonShareUi::OnOpen() {
    const auto& season = _seasons->Ended();
    _name->SetText(
        _texts->Format("{0} in the {1}", _playerApi->Player().nickname(), _texts->Text(season.title())));
    _season->SetText(SeasonSummary(*_texts, season));
    _avatar->SetAvatar(_inventoryManager->Avatar(), _playerApi->PlayerFaction());
    ShowStats(season.id());
    _standings = ShowStandings(_worldToggle->IsOn());
}

// Asks again every three seconds until an answer succeeds, so saving stays blocked while there is
// none. The season id is taken by value because a coroutine can outlive the caller's string.
Task<> SeasonShareUi::ShowStats(std::string season) {
    constexpr size_t kMost = 3;
    constexpr float kPause = 3;
    auto reply = co_await _playerApi->GetPlayerSeasonStats(season);
    while (!reply.Success()) {
        co_await Seconds(kPause);
        reply = co_await _playerApi->GetPlayerSeasonStats(season);
    }
    const auto results = StatCell::Of(*reply, _gates->IsOpen(Gate::ExplorerPoints));
    _stats->Show<StatCell>(std::min(results.size(), kMost),
                           [&](StatCell& cell, size_t i) { cell.Show(results[i]); });
    _hasStats = true;
    AllowSaving();
}

Task<> SeasonShareUi::ShowStandings(bool isWorld) {
    // Taken back before the first await, so that no picture is saved with the new place and the
    // old scores.
    _hasStandings = false;
    AllowSaving();
    const std::string season = _seasons->Ended().id();
    const std::string home = isWorld ? "" : _inventory->Held().Get<Inventory::PlayerStatsProto>().region_id();
    const auto where = isWorld ? LeaderboardRankingType::Global : LeaderboardRankingType::Local;
    RegionMapApi::Region region;
    // The world needs no lookup: region stays empty, so the photo gets no address and the place
    // its general name.
    if (!isWorld) region = co_await _regions->GetRegionById(home);
    _globe->Host().SetActive(isWorld);
    _photo->ShowImage(region ? region->chat_poi_image_url() : "");
    _place->SetText(region ? region->chat_poi_name() : _texts->Text("The whole world"));
    // Returns even without an answer once its patience runs out, so saving is not blocked for
    // good.
    const Standings standings = co_await FinalStandings(*this, where, home, season);
    FactionScore* const scores[] = {_first.Get(), _second.Get(), _third.Get()};
    for (size_t i = 0; i < std::size(scores); ++i)
        scores[i]->Show(standings.places[i].faction, standings.places[i].score);
    _hasStandings = true;
    AllowSaving();
}

void SeasonShareUi::AllowSaving() {
    // A photo still loading counts only while its element is active.
    const bool lacksPhoto = _isPhotoLoading && _photo->Host().Active();
    _saveButton->SetInteractable(_hasStats && _hasStandings && !lacksPhoto);
}

// Each picture once, however often the player asks for it.
Task<> SeasonShareUi::Save() {
    const bool isWorld = _worldToggle->IsOn();
    // _saved is empty at first, which differs from both true and false, so the first tap paints. A
    // second tap with the same toggle skips to the message.
    if (_saved != isWorld) {
        co_await EndOfFrame();
        const Image picture = PaintPicture(_frame->Transform(), 1024, 1024);
        const std::string name = Format("VarsaFwStats{0:MMddyyyyHHmmss}.png", DateTime::Now());
        if (!_gallery->Save(picture, "VARSA Frontier Wardens", name)) {
            _notices =
                Tell(_texts->Text("The picture could not be saved. Perhaps the game needs your permission."),
                     false);
            // _saved is untouched, so the next tap tries again.
            co_return;
        }
        _saved = isWorld;
    }
    _notices = Tell(_texts->Text("It is among your pictures now."), true);
}

// Good news stays for one second and fades in a quarter; bad news stays for three, fades in one
// and shows the button to the app's settings, where a permission can be given.
Task<> SeasonShareUi::Tell(std::string text, bool isDone) {
    _settingsButton->Show(!isDone);
    _notice->SetStyle(isDone ? "small center" : "small center lacks");
    _notice->SetText(text);
    _notice->Show();
    // An earlier Fade may have left the label at 0.
    _notice->SetAlpha(1);
    co_await Seconds(isDone ? 1 : 3);
    co_await Fade(*_notice, 0, isDone ? 0.25f : 1);
    _notice->Hide();
}

}  // namespace Orvex
