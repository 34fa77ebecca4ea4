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
#include "runtime/text/ReplaceText.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/settlements/BuildingApi.h"

namespace Orvex {

namespace {

using namespace Inventory;

constexpr const char* kOffice = "<size=70%>Correspondence from the Office of\n</size><b>{0}</b>";
constexpr const char* kDepartment = "<size=70%>Correspondence from the Department of\n</size><b>{0}</b>";

constexpr const char* kDate = "<size=80%><align=right>{0}</align></size>\n\n";

constexpr const char* kLevelUp =
    "Dearest {0}, \n\n"
    "I hope this message finds you well. Reaching Level {1} takes hard work and dedication, and your "
    "stewardship of "
    "Varsa is progressing well! As such, I hereby grant you the following:\n\n"
    "<margin=5%>{2}</margin>\n"
    "Please accept the attached gift in thanks for your efforts.\n\n"
    "Sincerely,\n<size=180%><i>TV</i></size>\n\n<b>Tobrin\nLeader of Varsa\n</b>";

constexpr const char* kAchievement =
    "Congratulations on earning the <b>\"{0} ({1})\"</b> achievement, awarded for {2}. \n\n"
    "We admire your hard work and dedication!\n\n"
    "Sincerely,\n<size=180%><i>Ulf</i></size>\n\n<b>Ulf\nThe Articulate Adjudicator\n</b>";

constexpr const char* kBuilding =
    "Dear sir or madam, \n\n"
    "As required under the laws of Varsa, we hereby notify you that construction of "
    "<color=#F15838>{0}</color> in the "
    "locality of <color=#F15838>\"{1}\" Settlement</color> is complete. {2}\n\n"
    "Having passed thorough and comprehensive inspection, the Office of Building and Inspections can certify "
    "the "
    "following effects and advantages:\n\n"
    "Regards,\n<size=180%><i>MWiv</i></size>\n\n<b>William the 4th\nMagistrate of Varsa\n</b>";
constexpr const char* kFinishedByYou =
    "Records state that <color=#F15838>you</color> administered the final construction efforts, "
    "congratulations.";
constexpr const char* kFinishedBy =
    "Records state that finishing touches were administered by an Explorer by the name of "
    "<color=#F15838>{0}</color>.";

struct Writer {
    Container& scope;
    const PrivateMessageProto& message;
    const std::string& nickname = scope.Get<PlayerApi>().Player().nickname();

    Letter Write() const {
        const auto& more = message.additional_contents();
        if (more.has_completed_building()) return Building(more.completed_building());
        if (more.has_level()) return LevelUp(int(more.level()));
        if (more.has_achievement_reward()) return Achievement(more.achievement_reward());
        if (more.has_settlement_council_status()) {
            const auto& council = more.settlement_council_status();
            return {council.title(), "", council.description(), council.image_url()};
        }
        return {message.title(), "", message.content()};
    }

    std::string Date() const {
        const DateTime published{std::chrono::seconds(message.publish_time())};
        return Format(kDate, Format("{0:D}", published));
    }
    Letter LevelUp(int reached) const {
        std::string rewards;
        for (const auto& level : scope.Get<PlayerApi>().LevelProtos->levels())
            if (level.level() == reached)
                rewards = ProtoUtils::LevelProtoToFeatureString(scope.Get<PlatformAPI::LocalizationManager>(),
                                                                level);
        return {"Tobrin of Varsa", Format(kOffice, "Tobrin of Varsa"),
                Date() + Format(kLevelUp, nickname, reached, rewards), "", "crown"};
    }
    Letter Achievement(const Event::AchievementRewardMessageProto& reward) const {
        const auto& held = scope.Get<PlayerInventoryUpdate>().Held();
        const auto* status = held.Find<AchievementStatusProto>(reward.achievement_status_uid());
        const auto& achievement =
            status ? status->achievement() : Achievement::AchievementProto::default_instance();
        return {"Achievements and Milestones", Format(kDepartment, "Achievements and Milestones"),
                Date() + Format(kAchievement, achievement.title(), reward.level(),
                                ToLower(achievement.description())),
                "", "badge"};
    }
    Letter Building(const Event::CompletedBuildingMessageProto& completed) const {
        const auto* building = scope.Get<BuildingApi>().GetBuildingProto(completed.building_id());
        const auto& texts = scope.Get<PlatformAPI::LocalizationManager>();
        const auto& looks = scope.Get<BuildingMappings>();
        const auto look = looks.find(completed.building_id());
        const std::string& finisher = completed.player_name();
        const std::string records = finisher.empty()       ? ""
                                    : finisher == nickname ? kFinishedByYou
                                                           : Format(kFinishedBy, finisher);
        const std::string title = building ? texts.GetTextByKey(building->title_loc_key()) : "";
        return {"Building and Inspections", Format(kDepartment, "Building and Inspections"),
                Date() + Format(kBuilding, title, completed.poi_name(), records), completed.poi_image_url(),
                look == looks.end() ? "" : look->second.RenderedSprite};
    }
};

}  // namespace

Letter LetterOf(Container& scope, const PrivateMessageProto& message) {
    Writer writer{scope, message};
    Letter letter = writer.Write();
    if (!message.title().empty()) letter.subject = message.title();
    if (letter.subject.empty()) letter.subject = letter.text.substr(0, letter.text.find('\n'));
    Utils::ReplaceAll(letter.text, "{{Player.Nickname}}", writer.nickname);
    return letter;
}

int StatusOf(const Event::PostProto& post, const PlayerInventoryUpdate& inventory) {
    const auto* taken = inventory.Held().Find<RedeemedPostRewardProto>(post.id());
    return taken ? taken->read_status() : Event::NO_STATUS;
}
bool IsNew(int status, const std::string& lootPackage) {
    return status < (lootPackage.empty() ? Event::READ : Event::REDEEMED);
}

}  // namespace Orvex
