/*
 * Takes the place of the libraries for marketing, attribution and push messages and turns the
 * calls to them into lines of text. Four inner classes implement the interfaces that Install puts
 * into the game's scope. Three of them hold a reference to their owner and report to its Note,
 * which passes a line to the game's log, to the phone's log and to the list of calls. The fourth
 * is that phone's log, which hands lines on to the game once it listens.
 */
#include "standins/ClientLibraries.h"

#include "engine/core/Log.h"
#include "engine/text/Format.h"
#include "platform/plugin/NativeLog.h"

namespace Orvex::StandIns {

using namespace Marketing;

// The invariant culture keeps the lines the same on every machine: 1.5 doesn't become "1,5" where
// a comma is usual.
static std::string Text(const PropertyValue& value) {
    return std::visit([](const auto& known) { return FormatValue(known, {}, Culture::Invariant()); }, value);
}

class ClientLibraries::Pellora : public IPelloraSdk {
public:
    explicit Pellora(ClientLibraries& libraries) : _libraries(libraries) {}
    void SetEnabled(bool isEnabled) override { Note(isEnabled ? "on" : "off"); }
    void WipeData() override { Note("wipe"); }
    void ChangeUser(const std::string& userId) override { Note("user " + userId); }
    // One line for the whole event: the name "win" with a property "level" of 3 gives "Pellora:
    // win level=3".
    void LogCustomEvent(const std::string& name, const Properties& properties) override {
        std::string text = name;
        for (const auto& [key, value] : properties) text += " " + key + "=" + Text(value);
        Note(text);
    }
    void SetCustomUserAttribute(const std::string& key, const PropertyValue& value) override {
        Note(key + "=" + Text(value));
    }
    // The line tells that a token came, but not which one.
    void RegisterPushMessages(const std::string&) override { Note("push token"); }
    void SetPushSubscription(PelloraNotificationSubscriptionType type) override {
        Note("push " + EnumText(type));
    }
    void SetEmailSubscription(PelloraNotificationSubscriptionType type) override {
        Note("email " + EnumText(type));
    }
    void FlushData() override { Note("flush"); }

private:
    void Note(const std::string& call) { _libraries.Note("Pellora: " + call); }
    ClientLibraries& _libraries;
};

class ClientLibraries::Attribution : public IAttributionSdk {
public:
    explicit Attribution(ClientLibraries& libraries) : _libraries(libraries) {}
    void Start(const UAConfig& config) override {
        Note("start in " + EnumText(config.Environment));
        // Run within Start, so a handler that wants the id has to be added before Start is called.
        // The id is the same in each run.
        AdIdRetrieved.Run("00000000-0000-4000-8000-000000000001");
    }
    void SetEnabled(bool isEnabled) override { Note(isEnabled ? "on" : "off"); }
    void AddSessionCallbackParameter(const std::string& key, const std::string& value) override {
        Note(key + "=" + value);
    }
    void OnPause() override { Note("pause"); }
    void OnResume() override { Note("resume"); }

private:
    void Note(const std::string& call) { _libraries.Note("Attribution: " + call); }
    ClientLibraries& _libraries;
};

class ClientLibraries::Push : public IPushMessaging {
public:
    explicit Push(ClientLibraries& libraries) : _libraries(libraries) {}
    Task<std::string> GetToken() override {
        _libraries.Note("Push: get token");
        co_return Token();
    }
    void DeleteToken() override {
        // The next token takes effect at once, without a call to GetToken. Numbers come from one
        // counter for all instances: with two phones at 1 and 2, deleting the first one's token
        // gives it 3, so no two share a token.
        _token = ++_tokens;
        _libraries.Note("Push: delete token");
    }

    std::string Token() const { return "push-token-" + std::to_string(_token); }

private:
    ClientLibraries& _libraries;
    static inline int _tokens = 0;  // of all phones
    int _token = ++_tokens;
};

// What the libraries write into the phone's own log, once the game listens to that.
class ClientLibraries::PhoneLog : public Corvane::Platform::NativeUtil::IPlatformLogHandler {
public:
    void Start(Receiver receiver) override { _receiver = std::move(receiver); }
    void SetDefaultMaxLogLevel(std::string_view level) override { _default = level; }
    void SetChannelMaxLogLevel(std::string_view channel, std::string_view level) override {
        // Levels for other channels are ignored, as all lines from here go out under this one.
        if (channel == kChannel) _channel = level;
    }
    void Write(const std::string& line) const {
        // The channel's own level goes before the default, whichever was set last. With the
        // default at "WARNING" and the channel at "INFO", lines still get through.
        const std::string& level = _channel.empty() ? _default : _channel;
        // Lines go out as INFO, so the levels above that silence them. An unlisted level, such as
        // "DEBUG", lets them pass.
        const bool quiet = level == "OFF" || level == "FATAL" || level == "ERROR" || level == "WARNING";
        // Lines written before Start are dropped here and not delivered later; the list of calls
        // has them nevertheless.
        if (_receiver && !quiet) _receiver(kChannel, "INFO", line);
    }

private:
    static constexpr const char* kChannel = "libraries";
    Receiver _receiver;
    std::string _default = "INFO", _channel;
};

// The parts get a reference to an object that is still being built, which works because their
// constructors only store it.
ClientLibraries::ClientLibraries()
    : _pellora(std::make_unique<Pellora>(*this)),
      _attribution(std::make_unique<Attribution>(*this)),
      _push(std::make_unique<Push>(*this)),
      _log(std::make_unique<PhoneLog>()) {}
// Defined here, where the inner classes are complete: unique_ptr can't delete a type that is only
// declared, as in the header.
ClientLibraries::~ClientLibraries() = default;

void ClientLibraries::Install(Container& scope) {
    scope.Instance<Pellora, IPelloraSdk>(*_pellora);
    scope.Instance<Attribution, IAttributionSdk>(*_attribution);
    scope.Instance<Push, IPushMessaging>(*_push);
    scope.Instance<PhoneLog, Corvane::Platform::NativeUtil::IPlatformLogHandler>(*_log);
}

std::string ClientLibraries::PushToken() const { return _push->Token(); }

// Leaves no line in calls, since a tap comes from the player and isn't something the game told a
// library.
void ClientLibraries::TapMessage(const std::map<std::string, std::string>& data) {
    _push->MessageReceived.Run(data);
}

// The list comes last because it takes the text by move; the two logs have to read it before.
void ClientLibraries::Note(std::string call) {
    Log::Info(call);
    _log->Write(call);
    calls.push_back(std::move(call));
}

}  // namespace Orvex::StandIns
