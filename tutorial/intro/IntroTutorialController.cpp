/*
 * Runs the tutorial with which the game begins, in a town made up on the device. The player cannot
 * move as long as the screen exists. VisitTown() builds the town, opens it in the community view
 * and then waits for signals from there: first that the tutorial has started, then that the card
 * has been played.
 */
#include "tutorial/intro/IntroTutorialController.h"

#include "app/localization/LocalizationManager.h"
#include "engine/core/Flow.h"
#include "guide/Tutorial.h"
#include "guide/TutorialSignals.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "runtime/math/Random.h"
#include "settlement/board/SettlementModel.h"
#include "settlement/map/SettlementMarker.h"

namespace Orvex {

static const ShownBy<IntroTutorialController> kRow{
    kIntroTutorialScreen, {.behind = Behind::Screen | Behind::Sun | Behind::Map | Behind::Camera}};

Rpc::SettlementProto IntroTutorialController::GenerateTutorialSettlementProto(int level) {
    // Faces are given in cube coordinates, whose three numbers add up to 0. There are three tiles
    // of each resource.
    static constexpr std::pair<HexFaceIndex, Resource::ResourceType> kLand[] = {
        {{1, 0, -1}, Resource::GRAIN},  {{0, -1, 1}, Resource::GRAIN},  {{-1, 1, 0}, Resource::GRAIN},
        {{1, -1, 0}, Resource::LUMBER}, {{-1, 0, 1}, Resource::LUMBER}, {{0, 1, -1}, Resource::LUMBER},
        {{-1, -1, 2}, Resource::BRICK}, {{2, -1, -1}, Resource::BRICK}, {{-1, 2, -1}, Resource::BRICK}};
    // A plot lies on a corner, named by a face and its right side. The face need not have a tile:
    // (-2, 0, 2) and (-2, 2, 0) are not in the list above.
    static constexpr std::pair<HexFaceIndex, Faction::FactionColor> kPlots[] = {
        {{-1, -1, 2}, Faction::BLUE}, {{-2, 0, 2}, Faction::BLUE},   {{-2, 2, 0}, Faction::RED},
        {{-1, 2, -1}, Faction::RED},  {{1, 0, -1}, Faction::YELLOW}, {{1, -1, 0}, Faction::YELLOW}};
    constexpr int kRobber = 7;

    Rpc::SettlementProto town;
    town.set_initialized(true);
    town.set_level(level);
    town.mutable_town_hall()->set_level(1);
    town.mutable_town_hall()->set_contributed(1);
    town.mutable_town_hall()->set_required_contributions(3);
    for (const auto& [face, resource] : kLand) {
        auto& entry = *town.add_tiles();
        // The key is the text of the same face that goes into the index below, so the two have to
        // change together.
        entry.set_key(ToText(face));
        auto& tile = *entry.mutable_value();
        *tile.mutable_index() = ToProto(face);
        tile.set_resource(resource);
        const int chit = OrvRandom::Range(2, 12);
        // A 7 belongs to the robber and no tile may carry it, so it becomes a 2. Other numbers
        // stay as drawn, and so the town differs from one call to the next.
        tile.set_chit_value(chit == kRobber ? 2 : chit);
        tile.set_faction(HexGrid::CubeIndexToFaction(face));
        tile.set_earn_method(Rpc::STARTING_RESOURCE);
        tile.set_purchased(true);
        tile.set_level(1);
        tile.set_contributed(100);
        tile.set_required_contributions(1);
    }
    for (const auto& [face, faction] : kPlots) {
        const HexVertIndex corner(face, HexVertSide::R);
        auto& entry = *town.add_plots();
        entry.set_key(ToText(corner));
        auto& plot = *entry.mutable_value();
        *plot.mutable_index() = ToProto(corner);
        plot.set_faction(faction);
        plot.set_level(1);
        plot.set_required_contributions(1);
    }
    for (const int faction : {Faction::RED, Faction::BLUE, Faction::YELLOW}) {
        auto& rates = (*town.mutable_exchange_rates())[faction];
        rates.set_brick(1), rates.set_grain(1), rates.set_lumber(1), rates.set_ore(1), rates.set_wool(1);
    }
    return town;
}

void IntroTutorialController::OnCreate() {
    _state = _tutorial->Begin();
    Fire(FreezePlayerMovement{true});
}
// Undoes the freeze of OnCreate() however the screen comes to an end.
void IntroTutorialController::OnDestroy() { Fire(FreezePlayerMovement{false}); }

Task<> IntroTutorialController::Leave() {
    co_await NextFrame();  // first everybody hears that this screen is open
    Close();
}

Task<> IntroTutorialController::VisitTown() {
    const auto entity = std::make_shared<Rpc::Entity>();
    entity->set_id(kIntroTutorial);
    auto& place = *entity->mutable_static_object();
    place.set_title(_texts->Text("Your first town"));
    *place.mutable_settlement_info() = GenerateTutorialSettlementProto(1);
    // Listens before the view is opened, so that a start signalled during the opening is not
    // missed.
    Flow entered = Heard<TutorialSignals::DetectedTutorialStart>(*this);
    Open(kCommunityView, entity);
    co_await entered;
    // Uses the same id as the entity above, which is how this town is meant.
    Fire(SetTapEnabled{kIntroTutorial, true});
    Flow played = Heard<TutorialSignals::PlayCardAnimationComplete>(*this);
    co_await played;
    co_await Seconds(2);  // a look at what stands there now
    Fire(TutorialSignals::ForceClose{});
}

}  // namespace Orvex
