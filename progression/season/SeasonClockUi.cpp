#include "progression/season/SeasonClockUi.h"

#include "app/localization/LocalizationManager.h"
#include "engine/core/FrameLoop.h"
#include "services/player/Standings.h"
#include "services/season/SeasonUtility.h"

namespace Orvex {

using PlatformAPI::LocalizationManager;

static constexpr int64_t kMinute = 60, kHour = 3600, kDay = 86400;

namespace {

// For one of them, and for any other number.
struct Words {
    const char *one, *many;
    std::string Count(const LocalizationManager& texts, int64_t number) const {
        return Format("{0} {1}", number, texts.GetTextByKey(number == 1 ? one : many));
    }
};
constexpr Words kDays{"628B7DB04235F228D40ADC671413A8C8", "44FDEC47036F482B68B748F9D786801B"},
    kHours{"4E9C2A0EC5F8C342C62556FD94D6B8DD", "D006B97970CA6E32D322AB5146686D31"},
    kMinutes{"0A7D55BE9D12A369A6A8DA0FB517FBA4", "640FD0CC0FFA0316AE087652871F4486"},
    kSeconds{"A9F0E61A137D86AA9DB53465E0801612", "783E8E29E6A8C3E22BAA58A19420EB4F"};

}  // namespace

std::string SeasonClockUi::InWords(const LocalizationManager& texts, int64_t seconds) {
    seconds = std::max<int64_t>(seconds, 0);
    const auto tell = [&](const Words& large, int64_t unit, const Words& small, int64_t part) {
        const int64_t rest = seconds % unit / part;
        return large.Count(texts, seconds / unit) + (rest ? ", " + small.Count(texts, rest) : "");
    };
    if (seconds <= kHour) return tell(kMinutes, kMinute, kSeconds, 1);
    if (seconds <= kDay) return tell(kHours, kHour, kMinutes, kMinute);
    return tell(kDays, kDay, kHours, kHour);
}

std::string SeasonClockUi::Standing(const LocalizationManager& texts, const Standings& standings) {
    constexpr const char *kTie = "074B1B146C956BD460C2F828C1D0DA7B",
                         *kNoScores = "2F253C4D188C0AE2B18233465F5A800C";
    if (standings.Leader()) return texts.GetTeamNameByColor(standings.Leader());
    return texts.GetTextByKey(standings.places[0].score ? kTie : kNoScores);
}

void SeasonClockUi::OnUpdate() {
    const double now = Loop().clock.realTime;
    if (now < _next) return;
    const auto left = std::chrono::duration_cast<std::chrono::seconds>(_season->CurrentSeasonTimeLeft());
    SetText(InWords(*_texts, left.count()));
    _next = now + (left.count() <= kHour ? 1 : left.count() <= kDay ? 10 : 30);
}

}  // namespace Orvex
