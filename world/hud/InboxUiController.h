#pragma once

#include "app/screens/Screen.h"
#include "app/widgets/UrlImageLoader.h"
#include "world/hud/InboxList.h"

namespace Engine {
class Device;
}

namespace Orvex {

class HarvestApi;

// The player's letters and the news. One of them is open, with what came with it, and leads to the next. From
// the journal, which has its own list, it opens with the id of one.
class InboxUiController : public ScreenFor<std::string> {
public:
    void OnCreate() override;
    void OnOpen(const std::string& id) override;
    void OnReturn() override {}
    void OnBackKey() override;

private:
    bool IsFromJournal() const { return !_openedWithId.empty(); }
    void Gather();
    void Read(size_t index);
    void Step(int by);
    void ShowRewards(const InboxItem& item);
    Task<> MarkAsRead();
    Task<> Claim();
    void FollowLink();
    Task<> Delete();

    Slot<InboxList> _list{this, "list"};
    Slot<Label> _title{this, "title"}, _date{this, "date"}, _sender{this, "sender"}, _text{this, "text"},
        _notice{this, "notice"};
    Slot<Element> _letter{this, "letter"};
    Slot<Row> _rewards{this, "rewards"};
    Slot<UI::UrlImageLoader> _picture{this, "picture"};
    Slot<Picture> _seal{this, "seal"}, _rank{this, "rank"};
    Slot<Button> _closeButton{this, "closeButton"}, _backButton{this, "backButton"},
        _prevButton{this, "prevButton"}, _nextButton{this, "nextButton"}, _claimButton{this, "claimButton"},
        _deleteButton{this, "deleteButton"}, _linkButton{this, "linkButton"};
    Inject<Engine::Device> _device;
    Inject<HarvestApi> _harvest;
    Inject<Inbox> _inbox;
    std::vector<InboxItem> _items;  // the newest first
    size_t _current = 0;
    std::string _openedWithId;
};

}  // namespace Orvex
