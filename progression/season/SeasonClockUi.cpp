/*
 * Turns the seconds left in the season into text for a label and into a pair of numbers with
 * units. SecondsLeft feeds both, and ScaleOf picks the row of kScales that sets their units, so
 * words and numbers change units at the same limits. The label rewrites itself at intervals taken
 * from that row, the numbers whenever the second changes.
 */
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

// The two units that tell the time while no more than `most` seconds are left.
struct Scale {
    int64_t most, large, small;
    Words largeWords, smallWords;
    const char *largeTitle, *smallTitle;
    int every;  // seconds after which words change
};
// The limits are inclusive and must rise: exactly 3600 seconds still read as 60 minutes, 3601 as 1
// hour. INT64_MAX in the last row makes sure that ScaleOf finds one.
constexpr Scale kScales[] = {{kHour, kMinute, 1, kMinutes, kSeconds, "Min", "Sec", 1},
                             {kDay, kHour, kMinute, kHours, kMinutes, "Hrs", "Min", 10},
                             {INT64_MAX, kDay, kHour, kDays, kHours, kDays.many, kHours.many, 30}};
const Scale& ScaleOf(int64_t seconds) {
    return *std::ranges::find_if(kScales, [&](const Scale& scale) { return seconds <= scale.most; });
}

int64_t SecondsLeft(const SeasonUtility& season) {
    const auto left = std::chrono::duration_cast<std::chrono::seconds>(season.CurrentSeasonTimeLeft());
    return std::max<int64_t>(left.count(), 0);
}

}  // namespace

std::string SeasonClockUi::InWords(const LocalizationManager& texts, int64_t seconds) {
    seconds = std::max<int64_t>(seconds, 0);
    const Scale& scale = ScaleOf(seconds);
    // What is left over, in whole small units: 5400 seconds give 1 hour and 1800 / 60 = 30
    // minutes. A rest of zero is dropped together with its comma.
    const int64_t rest = seconds % scale.large / scale.small;
    return scale.largeWords.Count(texts, seconds / scale.large) +
           (rest ? ", " + scale.smallWords.Count(texts, rest) : "");
}

std::string SeasonClockUi::Standing(const LocalizationManager& texts, const Standings& standings) {
    constexpr const char *kTie = "074B1B146C956BD460C2F828C1D0DA7B",
                         *kNoScores = "2F253C4D188C0AE2B18233465F5A800C";
    // Without a leader, a score in first place means a tie, and zero there means that nobody has
    // scored.
    if (standings.Leader()) return texts.GetTeamNameByColor(standings.Leader());
    return texts.GetTextByKey(standings.places[0].score ? kTie : kNoScores);
}

void SeasonClockUi::OnUpdate() {
    const double now = Loop().clock.realTime;
    if (now < _next) return;
    const int64_t left = SecondsLeft(*_season);
    SetText(InWords(*_texts, left));
    _next = now + ScaleOf(left).every;
}

void SeasonClockNumbers::OnUpdate() {
    const int64_t left = SecondsLeft(*_season), before = std::exchange(_shown, left);
    if (before == left) return;
    const Scale& scale = ScaleOf(left);
    const bool hasDays = scale.large == kDay;
    const char* format = hasDays ? "{0}" : "{0:D2}";
    const std::string major = Format(format, left / scale.large),
                      minor = Format(format, left % scale.large / scale.small);
    const auto jump = [](Label& number) { PunchScale(number.Host(), glm::vec3(0.15f), 0.4f, 2); };
    // Compared before SetText replaces the old text. Nothing jumps on the first display, when
    // before is -1. In the last hour the small number is seconds and jumps only along with the
    // minutes: from 59:00 to 58:59 both do.
    const bool isNew = _major->Text() != major;
    if (before >= 0 && isNew) jump(*_major);
    if (before >= 0 && (isNew || (left > kHour && _minor->Text() != minor))) jump(*_minor);
    _major->SetText(major);
    _minor->SetText(minor);
    _majorTitle->SetTextKey(scale.largeTitle);
    _minorTitle->SetTextKey(scale.smallTitle);
    _colon->Show(!hasDays);
}

}  // namespace Orvex
