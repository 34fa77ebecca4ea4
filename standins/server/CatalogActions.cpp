/*
 * Serves what is the same for every player: the game's content, its settings, texts, seasons and
 * the server's time. The handlers read from player.World and change nothing in it. Most content
 * requests go through the one template List, which matches the reply's type with the fields of
 * Content, while settings are sent in pages and texts can be filtered by id. CatalogActions ties
 * each action to its handler.
 */
#include "protocol/gamemaster/HexBuildingRpc.pb.h"
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/platform/GameMasterRpc.pb.h"
#include "protocol/platform/Localization.pb.h"
#include "protocol/player/SettingsRpc.pb.h"
#include "protocol/progression/SeasonRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "protocol/server/World.pb.h"
#include "rpc/Method.h"
#include "rpc/PlatformClientAction.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {
namespace {

using namespace google::protobuf;
using namespace Corvane::Platform::GameMaster;
using namespace Building;
using namespace Event;
using namespace Iap;
using namespace Level;
using namespace Localization;
using namespace Loot;
using namespace Npc;
using namespace Quest;
using namespace Rpc;
using namespace Season;

// Everything that the rules have of the kind which the reply lists.
template <class Reply>
std::optional<std::string> List(Player& player, std::string_view) {
    // Relies on field 2 of each such reply being its repeated list of messages. Being static in a
    // template, the descriptor is looked up once for each reply type.
    static const FieldDescriptor* const listed = Reply::descriptor()->FindFieldByNumber(2);
    const Content& rules = player.World.Rules();
    Reply reply;
    reply.set_result(Reply::SUCCESS);
    for (int i = 0; i < Content::descriptor()->field_count(); ++i) {
        const FieldDescriptor* field = Content::descriptor()->field(i);
        // Fields are matched by message type, not by name, and each type has a single descriptor,
        // so comparing pointers is enough. If Content had two lists of the same type, the reply
        // would hold both, in field order. A field of a matching type has to be repeated, as the
        // loop below asks for its size.
        if (field->message_type() != listed->message_type()) continue;
        for (int entry = 0; entry < rules.GetReflection()->FieldSize(rules, field); ++entry)
            reply.GetReflection()
                ->AddMessage(&reply, listed)
                ->CopyFrom(rules.GetReflection()->GetRepeatedMessage(rules, field, entry));
    }
    return MessageBytes(reply);
}

// Sends the settings in pages of 64, with a single batch numbered 1. A client may leave the batch
// out, as 0, or name exactly that one. Updates relative to an earlier batch are refused, so a
// client fetches the full set.
DownloadGmTemplatesResponseProto::Result DownloadSettings(Player& player,
                                                          const DownloadGmTemplatesRequestProto& request,
                                                          DownloadGmTemplatesResponseProto& reply) {
    constexpr int kPage = 64;
    constexpr uint64_t kBatch = 1;
    const auto& settings = player.World.Rules().settings();
    if (request.basis_batch_id()) return reply.INVALID_BASIS_BATCH_ID;
    if (request.batch_id() && uint64_t(request.batch_id()) != kBatch) return reply.BATCH_ID_NOT_LIVE;
    // The clamp keeps negative and too large offsets within the list. With 150 settings, offset 0
    // yields entries 0 to 63 and the next offset 64, then 64 yields 128, and 128 yields the last
    // 22 and COMPLETE. An offset of 500 becomes 150 and gives an empty, complete page.
    int next = std::clamp(request.page_offset(), 0, settings.size());
    for (const int end = std::min(next + kPage, settings.size()); next < end; ++next) {
        auto& entry = *reply.add_template_();
        entry.set_template_id(settings[next].template_id());
        // Each template travels as serialized bytes, with its id beside them, so the id can be
        // read without parsing the data.
        entry.set_data(MessageBytes(settings[next]));
    }
    reply.set_batch_id(kBatch);
    // The offset sent back is where the next request has to start, not where this page began. A
    // page that ends exactly at the last setting is already COMPLETE, so no empty page follows.
    reply.set_page_offset(next);
    return next < settings.size() ? reply.MORE_RESULTS : reply.COMPLETE;
}

GetServerTimeResponseProto::Result GetServerTime(Player& player, const GetServerTimeRequestProto&,
                                                 GetServerTimeResponseProto& reply) {
    // The time is that of the world the player is in, not read from a clock here.
    reply.set_server_time_gmt(player.World.Seconds());
    return reply.SUCCESS;
}

// All content lies on the device.
GetAssetBundlesResponseProto::Result GetAssetUrls(Player&, const GetAssetBundlesRequestProto&,
                                                  GetAssetBundlesResponseProto& reply) {
    // Success without any entries: an empty list is the full answer here, not an error.
    return reply.SUCCESS;
}

// Sends the texts of one language, or just the one whose key the request names. A key that doesn't
// exist gives an empty list and still SUCCESS.
GetAllLocalizationTextsResponseProto::Result GetTexts(Player& player,
                                                      const GetAllLocalizationTextsRequestProto& request,
                                                      GetAllLocalizationTextsResponseProto& reply) {
    for (const auto& [key, text] : player.World.Texts(request.language())) {
        if (!request.object_id().empty() && request.object_id() != key) continue;
        auto& entry = *reply.add_localization_texts();
        // The key alone is the same in every language, so the language goes in front to tell the
        // entries apart: key "greeting" in "en" gets the id "en/greeting".
        entry.set_id(request.language() + "/" + key);
        entry.set_object_id(key);
        entry.set_type("PRE_BUILT");
        entry.set_language(request.language());
        entry.set_text(text);
    }
    return reply.SUCCESS;
}

// The three season handlers differ only in the step they pass to SeasonAfter: none for the current
// season, 1 for the next and -1 for the previous. Each reports SUCCESS whatever comes back.
GetCurrentSeasonResponseProto::Result GetCurrentSeason(Player& player, const GetCurrentSeasonRequestProto&,
                                                       GetCurrentSeasonResponseProto& reply) {
    *reply.mutable_current_season() = player.World.SeasonAfter();
    return reply.SUCCESS;
}

GetNextSeasonResponseProto::Result GetNextSeason(Player& player, const GetNextSeasonRequestProto&,
                                                 GetNextSeasonResponseProto& reply) {
    *reply.mutable_next_season() = player.World.SeasonAfter(1);
    return reply.SUCCESS;
}

GetPreviousSeasonResponseProto::Result GetPreviousSeason(Player& player, const GetPreviousSeasonRequestProto&,
                                                         GetPreviousSeasonResponseProto& reply) {
    *reply.mutable_previous_season() = player.World.SeasonAfter(-1);
    return reply.SUCCESS;
}

}  // namespace

Actions CatalogActions() {
    // Static, since the span returned refers to these rows and doesn't copy them. A further
    // content list needs just a row with its reply type, provided that its field 2 has the type of
    // a list in Content.
    static const ActionRow kRows[] = {
        {PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES, Answer<DownloadSettings>},
        {Method::GET_ALL_CARDS, List<GetAllDevCardsResponseProto>},
        {Method::GET_ALL_BUILDINGS, List<GetAllBuildingsResponseProto>},
        {Method::GET_ALL_LEVELS, List<GetAllLevelsResponseProto>},
        {Method::GET_ALL_STORE_ITEMS, List<GetAllStoreItemsResponseProto>},
        {Method::GET_ALL_NPCS, List<GetAllNpcsResponseProto>},
        {Method::GET_ALL_NPC_TRADES, List<GetAllNpcTradesResponseProto>},
        {Method::GET_ALL_QUESTS, List<GetAllQuestsResponseProto>},
        {Method::GET_ALL_LOOT, List<GetAllLootPackagesResponseProto>},
        {Method::GET_NEWS_POSTS, List<GetNewsPostsResponseProto>},
        {Method::GET_SERVER_TIME, Answer<GetServerTime>},
        {Method::GET_ASSET_URLS, Answer<GetAssetUrls>},
        {Method::GET_ALL_LOCALIZATION_TEXTS, Answer<GetTexts>},
        {Method::GET_CURRENT_SEASON, Answer<GetCurrentSeason>},
        {Method::GET_NEXT_SEASON, Answer<GetNextSeason>},
        {Method::GET_PREVIOUS_SEASON, Answer<GetPreviousSeason>},
    };
    return kRows;
}

}  // namespace Orvex::StandIns
