/*
 * Shows help articles from the content on a page of its own and notes the calls it gets. The
 * articles are read once, in the constructor. Install has to come before a page is shown, because
 * Show takes the scope from it; the three kinds of request differ only in the call they note and
 * the filter they hand to Show. The open page belongs to a service in that scope and not to this
 * object.
 */
#include "standins/HelpDesk.h"

#include <nlohmann/json.hpp>

#include "engine/core/Node.h"
#include "engine/device/Json.h"
#include "runtime/media/AndroidBackButton.h"

namespace Orvex::StandIns {

HelpDesk::HelpDesk(const std::filesystem::path& content) {
    // Absent fields become empty texts, and an absent list means no articles. value returns a
    // copy, so the loop doesn't depend on the loaded document, which is gone by then.
    for (const auto& article : LoadJson(content / "support.json").value("articles", nlohmann::json::array()))
        _articles.push_back({article.value("id", ""), article.value("section", ""),
                             article.value("title", ""), article.value("text", "")});
}

void HelpDesk::Install(Container& scope) {
    _scope = &scope;
    scope.Instance<HelpDesk, Corvane::Crm::IHelpDeskService>(*this);
    scope.Single<OpenHelpDesk>();
}

void HelpDesk::Init(const Corvane::Crm::HelpDeskConfig& config) {
    // Only the first Init is noted; later ones return without a trace, even with another
    // configuration.
    if (std::exchange(_installed, true)) return;
    calls.push_back("install " + config.domainName);
}

void HelpDesk::ShowFaqs(bool, const IssueFields& about) {
    Show(
        "faqs", [](const Article&) { return true; }, about);
}
void HelpDesk::ShowFaqSection(const std::string& id, bool, const IssueFields& about) {
    // Capturing id by reference is fine, as Show uses the filter only before it returns.
    Show(
        "section " + id, [&](const Article& article) { return article.section == id; }, about);
}
void HelpDesk::ShowSingleFaq(const std::string& id, bool, const IssueFields& about) {
    Show(
        "article " + id, [&](const Article& article) { return article.id == id; }, about);
}

void HelpDesk::Show(std::string call, const std::function<bool(const Article&)>& fits,
                    const IssueFields& about) {
    calls.push_back(std::move(call));
    fields = about;
    // A reference to the service's own page: the assignment below replaces one that is still open,
    // so pages don't pile up.
    auto& open = _scope->Get<OpenHelpDesk>().page;
    open = Node::MakeRoot(*_scope, "help desk");
    auto& page = open->Create<HelpDeskPage>();
    for (const Article& article : _articles)
        if (fits(article)) page.Add(article.title, article.text);
    page.closeButton->Clicked.Add(page, [&page] { page.Host().Destroy(); });
    page.closeButton->Host().Add<AndroidBackButton>();
}

// A high order, as the page has to lie over the game's screens.
void HelpDeskPage::OnJoin() { Host().GetOrAdd<Canvas>().SetOrder(1000); }

void HelpDeskPage::Add(const std::string& title, const std::string& text) {
    for (const auto& [words, style] : {std::pair(title, "strong"), {text, ""}}) {
        auto& label = _articles->Content().Create<Label>();
        label.SetStyle(style);
        label.SetTextKey(words);
    }
}

}  // namespace Orvex::StandIns
