/*
 * Plays the phone around the game: it answers requests that come by name, about permissions,
 * contacts, settings, text messages and the clipboard, and shows a dialog where the player has to
 * decide. ReceiveMessage starts a coroutine that finds the request in a table, waits while the
 * settings are open, runs the table's function and sends its JSON back if the sender wants a
 * reply. A permission lives in two places, both written by SetAllowed: the stored answers, which
 * also tell whether there has been one, and the device's set, which Allows reads. Install must
 * come before either is used, since it finds the device.
 */
#include "standins/phone/Phone.h"

#include "app/screens/Dialog.h"
#include "engine/device/Device.h"
#include "engine/device/Json.h"
#include "engine/ui/Widgets.h"
#include "social/contacts/NativeRequestService.h"
#include "social/web/NativeRequestService.h"

namespace Orvex::StandIns {

using Corvane::Platform::NativeUtil::IManagedApi;
using Corvane::Platform::NativeUtil::ProxyMessageInfo;
using nlohmann::json;

const Phone::Permission Phone::kContacts{"android.permission.READ_CONTACTS",
                                         "Allow Orvex to read your contacts?"};
const Phone::Permission Phone::kLocation{Device::kFineLocation, "Allow Orvex to see where you are?"};
const Phone::Permission Phone::kNotifications{"android.permission.POST_NOTIFICATIONS",
                                              "Allow Orvex to send you notifications?"};

namespace {

// Lies in front of the game.
class PhoneDialog : public Dialog {
public:
    void OnJoin() override {
        Dialog::OnJoin();
        Host().Get<Canvas>()->SetOrder(2000);
    }
};

class PhoneQuestion : public PhoneDialog {
public:
    // Gives true for the yes button and false for the other. An empty text hides its label, as for
    // permissions, where the title holds the whole question.
    Task<bool> Run(std::string title, std::string text, const char* yes, const char* no) {
        _title->SetTextKey(title);
        _text->Show(!text.empty());
        _text->SetText(std::move(text));
        _yesButton->SetTextKey(yes);
        _noButton->SetTextKey(no);
        co_return co_await Choice(*_yesButton, *_noButton) == &*_yesButton;
    }

private:
    Slot<Label> _title{this, "title"}, _text{this, "text"};
    Slot<Button> _yesButton{this, "phoneYesButton"}, _noButton{this, "phoneNoButton"};
};

class PhoneSettings : public PhoneDialog {
public:
    Task<> Run(Phone* phone) {
        for (const auto& [toggle, permission] : {std::pair(&*_contacts, &Phone::kContacts),
                                                 {&*_location, &Phone::kLocation},
                                                 {&*_notifications, &Phone::kNotifications}}) {
            // Set without notifying, because a change counts as an answer: merely opening the
            // settings would otherwise store one for permissions that the player was never asked
            // about.
            toggle->SetOnWithoutNotify(phone->Allows(*permission));
            // A toggle takes effect at once; the done button just closes the dialog.
            toggle->Changed.Add(*this, [=](bool on) { phone->SetAllowed(*permission, on); });
        }
        co_await Choice(*_doneButton);
    }

private:
    Slot<Toggle> _contacts{this, "phoneContacts"}, _location{this, "phoneLocation"},
        _notifications{this, "phoneNotifications"};
    Slot<Button> _doneButton{this, "phoneDoneButton"};
};

// Everything that the phone draws. While that is its settings, the game is out of sight and hears nothing.
class PhoneScreen : public Service {
public:
    PhoneScreen() { _scope.Single<TapLimiter>(); }
    // Made at the first dialog, in a scope of the phone's own inside the service's. The root is
    // declared after that scope and so goes before it.
    Node& Root() {
        if (!_root) _root = Node::MakeRoot(_scope, "phone");
        return *_root;
    }
    bool hidesGame = false;

private:
    Container _scope{Loop(), &Scope()};
    Own<Node> _root;
};

// What the game's features ask for, by name.
class ManagedApi : public Service, public IManagedApi {
public:
    explicit ManagedApi(Phone* phone) : _phone(*phone) {}
    void Start(Receiver receiver) override { _receiver = std::move(receiver); }
    void ReceiveMessage(const ProxyMessageInfo& message) override { Answer(message); }

private:
    struct Request {
        const char* name;
        Task<json> (*answer)(ManagedApi& api, json about);
    };
    static const Request kRequests[];

    // Takes the message by value: the coroutine may still wait for the player long after
    // ReceiveMessage, which has a mere reference, has returned.
    Task<> Answer(ProxyMessageInfo message);
    Task<bool> RequestPermission(const Phone::Permission& permission) {
        // A stored answer settles it, whichever way it went. After "Don't allow" the next request
        // gets false without a dialog, until the player changes it in the settings.
        if (_phone.Allows(permission) || _phone.HasAsked(permission)) co_return _phone.Allows(permission);
        const bool isAllowed = co_await AskAt<PhoneQuestion>(
            &_screen->Root(), std::string(permission.question), std::string(), "Allow", "Don't allow");
        _phone.SetAllowed(permission, isAllowed);
        co_return isAllowed;
    }
    // Whatever isn't "Notifications" counts as location, also an object that names no type.
    static const Phone::Permission& Named(const json& about) {
        return about.value("PermissionType", "") == "Notifications" ? Phone::kNotifications
                                                                    : Phone::kLocation;
    }
    static json Status(bool isGranted) { return {{"PermissionStatus", isGranted ? "Granted" : "Denied"}}; }

    Phone& _phone;
    Receiver _receiver;
    Inject<Device> _device;
    Inject<PhoneScreen> _screen;
};

const ManagedApi::Request ManagedApi::kRequests[] = {
    {"GetAndroidVersion",
     [](ManagedApi& api, json) -> Task<json> {
         co_return json{{"AndroidVersion", api._phone.androidVersion}};
     }},
    {"HasReadContactPermission",
     [](ManagedApi& api, json) -> Task<json> {
         co_return json{{"PermissionGranted", api._phone.Allows(Phone::kContacts)}};
     }},
    {"RequestReadContactPermission",
     [](ManagedApi& api, json) -> Task<json> {
         const bool isGranted = co_await api.RequestPermission(Phone::kContacts);
         co_return json{{"PermissionGranted", isGranted}};
     }},
    {"GetContactList",
     [](ManagedApi& api, json) -> Task<json> {
         // Without the permission the list is empty rather than missing, so the reply keeps its
         // form.
         co_return json{
             {"ContactList", api._phone.Allows(Phone::kContacts) ? api._phone.contacts : json::array()}};
     }},
    {"OpenAppSettings",
     [](ManagedApi& api, json) -> Task<json> {
         api._device->OpenAppSettings();
         // Set before the dialog opens and cleared after it closes. Requests that come in between
         // wait in Answer; this one is already past that wait. Its own reply goes out when the
         // player is done, so the sender can then ask for the new permissions.
         api._screen->hidesGame = true;
         co_await AskAt<PhoneSettings>(&api._screen->Root(), &api._phone);
         api._screen->hidesGame = false;
         co_return json();
     }},
    {"SendSms",
     [](ManagedApi& api, json about) -> Task<json> {
         std::string number = about.value("SmsAddress", ""), text = about.value("SmsBody", "");
         const bool isSent =
             co_await AskAt<PhoneQuestion>(&api._screen->Root(), number, text, "Send", "Cancel");
         // The text counts as sent only after "Send". The reply is the same either way, so the
         // game can't tell from it whether the player cancelled.
         if (isSent) api._phone.texts.emplace_back(number, text);
         co_return json();
     }},

    {"CopyToClipboard",
     [](ManagedApi& api, json about) -> Task<json> {
         api._device->SetClipboard(about.value("ContentToCopy", ""));
         co_return json();
     }},
    {"HasPermission",
     [](ManagedApi& api, json about) -> Task<json> { co_return Status(api._phone.Allows(Named(about))); }},
    {"RequestPermission",
     [](ManagedApi& api, json about) -> Task<json> {
         const bool isGranted = co_await api.RequestPermission(Named(about));
         co_return Status(isGranted);
     }},
};

Task<> ManagedApi::Answer(ProxyMessageInfo message) {
    // Compares the text of the names. A request that isn't in the table ends here, without a reply
    // even if the sender wants one.
    const auto* request = std::ranges::find(kRequests, message.RequestName, &Request::name);
    if (request == std::end(kRequests)) co_return;
    // Empty contents become a null value, since parsing an empty text would throw.
    json about = message.ContentsJson.empty() ? json() : json::parse(message.ContentsJson);
    co_await Until([this] { return !_screen->hidesGame; });
    const json reply = co_await request->answer(*this, std::move(about));
    // Other modes run the request just the same, but its result is dropped. The id goes back with
    // the reply, so the sender can match the two when several are on their way.
    if (message.MessageMode == "TwoWayRequest")
        _receiver({"Response", message.RequestName, message.RequestId, reply.dump()});
}

}  // namespace

Phone::Phone(const std::filesystem::path& content, std::filesystem::path file)
    : contacts(LoadJson(content / "contacts.json")), _answers(std::move(file)) {}

void Phone::Install(Container& scope) {
    _device = &scope.Get<Device>();
    // What was allowed in an earlier run is put back into the device's set, from which Allows
    // answers.
    for (const Permission* known : {&kContacts, &kNotifications})
        if (_answers.GetInt(known->system)) _device->permissions.insert(known->system);
    scope.Single<PhoneScreen>();
    // One ManagedApi for each of the two ids, each with a receiver of its own. They share the
    // PhoneScreen, so settings opened through one hold back the requests to the other as well.
    for (const char* api :
         {NativeRequestService::kManagedApi, SocialWebview::NativeRequestService::kManagedApi})
        scope.SingleWithId<ManagedApi, IManagedApi>(api, this);
}

bool Phone::Allows(const Permission& permission) const { return _device->HasPermission(permission.system); }

void Phone::SetAllowed(const Permission& permission, bool isAllowed) {
    // A refusal is stored too, as 0: it is the presence of the key that HasAsked looks for.
    _answers.SetInt(permission.system, isAllowed);
    _answers.Save();
    if (isAllowed)
        _device->permissions.insert(permission.system);
    else
        _device->permissions.erase(permission.system);
}

}  // namespace Orvex::StandIns
