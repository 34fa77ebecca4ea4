/*
 * Exhibits the two kinds of tickets with the amounts the player holds, and works out how long the
 * day's tickets last. The enum text of a kind serves as its id: Gather hands it out, and Fill and
 * Tell turn it back into a Good through Find. Nothing is bought or used here, so Act answers
 * without a request.
 */
#include "economy/cards/Tickets.h"

#include "economy/Goods.h"
#include "economy/Showcase.h"
#include "engine/text/Format.h"
#include "runtime/Epoch.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/DailyReset.h"

namespace Orvex {

std::string TimeOfDayTickets() {
    constexpr int kHour = 5;
    // Read once, so that the reset and the difference refer to the same moment.
    const DateTime now = Utils::Epoch::GetCurrentLocalTime();
    const auto left =
        std::chrono::duration_cast<std::chrono::seconds>(NextDailyReset(now, kHour) - now).count();
    // 7384 seconds give "2h 3m 4s". The % 24 drops whole days, so exactly one day reads "0h 0m
    // 0s".
    return Format("{0}h {1}m {2}s", left / 3600 % 24, left / 60 % 60, left % 60);
}

// Tickets for Fabled Harvests: those that stay, and those of the day.
class Tickets : public Exhibition {
    static constexpr Resource::ResourceType kKinds[] = {Resource::FABLED, Resource::FABLED_TIMED};

    std::string Title() const override { return "Tickets"; }
    std::vector<std::string> Gather(const std::string&) override {
        std::vector<std::string> ids;
        for (const auto type : kKinds) ids.push_back(EnumText(type));
        return ids;
    }
    // Any id other than that of FABLED_TIMED falls to FABLED.
    static const Good& Find(const std::string& id) {
        return *GoodOf(id == EnumText(Resource::FABLED_TIMED) ? Resource::FABLED_TIMED : Resource::FABLED);
    }
    void Fill(CardView& view, const std::string& id) override {
        const Good& good = Find(id);
        view.Show({.id = id, .title = good.name, .picture = good.icon, .style = "art symbol"});
        view.SetCount(Shown(good, _inventory->Balances()));
    }
    Exhibit Tell(const std::string& id) override {
        const Good& good = Find(id);
        Exhibit exhibit{.title = Text(good.name), .text = Text(good.use)};
        exhibit.facts = {{good.icon, NumberText(Shown(good, _inventory->Balances()))}};
        if (good.type != Resource::FABLED_TIMED) return exhibit;
        // The text is fixed when Tell runs; the countdown only moves on if Tell is called again.
        exhibit.facts.push_back({"clock", TimeOfDayTickets()});
        exhibit.isTimed = true;
        return exhibit;
    }
    Task<BasePlatformApiResponse> Act(const std::string&, int) override {
        co_return BasePlatformApiResponse();
    }

    Inject<PlayerInventoryUpdate> _inventory;
};
static const ExhibitedIn<Tickets> kRow{kTickets};

}  // namespace Orvex
