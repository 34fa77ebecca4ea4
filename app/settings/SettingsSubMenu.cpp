/*
 * Holds the pages that slide in over the settings: the licences and the kinds of notifications.
 * The notifications page works on a list of refused kinds, so a switch that is on means its kind
 * is absent from that list. Each change sends the whole list, and a refusal by the server puts
 * list and switch back.
 */
#include "app/settings/SettingsSubMenu.h"

#include "app/screens/UiGenericConfirmation.h"
#include "engine/device/Files.h"
#include "protocol/platform/Notifications.pb.h"
#include "protocol/social/PlayerNotificationSettings.pb.h"
#include "services/Choices.h"
#include "services/social/SocialApi.h"

namespace Orvex {

static const ShownBy<SettingsLicensing> kLicensing{"Settings/Licensing"};
static const ShownBy<SettingsNotificationsSubMenu> kNotifications{"Settings/Notifications"};

static constexpr struct {
    // The id is what the server stores as refused, the name is the text on the switch.
    const char *id, *name;
} kListings[] = {
    {"harvest", "Harvests are ready"},
    {"settlements", "News from settlements"},
    {"quests", "Quests and letters"},
    {"friends", "Friends"},
    {"trades", "Trades"},
    {"fabled_harvest", "Invitations to events"},
    {"season", "Seasons begin or end"},
};

void SettingsSubMenu::OnCreate() {
    OnTap(_backButton, &SettingsSubMenu::GoBack);
    RectTransform& rect = *Host().AsRect();
    // Starts one reference width to the right and moves to 0 within half a second.
    rect.SetAnchoredPosition({Canvas::kReference.x, 0});
    MoveAnchored(*Host().Get<Element>(), {0, 0}, 0.5f).SetEase(Ease::OutSine);
}

void SettingsLicensing::OnCreate() {
    SettingsSubMenu::OnCreate();
    // A file that can't be read leaves the text empty.
    _text->SetText(Files::Read(_files->Shipped() / "licenses.txt").value_or(""));
}

void SettingsNotificationsSubMenu::OnCreate() {
    SettingsSubMenu::OnCreate();
    Load();
}

Task<> SettingsNotificationsSubMenu::Load() {
    // What the server says may be older.
    const auto* onItsWay = _choices->OnItsWay<Refused>("notifications");
    // Copied before the wait below, as the pointer may not hold once other choices are sent or
    // answered.
    const auto chosen = onItsWay ? std::optional(*onItsWay) : std::nullopt;
    const auto settings = co_await _social->GetPlayerNotificationSettings();
    if (!settings.Success()) co_return GoBack();
    const auto& known = settings->opt_out_categories();
    // Takes over kinds without a switch too; they have to go back with each later list, or the
    // server would lose them.
    _refused = chosen ? *chosen : Refused(known.begin(), known.end());
    _listings->Show<Toggle>(std::size(kListings), [this](Toggle& toggle, size_t index) {
        const auto& [id, name] = kListings[index];
        toggle.Host().SetName(id);
        toggle.SetTextKey(name);
        toggle.SetOnWithoutNotify(!std::ranges::count(_refused, id));
        toggle.Changed.Add(*this, [this, id = id, &toggle](bool on) { Refuse(id, !on, toggle); });
    });
}

Task<> SettingsNotificationsSubMenu::Refuse(std::string category, bool refused, Toggle& toggle) {
    const auto before = _refused;
    // Removed first in both cases, so a kind that is refused twice stands in the list just once.
    std::erase(_refused, category);
    if (refused) _refused.push_back(category);
    const auto send = [&social = *_social, all = _refused] {
        return social.OptOutPushNotificationCategory(all);
    };
    const auto reply = co_await _choices->Send("notifications", send, _refused);
    if (reply || reply.IsLost()) co_return;  // or a later choice counts
    _refused = before;
    // Switching a kind off calls this with refused as true; when that fails, true puts the switch
    // back on.
    toggle.SetOnWithoutNotify(refused);
    Fire(GenericConfirmationSignal{.DescriptionText = "The server could not do that. Please try again."});
}

}  // namespace Orvex
