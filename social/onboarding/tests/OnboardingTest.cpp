#include "social/onboarding/Onboarding.h"

#include <gtest/gtest.h>

#include "engine/text/Culture.h"
#include "protocol/server/World.pb.h"
#include "protocol/social/Social.pb.h"
#include "services/social/SocialApi.h"
#include "social/crossgame/SocialTexts.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using Corvane::Platform::Protos::SocialSettings;

struct OnboardingTest : testing::Test {
    OnboardingTest() {
        game.LogIn();
        game.WaitFor("menuButton");
    }
    // Waits first, as the button may be on a page that is still to come. The half second
    // afterwards lets the game react before the caller looks.
    void Press(const char* part) {
        game.WaitUntil([&] { return game.ui.CanPress(part); });
        game.ui.Press(part);
        game.Run(0.5);
    }
    // A task only gets on while the game runs. It is taken by value, so callers move theirs in and
    // assign a new one before they use the variable again.
    template <class T>
    T Finish(Task<T> task) {
        game.WaitUntil([&] { return task.Done(); });
        return task.Take();
    }
    Scoped& Host() { return game.game.Scene().Get<SocialTexts>(); }
    // Gives a copy of the moment, so it has to be asked for again after each step.
    StandIns::Account Account() {
        StandIns::Account account;
        game.With([&](auto& player) { account = player.Account; });
        return account;
    }
    StandIns::PlayedGame game;
    // Refers into the game and so has to be declared after it.
    std::map<std::string, int, std::less<>>& outcomes = game.outside.server.World().Outcomes;
};

TEST_F(OnboardingTest, FeaturesAreIntroducedOnce) {
    outcomes["SavePlayerSettingsOutProto"] = 2;
    auto showing = IntroduceFeatures(Host(), true);
    game.WaitFor("features");
    EXPECT_FALSE(game.ui.Visible("rollout"));
    Press("continueButton");
    game.Run(1);
    EXPECT_TRUE(game.ui.Visible("error")) << "the server doesn't know yet";
    outcomes.clear();
    // The page has stayed open after the failure, so the same button tries again.
    Press("continueButton");
    EXPECT_TRUE(*Finish(std::move(showing)));
    EXPECT_EQ(Account().completed_tutorials_size(), 2) << "contacts aren't for minors";
    // Both steps are kept by now, so the flow ends with false and no button is needed.
    EXPECT_FALSE(*Finish(IntroduceFeatures(Host(), true)));
    // For an adult one step is still missing, so the page comes once more, now with the rollout.
    showing = IntroduceFeatures(Host(), false);
    game.WaitFor("rollout");
    Press("continueButton");
    EXPECT_TRUE(*Finish(std::move(showing)));
}

TEST_F(OnboardingTest, ConsentIsWhatTheServerHasAgreedTo) {
    int changes = 0;
    game.game.Scene().SignalsFor<ConsentStatusChanged>().Handlers<ConsentStatusChanged>().Add(
        [&](const ConsentStatusChanged&) { ++changes; });
    outcomes["SetAccountSettingsOutProto"] = 2;
    auto asking = IntroduceOnlineStatus(Host());
    Press("yesButton");
    // Only the second page has a noButton, which shows that this has gone back a page and not
    // ended the flow.
    game.ui.Back();  // to the first page
    game.Run(0.5);
    EXPECT_FALSE(game.ui.Visible("noButton"));
    Press("yesButton");
    Press("noButton");
    EXPECT_EQ(Finish(std::move(asking)).Error(), "Failed to set consent status with result ERROR_UNKNOWN");
    EXPECT_EQ(changes, 0);

    outcomes.clear();
    asking = IntroduceOnlineStatus(Host());
    Press("yesButton");
    Press("noButton");
    EXPECT_EQ(Finish(std::move(asking))->value(), false);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(Account().social_settings().online_status_consent(), SocialSettings::OPT_OUT);
    // A refusal is an answer too: the flow succeeds with an empty optional and doesn't ask again.
    EXPECT_FALSE(Finish(IntroduceOnlineStatus(Host()))->has_value());
}

TEST_F(OnboardingTest, StepsCompletedTogetherAreAllKept) {
    auto& service = game.game.Scene().Get<OnboardingService>();
    // Both are under way before either is finished, so neither may write over the other's steps.
    // PROFILE is given twice and counts once: three entries, two steps kept.
    auto one = service.CompleteTutorials({SocialSettings::PROFILE, SocialSettings::PROFILE});
    auto other = service.CompleteTutorials({SocialSettings::ADDRESS_BOOK_IMPORT});
    EXPECT_EQ(Finish(std::move(one)) + Finish(std::move(other)), "");
    EXPECT_EQ(Account().completed_tutorials_size(), 2);
}

TEST_F(OnboardingTest, FollowsTheDevicesLanguage) {
    struct Case {
        const char *language, *country, *code, *culture;
    };
    // The code joins language and country as they are, while the culture falls back: German in AT
    // gives "de-AT" but "de-DE", and an unknown language counts as English.
    for (const Case& one : {Case{"Hebrew", "IL", "iw", "en-US"},
                            {"ChineseSimplified", "CN", "zh", "en-US"},
                            {"German", "AT", "de", "de-DE"},
                            {"Klingon", "US", "en", "en-US"}}) {
        const auto locale = game.game.Scene().Make<LocaleService>();
        locale->debugLanguage = one.language;
        locale->debugCountryCode = one.country;
        EXPECT_EQ(locale->LanguageCountryCode(), std::string(one.code) + "-" + one.country);
        EXPECT_EQ(locale->CurrentCultureInfo().name, one.culture);
    }
    auto& texts = game.game.Scene().Get<SocialTexts>();
    EXPECT_EQ(texts.Text("last_played_today"), "today");
    EXPECT_EQ(texts.Text("All our games"), "All our games") << "the game's own";
    EXPECT_EQ(texts.FormatBig(int64_t(1234567)), "1,234,567");
    // Fractions are rounded to one decimal, whole numbers get none.
    EXPECT_EQ(texts.FormatBig(1234.56), "1,234.6");
}

}  // namespace
}  // namespace Orvex
