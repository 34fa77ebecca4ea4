/*
 * Answers requests for the game's rule data, news, settings templates, texts, server time and
 * asset addresses. CatalogueRules returns a table that ties each method to a handler, which copies
 * from player.World into the reply and returns a status of the reply's own type. The plain listing
 * rows share one generic lambda that finds its list by message type, so those rows need no code of
 * their own. The handlers change neither the player nor the world; where an account needs a
 * different answer, a copy is adjusted.
 */
#include <google/protobuf/reflection.h>

#include "protocol/gamemaster/GmtRpc.pb.h"
#include "protocol/gamemaster/HexBuildingRpc.pb.h"
#include "protocol/gamemaster/HexLevelRpc.pb.h"
#include "protocol/inventory/CardActions.pb.h"
#include "protocol/platform/GameMasterRpc.pb.h"
#include "protocol/platform/Localization.pb.h"
#include "protocol/player/SettingsRpc.pb.h"
#include "protocol/quests/EventRpc.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "protocol/quests/QuestRpc.pb.h"
#include "rpc/calls/Platform.h"
#include "standins/server/Actions.h"

namespace Orvex::StandIns {

using namespace google::protobuf;

// Everything that the rules have of the kind which the reply lists.
static constexpr auto kList = [](Player& player, const auto&, auto& reply) {
    // A reply used with kList must carry its repeated list as field number 2; the message type of
    // that field decides what is copied.
    const FieldDescriptor* const listed = reply.GetDescriptor()->FindFieldByNumber(2);
    const Content& rules = player.World.Rules();
    for (int i = 0; i < Content::descriptor()->field_count(); ++i) {
        const FieldDescriptor* field = Content::descriptor()->field(i);
        // Descriptors from one pool are unique, so comparing pointers compares types. Scalar
        // fields have a null message type and drop out here. A Content field of the listed type
        // has to be repeated, since it is read through GetRepeatedFieldRef.
        if (field->message_type() != listed->message_type()) continue;
        for (const Message& rule : rules.GetReflection()->GetRepeatedFieldRef<Message>(rules, field))
            reply.GetReflection()->AddMessage(&reply, listed)->CopyFrom(rule);
    }
    return reply.SUCCESS;
};

Actions CatalogueRules() {
    static constexpr ActionRow kRows[] = {
        On<Method::GET_ALL_CARDS, Anybody>(kList),
        On<Method::GET_ALL_BUILDINGS, Anybody>(kList),
        On<Method::GET_ALL_LEVELS, Anybody>(kList),
        On<Method::GET_ALL_LOOT, Anybody>(kList),
        On<Method::GET_ALL_NPCS, Anybody>(kList),
        On<Method::GET_ALL_NPC_TRADES, Anybody>(kList),
        On<Method::GET_ALL_QUESTS, Anybody>(kList),
        On<Method::GET_ALL_STORE_ITEMS, Anybody>(kList),

        On<Method::GET_DEV_CARD, Anybody>([](Player& player, const auto& request, auto& reply) {
            const auto* card = player.World.Rule<Card::CardProto>(request.card_id());
            if (!card) return reply.NOT_FOUND;
            *reply.mutable_card() = *card;
            return reply.SUCCESS;
        }),

        On<Method::GET_NEWS_POSTS, Anybody>([](Player& player, const auto&, auto& reply) {
            // Creation time is in milliseconds and post timestamps are in seconds. An account made
            // at 1,700,000,500,000 ms gives 1,700,000,500, so a post from 1,700,000,000 is told
            // with the later time and a newer post keeps its own.
            const int64_t begun = player.Account.player().creation_time_ms() / 1000;
            for (const Event::PostProto& post : player.World.Rules().news()) {
                if (post.type() == "TUTORIAL") continue;
                Event::PostProto& told = *reply.add_news_posts();
                told = post;
                told.set_timestamp(std::max(post.timestamp(), begun));  // to newcomers all of it is new
            }
            return reply.SUCCESS;
        }),
        On<Method::GET_TUTORIAL_POSTS, Anybody>([](Player& player, const auto&, auto& reply) {
            for (const Event::PostProto& post : player.World.Rules().news())
                if (post.type() == "TUTORIAL") *reply.add_tutorial_posts() = post;
            return reply.SUCCESS;
        }),

        On<PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES, Anybody>(
            [](Player& player, const auto& request, auto& reply) {
                constexpr int kPage = 64;
                constexpr uint64_t kBatch = 1;
                const auto& settings = player.World.Rules().settings();
                // No differences against an earlier batch are offered; a client has to fetch the
                // whole set.
                if (request.basis_batch_id()) return reply.INVALID_BASIS_BATCH_ID;
                // A batch id of 0 passes, because a first request can't know the id until the
                // reply names it.
                if (request.batch_id() && uint64_t(request.batch_id()) != kBatch)
                    return reply.BATCH_ID_NOT_LIVE;
                // A negative offset starts at 0, and one past the end gives an empty page that is
                // COMPLETE. With 150 settings the pages return offsets 64 and 128 with
                // MORE_RESULTS, then 150 with COMPLETE.
                int next = std::clamp(request.page_offset(), 0, settings.size());
                for (const int end = std::min(next + kPage, settings.size()); next < end; ++next) {
                    // This has to be a copy: the feature marks below belong to one account, and
                    // the rules are shared.
                    auto theirs = settings[next];
                    if (theirs.has_feature_config())
                        for (const std::string& feature : player.Account.lacks_feature())
                            (*theirs.mutable_feature_config()->mutable_feature_status())[feature] = -1;
                    auto& entry = *reply.add_template_();
                    entry.set_template_id(theirs.template_id());
                    entry.set_data(MessageBytes(theirs));
                }
                reply.set_batch_id(kBatch);
                reply.set_page_offset(next);
                return next < settings.size() ? reply.MORE_RESULTS : reply.COMPLETE;
            }),

        On<Method::GET_ALL_LOCALIZATION_TEXTS, Anybody>([](Player& player, const auto& request, auto& reply) {
            for (const auto& [key, text] : player.World.Texts(request.language())) {
                // An empty object id in the request selects every text of the language.
                if (!request.object_id().empty() && request.object_id() != key) continue;
                auto& entry = *reply.add_localization_texts();
                entry.set_id(request.language() + "/" + key);
                entry.set_object_id(key);
                entry.set_type("PRE_BUILT");
                entry.set_language(request.language());
                entry.set_text(text);
            }
            return reply.SUCCESS;
        }),

        On<Method::GET_SERVER_TIME, Anybody>([](Player& player, const auto&, auto& reply) {
            reply.set_server_time_gmt(player.World.Seconds());
            return reply.SUCCESS;
        }),

        On<Method::GET_ASSET_URLS, Anybody>([](Player& player, const auto&, auto& reply) {
            // Moves each string out, so ContentUrls has to hand over a list that nobody else still
            // needs.
            for (std::string& url : player.World.ContentUrls()) *reply.add_urls() = std::move(url);
            return reply.SUCCESS;
        }),
    };
    return kRows;
}

}  // namespace Orvex::StandIns
