/*
 * Plays the server to the settings download and checks what the settings answer before, after and
 * despite it. A fixture hands out prepared pages, keeps the requests that came in and catches the
 * log, so tests can compare all three. Most cases alter one template of an otherwise complete
 * page. The last test needs no download: it turns building effects into amounts and texts
 * directly.
 */
#include "engine/core/Log.h"
#include "engine/text/Culture.h"
#include "protocol/gamemaster/GmtRpc.pb.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/HexModifier.pb.h"
#include "protocol/platform/GameMasterRpc.pb.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/Feature.pb.h"
#include "rpc/calls/Platform.h"
#include "rpc/gamemaster/BuildingEffects.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "rpc/gamemaster/KnownIds.h"
#include "rpc/gamemaster/tests/GameMasterPages.h"
#include "rpc/tests/ScriptedServer.h"

namespace Orvex {
namespace {

using Building::BuildingEffect;

// The log is redirected for as long as a test runs, and its lines count as results: an empty list
// shows that nothing was found missing.
struct GameMasterTest : testing::Test {
    GameMasterTest() {
        oldSink = Log::SetSink([this](Log::Level, std::string_view text) { lines.emplace_back(text); });
    }
    // Runs before the members are destroyed, so the sink is gone before the lines that it writes
    // to.
    ~GameMasterTest() override { Log::SetSink(oldSink); }

    // Downloads these templates, a page each.
    void Download(std::initializer_list<GmPage> pages) {
        std::vector<GmPage> left(pages);
        requests.clear();
        server.On<PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES>(
            [&](const auto& request, auto& reply) {
                // Kept before the check for pages, so that a request beyond the prepared ones is
                // counted as well.
                requests.push_back(request);
                // Leaves the reply with its default values once the pages have run out.
                if (left.empty()) return;
                reply = left.front();
                left.erase(left.begin());
            });
        // From here on the lines belong to this download alone.
        lines.clear();
        const Task<> download = settings->RequestClientGmts();
        server.Step(50);
        EXPECT_TRUE(download.Done());
    }
    // Downloads a complete page in which one template has been changed. What an earlier call set
    // is replaced, as the page is built anew.
    void Set(const char* property, auto change) {
        GmPage page = CompletePage();
        ChangeTemplate(page, property, change);
        Download({page});
    }

    ScriptedServer server;
    // Made in the server's scope, so it has to be declared after the server; members are built in
    // this order.
    Own<GameMasterTemplateUpdate> settings = server.scope.Make<GameMasterTemplateUpdate>();
    std::vector<Corvane::Platform::GameMaster::DownloadGmTemplatesRequestProto> requests;
    std::vector<std::string> lines;
    Log::Sink oldSink;
};

TEST_F(GameMasterTest, DownloadsPageByPage) {
    GmPage first = CompletePage(), second = CompletePage();
    // The first page keeps templates 0 to 9 and the second the rest, so neither is complete alone
    // and only the two together initialize the settings.
    first.mutable_template_()->DeleteSubrange(10, first.template__size() - 10);
    second.mutable_template_()->DeleteSubrange(0, 10);
    first.set_result(GmPage::MORE_RESULTS);
    // All bits set, to see that the batch id comes back whole; in the request it compares equal to
    // -1.
    first.set_batch_id(~0ull);
    first.set_page_offset(10);
    Download({first, second});
    ASSERT_EQ(requests.size(), 2u);
    // The first request has no batch or offset to name yet, so it takes no bytes at all.
    EXPECT_EQ(requests[0].ByteSizeLong(), 0u);
    EXPECT_EQ(requests[1].batch_id(), -1);
    EXPECT_EQ(requests[1].page_offset(), 10);
    EXPECT_TRUE(settings->IsInitialized());
    EXPECT_EQ(lines, std::vector<std::string>());
}

TEST_F(GameMasterTest, NamesWhatIsMissing) {
    GmPage page = CompletePage();
    auto& templates = *page.mutable_template_();
    for (auto& raw : templates) {
        // Empty data is a valid message without the field, hence PropertyNotFound below.
        if (raw.template_id() == "DEFAULT_ROAD_CONFIG") raw.clear_data();
        // A lone byte that announces more to follow, so parsing fails. The entry then counts as
        // ConfigNotFound, as if the template had not come.
        if (raw.template_id() == "DEFAULT_NPC_CONFIG") raw.set_data("\xff");
        // A list has no template of its own to be found empty. With no field in any template it is
        // ConfigNotFound.
        if (raw.template_id() == "Clothing") raw.clear_data();
        if (raw.template_id() == "DEFAULT_SETTLEMENT_CONFIG") raw.clear_data();  // may be all defaults
    }
    Download({page});
    EXPECT_FALSE(settings->IsInitialized());
    EXPECT_EQ(settings->ResponseType(GmtType::Roads), GmtResponseType::PropertyNotFound);
    EXPECT_EQ(settings->ResponseType(GmtType::Npcs), GmtResponseType::ConfigNotFound);
    EXPECT_EQ(settings->ResponseType(GmtType::Clothing), GmtResponseType::ConfigNotFound);
    EXPECT_EQ(settings->ResponseType(GmtType::Settlements), GmtResponseType::PropertyFound);
    // One line for the bytes that could not be read and one for each of the three missing entries.
    // Npcs comes before Roads and Clothing in the table, so it is reported first.
    ASSERT_EQ(lines.size(), 4u);
    EXPECT_EQ(lines[0], "Failed to parse DEFAULT_NPC_CONFIG of 1 bytes: not a valid message");
    EXPECT_EQ(lines[1], "<b><color=#ff0000>GMT Npcs</color></b>: ConfigNotFound");
}

TEST_F(GameMasterTest, KeepsTheLastGoodSettings) {
    Set("GameProperties", [](auto& all) { all.mutable_game_properties()->set_version_number("1.63.2"); });
    // The address is kept to see later that the list still holds the very same object.
    const auto* clothing = settings->Clothing().at(0).get();

    // Its templates are complete but have empty payloads, so taking them in spite of the result
    // would blank the version number.
    GmPage refused = CompletePage();
    refused.set_result(GmPage::BATCH_ID_NOT_LIVE);
    Download({refused});
    // A refusal ends the download; it is not asked again.
    EXPECT_EQ(requests.size(), 1u);
    EXPECT_TRUE(settings->IsInitialized());
    EXPECT_EQ(settings->VersionNumber(), "1.63.2");

    GmPage without = CompletePage();
    without.mutable_template_()->DeleteSubrange(0, 1);  // the game's own
    Download({without});
    // An incomplete download shows as not initialized, yet the values from before go on being
    // served, and the list is not replaced although this page has one.
    EXPECT_FALSE(settings->IsInitialized());
    EXPECT_EQ(settings->VersionNumber(), "1.63.2");
    EXPECT_EQ(settings->Clothing().at(0).get(), clothing);
}

TEST_F(GameMasterTest, EndsWithoutALastPage) {
    int pages = 0;
    server.On<PlatformClientAction::DOWNLOAD_GAME_MASTER_TEMPLATES>([&](const auto&, auto& reply) {
        ++pages;
        // Claims that more is to come on each page, with no templates and no progress.
        reply.set_result(GmPage::MORE_RESULTS);
    });
    const Task<> download = settings->RequestClientGmts();
    // The bound keeps the test from hanging should the download not give up by itself.
    for (int i = 0; i < 100 && !download.Done(); ++i) server.Step(200);
    EXPECT_TRUE(download.Done());
    // The limit must not be too tight either: more than 100 pages are fetched before it gives up.
    EXPECT_GT(pages, 100);
}

TEST_F(GameMasterTest, HasFallbacks) {
    // Nothing has been downloaded yet. This 100 is the fallback from the table of settings; a row
    // without one gives 0 or an empty text, as in the next two lines.
    EXPECT_EQ(settings->DiceMinigameResourceAmount(), 100);
    EXPECT_EQ(settings->MaxRoads(), 0u);
    EXPECT_EQ(settings->VersionNumber(), "");
    EXPECT_EQ(settings->DicePerMinigameRarity(), (std::vector<uint32_t>{1, 2, 3, 4, 5}));
    EXPECT_EQ(settings->GetGreaterRangeBoostPercentString(), "50%");
    // In seconds: four hours for the scout and one for the park harvest. A modifier without a
    // lifetime gives 0.
    EXPECT_EQ(settings->GetBoostLifetime(Modifier::SCOUT), 14400);
    EXPECT_EQ(settings->GetBoostLifetime(Modifier::PARK_HARVEST), 3600);
    EXPECT_EQ(settings->GetBoostLifetime(Modifier::MAYOR_DICE_ROLL), 0);
    EXPECT_EQ(settings->GetFeatureValue(FeatureFlags::HARVEST_COIN_SCALE_X), -1);

    // The template is there now but says nothing about the dice amount, so the message's own 0
    // replaces the fallback of 100.
    Set("GameProperties", [](auto& all) { all.mutable_game_properties()->set_max_daily_gold(3); });
    EXPECT_EQ(settings->DiceMinigameResourceAmount(), 0);  // as the server says
    // Rarity 5 has no entry, and that throws instead of giving a default.
    EXPECT_THROW(settings->GetSalvagedCardRp(Rarity::Rarity(5)), std::out_of_range);
}

TEST_F(GameMasterTest, ReadsTheSameInEveryLanguage) {
    Set("ModifierProperties", [](auto& all) {
        auto& modifiers = *all.mutable_modifier_properties();
        // Two entries, of which the first is read. German writes a decimal comma, so reading by
        // the player's language would not give 0.8 there.
        modifiers.set_park_harvest_strength("0.8,0.9");
        modifiers.set_scout_lifetime_seconds("7200,10800");
        // Text that is no number gives a lifetime of 0.
        modifiers.set_double_xp_lifetime_seconds("abc");
    });
    for (const char* language : {"English", "German"}) {
        Culture::SetCurrent(*Culture::OfLanguage(language));
        EXPECT_FLOAT_EQ(settings->ParkHarvestStrength(), 0.8f) << language;
    }
    // The culture is shared by the whole process, so it is set back for what runs next.
    Culture::SetCurrent(*Culture::OfLanguage("English"));
    EXPECT_EQ(settings->GetBoostLifetime(Modifier::SCOUT), 7200);
    EXPECT_EQ(settings->GetBoostLifetime(Modifier::DOUBLE_XP), 0);
}

TEST_F(GameMasterTest, SwitchesFeatures) {
    EXPECT_FALSE(settings->IsFeatureEnabled(FeatureFlags::TOTEMS_FEATURE));
    // Without a feature list, a question about a feature is answered with no and not logged.
    EXPECT_TRUE(lines.empty());
    Set("FeatureConfig", [](auto& all) {
        auto& status = *all.mutable_feature_config()->mutable_feature_status();
        // The value is compared with the second argument: 0 counts as on when none is given, but
        // matches neither -1 nor 1. By the same rule -1 is off and 2 is on when asked for 2.
        status["TOTEMS_FEATURE"] = 0;
        status["HEARTHLIGHT"] = -1;
        status["NEAREST_SETTLEMENT_FEATURE"] = 2;
    });
    EXPECT_TRUE(settings->IsFeatureEnabled(FeatureFlags::TOTEMS_FEATURE));
    EXPECT_FALSE(settings->IsFeatureEnabled(FeatureFlags::TOTEMS_FEATURE, -1));
    EXPECT_FALSE(settings->IsFeatureEnabled(FeatureFlags::TOTEMS_FEATURE, 1));
    EXPECT_FALSE(settings->IsFeatureEnabled(FeatureFlags::HEARTHLIGHT));
    EXPECT_TRUE(settings->IsFeatureEnabled(Feature::NEAREST_SETTLEMENT_FEATURE, 2));
    EXPECT_TRUE(lines.empty());
    // The list has arrived and lacks this name: still off, but now with a line in the log.
    EXPECT_FALSE(settings->IsFeatureEnabled(FeatureFlags::SOCIAL_V2));
    EXPECT_EQ(lines.size(), 1u);
}

TEST_F(GameMasterTest, CountsVictoryPoints) {
    BuildingEffect effect;
    effect.mutable_grant_vp_effect()->set_amount_at_level("1,2,3");
    // The amount of level 3 alone is 3. With the flag set the levels up to it are added up, 1 + 2
    // + 3 = 6.
    EXPECT_EQ(settings->GetAmountAtLevel(effect, 3, false, -1, 6), 3);
    EXPECT_EQ(settings->GetAmountAtLevel(effect, 3, true, -1, 6), 6);
    EXPECT_EQ(settings->GetAmountAtLevel(effect, 3, true, 1, 6), 6);  // contributions do not count yet

    GmPage page = CompletePage();
    ChangeTemplate(page, "FeatureConfig", [](auto& all) {
        (*all.mutable_feature_config()->mutable_feature_status())["BUILD_CONTRIBUTION_VP"] = 0;
    });
    ChangeTemplate(page, "SettlementProperties", [](auto& all) {
        // Rarity 0 gives 1 point a card and rarity 1 gives 2.
        all.mutable_settlement_properties()->set_contribution_rarity_vp("1,2");
        all.mutable_settlement_properties()->set_personal_plot_gold_costs("100,200,300");
    });
    Download({page});
    // Rarity 1 at six cards a level adds 2 * 6 = 12 to levels 2 and 3, but nothing to level 1: 30
    // in all.
    EXPECT_EQ(settings->GetAmountAtLevel(effect, 3, true, 1, 6), 1 + (2 + 12) + (3 + 12));
    (*effect.mutable_grant_vp_effect()->mutable_bonus_at_levels())[2] = 7;
    // Rarity 4 is past the end of "1,2", so the last entry holds and the sum is 30 again. The
    // bonus of level 2 is added once on the way to level 3.
    EXPECT_EQ(settings->GetAmountAtLevel(effect, 3, true, 4, 6), 30 + 7);

    Card::CardProto card;
    card.set_building_id(Known::Buildings.Monument);  // the monument takes fewer cards
    // Level 3 alone: 3 for the level and 1 for each of five cards. Without a card, as in the next
    // line, six cards are counted. The bonus of level 2 stays out.
    EXPECT_EQ(settings->GetAmountAtLevel(effect, 3, &card, false), 3 + 5 * 1);
    EXPECT_EQ(settings->GetAmountAtLevel(effect, 3, nullptr, false), 3 + 6 * 1);
    card.set_type(Card::FABLED_CARD);
    card.set_vp_per_card_override(9);
    // A fabled card's own value takes the place of the 1 that the list gives for rarity 0.
    EXPECT_EQ(settings->GetContributionRarityVp(0, &card), 9);

    // Counted from 0, and past the end the last price holds.
    EXPECT_EQ(settings->GetPersonalBuildingUpgradeCost(0), 100);
    EXPECT_EQ(settings->GetPersonalBuildingUpgradeCost(9), 300);
}

// Returns keys and enum names as they are, so the expected texts depend on no translation.
struct EffectTexts : IEffectTexts {
    std::string GetTextByKey(std::string_view key, std::string_view) const override {
        return std::string(key);
    }
    std::string GetResourceTypeString(Resource::ResourceType type) const override {
        return Resource::ResourceType_Name(type);
    }
    std::string FormatTime(int64_t seconds) const override { return std::to_string(seconds) + "s"; }
};

TEST(BuildingEffects, AreDescribedWithTheirNumbers) {
    const EffectTexts texts;
    BuildingEffect timed;
    timed.mutable_timed_grant_resource_effect()->set_resource_type(Resource::ResourceType(1));
    // Amounts of resources are in hundredths: level 2 has 420, shown as 4.2.
    timed.mutable_timed_grant_resource_effect()->set_amount_at_level("300,420");
    timed.mutable_timed_grant_resource_effect()->set_cooldown_at_level("3600,1800");
    const std::string resource = Resource::ResourceType_Name(Resource::ResourceType(1));
    // The underscores around the value vanish along with it and the number is set in bold. The
    // value in lower case is no placeholder and stays.
    EXPECT_EQ(ConvertBuildingEffectText("_ [Value] _ [RESOURCE] in [COOLDOWN], [value]", timed, 2, texts),
              "<b>4.2</b> " + resource + " in 1800s, [value]");

    BuildingEffect random;
    random.mutable_grant_random_resource_effect()->set_resource_at_level("500");
    // A text without a place for the value gets it appended.
    EXPECT_EQ(ConvertBuildingEffectText("+", random, 1, texts), "+<b>5</b>");
    EXPECT_EQ(ConvertBuildingEffectText("[VALUE] of any", random, 1, texts), "<b>5</b> of any");

    BuildingEffect loot;
    loot.mutable_grant_loot_package_effect();
    // A loot package counts as 1, but its text is left alone, placeholder included. An effect with
    // nothing set counts as 0.
    EXPECT_EQ(EffectAmount(loot, 3), 1);
    EXPECT_EQ(ConvertBuildingEffectText("[VALUE]", loot, 3, texts), "[VALUE]");
    EXPECT_EQ(EffectAmount(BuildingEffect(), 3), 0);
    BuildingEffect points;
    points.mutable_grant_vp_effect()->set_amount_at_level("1");
    // The last entry holds for the levels above it, so three levels give 1 + 1 + 1.
    EXPECT_EQ(EffectAmount(points, 3, true), 3);
    // The same sum over the highest possible level still fits 32 bits, but walking it level by
    // level would take billions of steps.
    EXPECT_GT(EffectAmount(points, INT32_MAX, true), 0) << "at once";
}

}  // namespace
}  // namespace Orvex
