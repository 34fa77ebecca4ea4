#pragma once

#include <map>
#include <string>
#include <vector>

namespace Corvane::Crm {

// The game's account with the help desk.
struct HelpDeskConfig {
    std::string apiKey, domainName, androidAppId, supportNotificationChannelId;
    bool enableInAppNotification = true, enableDefaultFallbackLanguage = true, enableLogging = false;
};

struct HelpDeskUser {
    std::string identifier, email, name = {}, authToken = {};
};

// What a message to the help desk says about the player, in this order: a key, then the kind of the field
// ("sl" a line, "ml" several, "n" a number, "b" yes or no, "dd" a choice) and its values.
using IssueFields = std::vector<std::pair<std::string, std::vector<std::string>>>;

// The help desk's library. It brings its own screens, which lie over the game.
class IHelpDeskService {
public:
    virtual ~IHelpDeskService() = default;
    // Again and again does nothing.
    virtual void Init(const HelpDeskConfig& config) = 0;

    virtual void ShowFaqs(bool enableContactUs, const IssueFields& fields) = 0;
    virtual void ShowFaqSection(const std::string& sectionPublishId, bool enableContactUs,
                                const IssueFields& fields) = 0;
    virtual void ShowSingleFaq(const std::string& questionPublishId, bool enableContactUs,
                               const IssueFields& fields) = 0;
    virtual void ShowConversation() = 0;

    virtual void Login(const HelpDeskUser& user) = 0;
    virtual void Logout() = 0;
    virtual void ClearAnonymousUser() = 0;  // forgets what somebody wrote before they signed in

    // Answers to the player come as notifications to this device.
    virtual void RegisterDeviceToken(const std::string& token) = 0;
    virtual void HandlePushNotifications(const std::map<std::string, std::string>& data) = 0;
    virtual int RequestUnreadMessagesCount(bool isAsync) = 0;
    virtual void ApplicationQuitting() = 0;
};

}  // namespace Corvane::Crm
