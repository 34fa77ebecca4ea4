/*
 * Turns a private message into the Letter that the player reads. LetterOf sets up a Writer, whose
 * Write picks a form by what the message carries: a finished building, a level, an achievement, a
 * council seat or, failing these, its own title and content. The forms fill the templates below
 * through LocalizationManager, and LetterOf then completes the subject and passes the text through
 * WithNickname. Level and building letters are always formal; only the one on achievements depends
 * on isFormal.
 */
#include "world/hud/Letters.h"

#include "app/localization/LocalizationManager.h"
#include "engine/text/Format.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "protocol/player/PlayerRpc.pb.h"
#include "protocol/quests/Event.pb.h"
#include "runtime/data/Mappings.h"
#include "runtime/data/ProtoUtils.h"
#include "runtime/text/NumberText.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/settlements/BuildingApi.h"
#include "world/hud/RichPost.h"

namespace Orvex {

namespace {

using namespace Inventory;

// The place {0} takes a name that has itself been through texts.Text, so heading and name are
// translated apart.
constexpr const char* kOffice = "<size=70%>Correspondence from the Office of\n</size><b>{0}</b>";
constexpr const char* kDepartment = "<size=70%>Correspondence from the Department of\n</size><b>{0}</b>";

// Goes through the plain Format, as it holds only markup and no words to translate. A letter that
// begins with it sets isDated, so that the screen does not show the date twice.
constexpr const char* kDate = "<size=80%><align=right>{0}</align></size>\n\n";

// Takes the nickname, the level as a number and the rewards, in this order; the places must stay
// in step with the arguments in LevelUp.
constexpr const char* kLevelUp =
    "Dearest {0}, \n\n"
    "I hope this message finds you well. Reaching Level {1} takes hard work and dedication, and your "
    "stewardship of "
    "Varsa is progressing well! As such, I hereby grant you the following:\n\n"
    "<margin=5%>{2}</margin>\n"
    "Please accept the attached gift in thanks for your efforts.\n\n"
    "Sincerely,\n<size=180%><i>TV</i></size>\n\n<b>Tobrin\nLeader of Varsa\n</b>";

// {1} is the level in digits, while the subject uses Roman numerals. {2} stands in the middle of a
// sentence, which is why Achievement passes the description in lower case.
constexpr const char* kAchievement =
    "Congratulations on earning the <b>\"{0} ({1})\"</b> achievement, awarded for {2}. \n\n"
    "We admire your hard work and dedication!\n\n"
    "Sincerely,\n<size=180%><i>Ulf</i></size>\n\n<b>Ulf\nThe Articulate Adjudicator\n</b>";

// {2} takes one of the two sentences below, or nothing when the finisher is not named.
constexpr const char* kBuilding =
    "Dear sir or madam, \n\n"
    "As required under the laws of Varsa, we hereby notify you that construction of "
    "<color=#F15838>{0}</color> in the "
    "locality of <color=#F15838>\"{1}\" Settlement</color> is complete. {2}\n\n"
    "Regards,\n<size=180%><i>MWiv</i></size>\n\n<b>William the 4th\nMagistrate of Varsa\n</b>";
constexpr const char* kFinishedByYou =
    "Records state that <color=#F15838>you</color> administered the final construction efforts, "
    "congratulations.";
constexpr const char* kFinishedBy =
    "Records state that finishing touches were administered by an Explorer by the name of "
    "<color=#F15838>{0}</color>.";

// Gathers what all the forms need. It keeps references, so scope and message must outlive it.
// Members are initialised in the order of their declaration, so scope has to stay ahead of
// nickname and texts, which are drawn from it.
struct Writer {
    Container& scope;
    const PrivateMessageProto& message;
    const bool isFormal;
    const std::string& nickname = scope.Get<PlayerApi>().Player().nickname();
    PlatformAPI::LocalizationManager& texts = scope.Get<PlatformAPI::LocalizationManager>();

    // The first match wins, so the order of the tests decides if a message should carry more than
    // one.
    Letter Write() const {
        const auto& more = message.additional_contents();
        if (more.has_completed_building()) return Building(more.completed_building());
        if (more.has_level()) return LevelUp(int(more.level()));
        if (more.has_achievement_reward()) return Achievement(more.achievement_reward());
        if (more.has_settlement_council_status()) return Council(more.settlement_council_status());
        return {message.title(), "", message.content()};
    }

    std::string Date() const {
        const DateTime published{std::chrono::seconds(message.publish_time())};
        return Format(kDate, Format("{0:D}", published));
    }
    Letter LevelUp(int reached) const {
        std::string rewards;
        // A level that is not in the list leaves the rewards empty, and the letter is written all
        // the same.
        for (const auto& level : scope.Get<PlayerApi>().LevelProtos->levels())
            if (level.level() == reached) rewards = ProtoUtils::LevelProtoToFeatureString(texts, level);
        const std::string name = "<b>" + texts.Text("Level") + " " + std::to_string(reached) + "!</b>";
        // Filled by position: subject, sender, text, pictureUrl, icon, isDated. The rank is left
        // at 0, so none is shown.
        return {texts.Format("You reached {0}", name),
                texts.Format(kOffice, texts.Text("Tobrin of Varsa")),
                Date() + texts.Format(kLevelUp, Literally(nickname), reached, rewards),
                "",
                "crown",
                true};
    }
    Letter Achievement(const Event::AchievementRewardMessageProto& reward) const {
        const auto& held = scope.Get<PlayerInventoryUpdate>().Held();
        const auto* status = held.Find<AchievementStatusProto>(reward.achievement_status_uid());
        // The message names only the uid of a status in the inventory. If that is not held, there
        // is no title or level to tell of, and the message's own content has to do.
        if (!status) return {texts.Text("Achievement Earned"), "", message.content(), "", "badge"};
        const auto& achievement = status->achievement();
        const uint32_t level = reward.level() + 1;  // it counts from 0
        const std::string title = Told(achievement.title_loc_key(), achievement.title()),
                          description = Told(achievement.description_loc_key(), achievement.description()),
                          numeral = Utils::ToRoman(int(level));
        Letter letter{texts.Format("{0} earned", "<b>" + title + " " + numeral + "</b>"),
                      texts.Text("Achievement Earned"),
                      texts.Format("You have earned <b>{0} {1}</b>: {2}", title, numeral, description), "",
                      "badge"};
        const auto& badges = scope.Get<BadgeSpriteMappings>();
        // The common "badge" stays for achievements that have no entry of their own.
        if (const auto own = badges.find(achievement.id()); own != badges.end())
            letter.icon = own->second.UISprite;
        // The rank stops at 5 while the numeral goes on: a reward level of 6 counts as 7, reads
        // VII and has rank 5.
        letter.rank = std::min(level, 5u);
        // The short letter ends here, without sender or date; the formal one replaces its text but
        // keeps subject, icon and rank.
        if (!isFormal) return letter;
        letter.sender = texts.Format(kDepartment, texts.Text("Achievements and Milestones"));
        letter.isDated = true;
        letter.text = Date() + texts.Format(kAchievement, title, level, ToLower(description));
        return letter;
    }
    // In the player's language if that has it.
    std::string Told(const std::string& key, const std::string& plain) const {
        const std::string text = texts.GetTextByKey(key);
        // An empty text or the key itself counts as not translated, and the plain wording from the
        // message's data is used.
        return text.empty() || text == key ? plain : text;
    }
    Letter Council(const Event::SettlementCouncilStatusMessageProto& council) const {
        using Status = Event::SettlementCouncilStatusMessageProto;
        const std::string &title = council.title(), &picture = council.image_url(),
                          name = "<b>" + title + "</b>";
        if (council.status() == Status::IS_MAYOR)
            return {texts.Format("You are mayor of {0}!", name), "",
                    texts.Format("Congratulations, {0}! The people of <b>{1}</b> have made you their mayor. "
                                 "Take good care of {2}.",
                                 Literally(nickname), title, title),
                    picture};
        if (council.status() == Status::IN_COUNCIL)
            return {texts.Format("You are on the council of {0}", name), "",
                    texts.Format("You have a seat on the council of <b>{0}</b>. Whoever gives most is mayor.",
                                 title),
                    picture};
        // Reached by every status other than the two above, so one that is added later would also
        // read as a lost seat.
        return {
            texts.Format("News from {0}", name), "",
            texts.Format("You have lost your seat on the council of <b>{0}</b>. Contribute to win it back.",
                         title),
            picture};
    }
    Letter Building(const Event::CompletedBuildingMessageProto& completed) const {
        const auto* building = scope.Get<BuildingApi>().GetBuildingProto(completed.building_id());
        const auto& looks = scope.Get<BuildingMappings>();
        const auto look = looks.find(completed.building_id());
        const std::string& finisher = completed.player_name();
        // Without a name the sentence is left out. The player is recognised by nickname, compared
        // as it stands; another finisher's name passes through Literally before it enters the
        // marked-up text.
        const std::string records = finisher.empty()       ? ""
                                    : finisher == nickname ? texts.Text(kFinishedByYou)
                                                           : texts.Format(kFinishedBy, Literally(finisher));
        const std::string title = building ? texts.GetTextByKey(building->title_loc_key()) : "";
        return {texts.Format("{0} is finished", "<b>" + title + "</b>"),
                texts.Format(kDepartment, texts.Text("Building and Inspections")),
                Date() + texts.Format(kBuilding, title, completed.poi_name(), records),
                completed.poi_image_url(),
                look == looks.end() ? "" : look->second.RenderedSprite,
                true};
    }
};

}  // namespace

Letter LetterOf(Container& scope, const PrivateMessageProto& message, bool isFormal) {
    Writer writer{scope, message, isFormal};
    Letter letter = writer.Write();
    // The first line serves as the subject: "Hello\nAll is well" gives "Hello". Without a line
    // break, find returns npos and substr takes the whole text.
    if (letter.subject.empty()) letter.subject = letter.text.substr(0, letter.text.find('\n'));
    letter.text = WithNickname(letter.text, writer.nickname);
    return letter;
}

}  // namespace Orvex
