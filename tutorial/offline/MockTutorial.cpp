/*
 * Runs the name dialog, a generated town and a row of trading cards on one screen, with prepared
 * replies instead of a server. OnCreate builds a separate container for the player services and
 * hangs it under a child node. OnOpen shows a town and starts the naming, which goes through that
 * node; the town button brings up the next town.
 */
#include "app/screens/Screen.h"
#include "avatar/NewGame.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "services/player/PlayerApi.h"
#include "settlement/workshop/SoloSettlementPicture.h"
#include "tutorial/map/IntroTutorialNameSelectorUi.h"
#include "tutorial/offline/IntroTutorialResourceTradingCard.h"
#include "tutorial/offline/IntroTutorialSettlementGenerator.h"
#include "tutorial/offline/PreparedAnswers.h"

namespace Orvex {

// For developers: a tutorial by itself, without the server. Somebody tells their name, and there is a town
// and a table with goods. `open MockTutorial`
class MockTutorial : public Screen {
public:
    void OnCreate() override {
        // Registered here and not in the screen's own scope, so the prepared answers and the
        // PlayerApi that uses them belong to the Offline node. Once the container has been moved
        // there, answers is empty.
        auto answers = std::make_unique<Container>(Loop(), &Scope());
        answers->Single<PreparedAnswers, IActionAnswers>();
        answers->Single<OrvexRpcManager>();
        answers->Single<PlayerApi, IPlayerApi>();
        answers->Single<NewGame>();
        _offline = Host().AddChild("Offline", std::move(answers));
        OnTap(_closeButton, &MockTutorial::GoBack);
        OnTap(_townButton, &MockTutorial::ShowTown);
        // Static, so the lambda below can use it without capturing it and it outlasts this call.
        static constexpr const char* kGoods[] = {"grain", "lumber", "wool", "brick", "ore"};
        _goods->Show<IntroTutorialResourceTradingCard>(
            std::size(kGoods),
            [](IntroTutorialResourceTradingCard& card, size_t i) { card.SetResource(kGoods[i]); });
    }
    void OnOpen() override {
        ShowTown();
        _naming = AskName();
    }

private:
    PlayerApi& Player() const { return _offline->Scope().Get<PlayerApi>(); }

    Task<> AskName() {
        // The player is fetched before the dialog asks for a name.
        co_await Player().GetPlayer(true);
        // Opened at the offline node so that the dialog is given the PlayerApi from there.
        co_await AskAt<IntroTutorialNameSelectorUi>(_offline.Get());
        _name->SetText(Player().Player().nickname());
    }
    // Another one each time, and larger.
    void ShowTown() {
        constexpr int kLargest = 5;
        // Runs from 1 to 5 and starts over: 0 becomes 1, 4 becomes 5, and 5 becomes 1 again.
        _level = _level % kLargest + 1;
        const auto town = IntroTutorialSettlementGenerator::GetSettlement(_level);
        _town->ShowSettlement(town.settlement_info(), Player().PlayerFaction());
        _town->Drop();
    }

    Slot<Label> _name{this, "name"};
    Slot<SoloSettlementPicture> _town{this, "town"};
    Slot<Row> _goods{this, "goods"};
    Slot<Button> _townButton{this, "townButton"}, _closeButton{this, "closeButton"};
    Ref<Node> _offline;
    Task<> _naming;
    int _level = 0;
};

static const ShownBy<MockTutorial> kRow{"MockTutorial"};

}  // namespace Orvex
