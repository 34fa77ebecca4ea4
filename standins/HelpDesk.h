#pragma once

#include "app/support/IHelpDeskService.h"
#include "engine/core/Container.h"
#include "engine/ui/Widgets.h"

namespace Orvex::StandIns {

using Corvane::Crm::IssueFields;

// The help desk on this machine: articles that lie in the content, over the game. Nobody answers messages.
class HelpDesk : public Corvane::Crm::IHelpDeskService {
public:
    explicit HelpDesk(const std::filesystem::path& content);
    // For the game's scope; this outlives it.
    void Install(Container& scope);

    std::vector<std::string> calls;
    IssueFields fields;  // that came with the last page

    void Init(const Corvane::Crm::HelpDeskConfig& config) override;
    void ShowFaqs(bool enableContactUs, const IssueFields& fields) override;
    void ShowFaqSection(const std::string& id, bool enableContactUs, const IssueFields& fields) override;
    void ShowSingleFaq(const std::string& id, bool enableContactUs, const IssueFields& fields) override;
    void ShowConversation() override { calls.emplace_back("conversation"); }
    void Login(const Corvane::Crm::HelpDeskUser& user) override {
        calls.push_back("login " + user.identifier);
    }
    void Logout() override { calls.emplace_back("logout"); }
    void ClearAnonymousUser() override { calls.emplace_back("clear anonymous"); }
    void RegisterDeviceToken(const std::string&) override { calls.emplace_back("device token"); }
    void HandlePushNotifications(const std::map<std::string, std::string>&) override {
        calls.emplace_back("push");
    }
    int RequestUnreadMessagesCount(bool) override { return 0; }
    void ApplicationQuitting() override { calls.emplace_back("quit"); }

private:
    struct Article {
        std::string id, section, title, text;
    };
    void Show(std::string call, const std::function<bool(const Article&)>& fits, const IssueFields& about);

    std::vector<Article> _articles;
    Container* _scope = nullptr;
    bool _installed = false;
};

// Ends with the game, which may be left while the page is open.
struct OpenHelpDesk : Service {
    Own<Node> page;
};

// Its page: some articles, each with its text.
class HelpDeskPage : public Component {
public:
    void OnJoin() override;
    void Add(const std::string& title, const std::string& text);

    Slot<Button> closeButton{this, "closeButton"};

private:
    Slot<ScrollView> _articles{this, "articles"};
};

}  // namespace Orvex::StandIns
