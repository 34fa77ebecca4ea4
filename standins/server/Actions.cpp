/*
 * Finds the function that answers an action, runs it and completes its reply. Answer looks the id
 * up through FindAction, checks whether the account may ask, and calls the row's function with the
 * raw payload. For rows made with On, that function parses the request, has the world keep its
 * state, runs the rule and ends in Finish, which settles or undoes the action and writes outcome
 * and rewards into the reply.
 */
#include "standins/server/Actions.h"

#include "engine/core/Log.h"
#include "rpc/calls/Chat.h"
#include "rpc/calls/Platform.h"
#include "rpc/calls/Social.h"

namespace Orvex::StandIns {

// The rules of the game, a file in rules/ for each area, which defines `Actions <Area>Rules()`. A new area is
// named here.
// clang-format off
#define AREAS(Area)   \
    Area(Account)     \
    Area(Building)    \
    Area(Card)        \
    Area(Catalogue)   \
    Area(Chat)        \
    Area(Dice)        \
    Area(FabledHarvest) \
    Area(Find)        \
    Area(Founding)    \
    Area(Friend)      \
    Area(Growth)      \
    Area(Harvest)     \
    Area(Holding)     \
    Area(Place)       \
    Area(PrivateGame) \
    Area(Profile)     \
    Area(Quest)       \
    Area(Road)        \
    Area(Season)      \
    Area(Store)       \
    Area(Telemetry)
// clang-format on

#define DECLARE(Area) Actions Area##Rules();
// Declares one function for each area, such as Actions ChatRules(). The array below takes their
// addresses, so an area named without a definition fails to link.
AREAS(DECLARE)

#define NAME(Area) Area##Rules,
constexpr Actions (*kAreas[])() = {AREAS(NAME)};

// The first match wins, in the order of AREAS. The result points into the area's own table, which
// therefore has to be static.
const ActionRow* FindAction(ActionId id) {
    for (const auto area : kAreas)
        for (const ActionRow& row : area())
            if (row.id == id) return &row;
    return nullptr;
}

// The comparisons succeed only if the id belongs to that service. Chat action 1000 is the
// exception: it counts as the game server's own, yet still gets its chat name here.
static std::string NameOf(ActionId id) {
    if (id == SocialAction(id.value)) return Engine::EnumText(SocialAction(id.value));
    if (id == ChatAction(id.value)) return Engine::EnumText(ChatAction(id.value));
    const auto name = Engine::EnumName(Method(id.value));
    return name.empty() ? Engine::EnumText(PlatformClientAction(id.value)) : std::string(name);
}

// No answer can mean an unknown action, an account without a player, or an unreadable payload; the
// log line tells which.
std::optional<std::string> Answer(Player& player, ActionId id, std::string_view payload) {
    const ActionRow* row = FindAction(id);
    const bool allowed = row && (row->who == Anybody || player.Account.has_player());
    auto answer = allowed ? row->answer(player, payload) : std::nullopt;
    if (!answer)
        Engine::Log::Error("The game server " +
                           std::string(!row      ? "has no answer to "
                                       : allowed ? "cannot read the request of "
                                                 : "wants a player first for ") +
                           NameOf(id));
    return answer;
}

std::string Finish(Player& player, Message& reply, int outcome, std::initializer_list<int> alsoSuccess) {
    using google::protobuf::FieldDescriptor;
    const auto& fields = *reply.GetReflection();
    const auto& type = *reply.GetDescriptor();
    // An outcome set in the world for this reply type overrides the rule's, before anything is
    // decided by it. Forcing a failure thus also undoes what the rule did.
    if (const auto forced = player.World.Outcomes.find(type.name()); forced != player.World.Outcomes.end())
        outcome = forced->second;
    // 1 is success, and so is whatever the call lists; kAnyResult in that list means that no
    // outcome is a refusal.
    const bool refused = outcome != 1 && std::ranges::find(alsoSuccess, outcome) == alsoSuccess.end() &&
                         std::ranges::find(alsoSuccess, kAnyResult) == alsoSuccess.end();
    player.World.EndAction(refused);
    for (const char* name : {"success", "result", "status", "moderation_status"}) {
        const FieldDescriptor* field = type.FindFieldByName(name);
        // An error of the chat service is no outcome: 0 stands for none.
        if (!field || (field->enum_type() && field->enum_type()->full_name().ends_with("ChatErrorCode.Code")))
            continue;
        if (field->type() == FieldDescriptor::TYPE_BOOL) {
            fields.SetBool(&reply, field, !refused);
        } else {
            const auto* forbidden = field->enum_type()->FindValueByName("FORBIDDEN");
            const auto* full = field->enum_type()->FindValueByName("SUCCESS_INVENTORY_FULL");
            if (outcome == 1 && full && player.Rewards.has_forfeiting_rewards() &&
                std::ranges::find(alsoSuccess, full->number()) != alsoSuccess.end())
                outcome = full->number();
            // A rule that returns false arrives as 0, which becomes FORBIDDEN if the enum has it
            // and 2 if not.
            fields.SetEnumValue(&reply, field, outcome ? outcome : forbidden ? forbidden->number() : 2);
        }
        break;
    }
    const FieldDescriptor* rewards = type.FindFieldByName("rewards");
    if (rewards && !refused && player.Rewards.has_rewards())
        fields.MutableMessage(&reply, rewards)->CopyFrom(player.Rewards);
    // Cleared after refusals too, or the next action's reply would carry these rewards.
    player.Rewards.Clear();
    return MessageBytes(reply);
}

}  // namespace Orvex::StandIns
