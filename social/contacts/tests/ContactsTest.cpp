#include <gtest/gtest.h>

#include "engine/device/StoredSettings.h"
#include "engine/ui/ListView.h"
#include "protocol/server/World.pb.h"
#include "protocol/social/SocialV2.pb.h"
#include "runtime/Epoch.h"
#include "social/Friends.h"
#include "social/SocialPackage.h"
#include "social/contacts/ContactInvites.h"
#include "social/contacts/ManualPermission.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using Corvane::Platform::Protos::SocialSettings;
using ContactPlayer = Corvane::Platform::Protos::SyncContactListResponse::ContactPlayerProto;
using StandIns::Phone;

// "One" and "Same" both come down to the id "a@x", since the least e-mail address is taken and
// numbers don't count beside it; only the first of them stays. The entry without a name and the
// one without an address go too.
TEST(ContactSyncTest, LeavesOutWhoCanNotBeCompared) {
    const auto kept = ContactSync::FilterContactList({{"One", {"b@x", "a@x"}, {}},
                                                      {"Same", {"a@x"}, {"1"}},
                                                      {"", {"c@x"}, {}},
                                                      {"Nowhere", {}, {}},
                                                      {"Two", {}, {"2"}}});
    ASSERT_EQ(kept.size(), 2u);
    EXPECT_EQ(kept[0].Name + kept[1].Name, "OneTwo");
}

TEST(ContactSyncTest, KnowsWhoCanBeInvited) {
    const std::vector<ContactInfo> contacts{{"Ada", {"a"}, {}}};
    struct Player {
        bool here = false, isNew = false, isSelf = false, isFriend = false;
    };
    // Packs the result into one number: the tens are the contact type, the ones tell whether the
    // player is newly signed up, and 0 means that nobody can be invited. So 31 is type 3 and new.
    const auto find = [&](const char* id, std::initializer_list<Player> players, bool wasAsked = false) {
        ContactPlayer found;
        found.set_contact_id(id);
        if (wasAsked) found.set_status(found.INVITED);
        for (const Player& player : players) {
            auto& entry = *found.add_player();
            entry.set_is_calling_game_player(player.here);
            entry.set_is_newly_signed_up_player(player.isNew);
            entry.set_is_self(player.isSelf);
            entry.set_is_friend(player.isFriend);
        }
        const auto contact = ContactSync::GetInvitableContact(found, contacts);
        return contact ? int(contact->ContactType) * 10 + contact->IsNewlySignedUp : 0;
    };
    EXPECT_EQ(find("a", {}), 10);
    // Type 2 without the mark for new: signing up for another game doesn't count as new in this
    // one.
    EXPECT_EQ(find("a", {{.isNew = true}}), 20) << "new in another game";
    // One player who is both here and new is enough, whatever the other two entries say.
    EXPECT_EQ(find("a", {{}, {.here = true}, {.here = true, .isNew = true}}), 31);
    // From here on each case has one reason against an invitation: a friend already, the player
    // themselves, an invitation already sent, and an id that isn't in the address book.
    EXPECT_EQ(find("a", {{.here = true, .isFriend = true}}), 0);
    EXPECT_EQ(find("a", {{.isSelf = true}}), 0);
    EXPECT_EQ(find("a", {}, true), 0);
    EXPECT_EQ(find("somebody else", {}), 0);
}

TEST(ManualPermissionTest, ChoosesWhatFitsThePhone) {
    FrameLoop loop;
    Container scope(loop);
    Files files;
    scope.Instance(files);
    scope.Single<ManualPermissionInfoList>();
    auto& infos = scope.Get<ManualPermissionInfoList>();
    // Reads the real content before the list is replaced below, so it fails if the shipped
    // instructions no longer cover version 33.
    EXPECT_FALSE(infos.GetAndroidInstructions(PermissionType::READ_CONTACTS, 33).empty()) << "as shipped";
    // The ranges 26 to 30 and 29 to 31 overlap on purpose: 30 fits both, and the later entry has
    // to win. 32 fits none and gets the default. The entry for 40 fits but has no instructions, so
    // the default is expected there as well.
    infos.AndroidInfoList = {{"READ_CONTACTS", false, 26, 30, {}, {{"", "first"}}},
                             {"READ_CONTACTS", true, 0, 0, {}, {{"", "default"}}},
                             {"READ_CONTACTS", false, 29, 31, {}, {{"", "later"}}},
                             {"READ_CONTACTS", false, 40, 40, {}, {}}};
    const auto text = [&](int version) {
        return infos.GetAndroidInstructions(PermissionType::READ_CONTACTS, version).at(0).InstructionTextKey;
    };
    EXPECT_EQ(text(26), "first");
    EXPECT_EQ(text(30), "later");
    EXPECT_EQ(text(32), "default");
    EXPECT_EQ(text(40), "default");
    EXPECT_TRUE(infos.GetAndroidInstructions(PermissionType::UNSET, 30).empty());
}

struct AddressBookTest : testing::Test {
    // The menu has to be there before the signal opens the social package over it.
    AddressBookTest() {
        game.LogIn();
        game.WaitFor("menuButton");
        game.game.device.SignalsFor<OpenScreenSignal>().Fire(OpenScreenSignal{"SocialPackage"});
    }
    // Waits until the part can be pressed, since screens come and go over several frames, and then
    // gives the game half a second to react before the test goes on.
    void Press(const char* part) {
        game.WaitUntil([&] { return game.ui.CanPress(part); });
        game.ui.Press(part);
        game.Run(0.5);
    }
    // Copies the account inside With, so that the checks work on a snapshot and not on the
    // server's own object.
    StandIns::Account Account() {
        StandIns::Account account;
        game.With([&](auto& player) { account = player.Account; });
        return account;
    }
    StandIns::PlayedGame game;
};

TEST_F(AddressBookTest, PeopleAreFoundAndInvited) {
    Press("trial0");
    Press("setting");
    Press("yesButton");
    Press("yesButton");
    EXPECT_EQ(Account().social_settings().contact_list_consent(), SocialSettings::OPT_OUT);
    Press("phoneYesButton");
    game.WaitFor("field");
    game.ui.Type("field", "Ann 🌻 Example");
    Press("sendButton");
    // The flower is dropped but the spaces on both sides of it stay, hence two in a row.
    EXPECT_EQ(Account().social_settings().full_name(), "Ann  Example");

    const auto& list = game.ui.Get<ListView>("list");
    // Counted before any search, to compare with the full list after the invitation.
    const size_t all = list.Count();
    // Capitals on purpose: the search has to find the address regardless of case.
    game.ui.Type("search", "MARLOW@");
    game.Run(0.5);
    ASSERT_EQ(list.Count(), 1u);
    Press("inviteButton");
    Press("sendButton");
    Press("primaryButton");
    // Whoever was invited leaves the filtered list at once, and with the search emptied the full
    // list is shorter by exactly that one.
    EXPECT_EQ(list.Count(), 0u);
    game.ui.Type("search", "");
    game.Run(0.5);
    EXPECT_EQ(list.Count(), all - 1);
    // The new friend doesn't appear at a fixed moment, so the list is fetched again each second
    // until somebody is in it.
    game.WaitUntil([&] {
        game.game.Scene().Get<Friends>().Refresh();
        game.Run(1);
        return !game.game.Scene().Get<Friends>().All().empty();
    });

    // The last digits are enough to find this contact, but the message has to go to the whole
    // number. This invitation leaves through the phone's text messages and not through the server.
    game.ui.Type("search", "5550100");
    game.Run(0.5);
    Press("inviteButton");
    Press("phoneYesButton");
    ASSERT_EQ(game.outside.phone.texts.size(), 1u);
    EXPECT_EQ(game.outside.phone.texts[0].first, "+49 30 5550100");
    Press("closeButton");
    game.WaitUntil([&] { return game.ui.Read("result") == "Contacts: ended"; });
}

// Goes in by the same button three times in one game, because each round depends on what the one
// before left behind. The first ends at the game's own question, the second at the phone's, and
// the third reaches the list.
TEST_F(AddressBookTest, WhoeverRefusesIsLeftAlone) {
    Press("trial0");
    Press("yesButton");
    Press("noButton");
    game.WaitUntil([&] { return game.ui.Read("result") == "Contacts: ended"; });
    EXPECT_EQ(Account().social_settings().contact_list_consent(), SocialSettings::OPT_IN);

    // The first question was answered; now there is only the other.
    Press("trial0");
    Press("yesButton");
    Press("phoneNoButton");
    Press("primaryButton");
    game.WaitUntil([&] { return game.ui.Read("result") == "Contacts: ended"; });
    // The phone has refused once and won't ask again, so the way now leads through its settings:
    // the player goes there, switches contacts on and comes back to the game.
    Press("trial0");
    Press("yesButton");
    Press("phoneSettingsButton");
    Press("phoneContacts");
    Press("phoneDoneButton");
    game.WaitFor("search");
}

TEST_F(AddressBookTest, ComparesAgainOnlyWhenItIsTime) {
    // With the permission given beforehand, a missing timestamp is the only thing that can hold
    // the sync back.
    game.outside.phone.SetAllowed(Phone::kContacts, true);
    auto& settings = game.game.Scene().Get<StoredSettings>();
    const auto last = [&] { return settings.GetString(ContactSync::LastSyncTimestampKey); };
    Press("trial2");
    EXPECT_EQ(last(), "") << "never, unless the player began";
    auto& sync = game.game.Scene().Get<ContactSync>();
    const int64_t now = Utils::Epoch::CurrentLong() * 1000;
    settings.SetString(ContactSync::LastSyncTimestampKey, std::to_string(now - 5000));
    // The interval has to be exceeded, not just reached: after 5000 ms a limit of 5000 isn't over
    // yet, but one of 4999 is.
    EXPECT_FALSE(sync.ShouldRefresh(5000));
    EXPECT_TRUE(sync.ShouldRefresh(4999));
    // Long ago, but not empty: the player did begin once, so this time opening the screen has to
    // sync.
    settings.SetString(ContactSync::LastSyncTimestampKey, "1");
    Press("trial2");
    game.WaitUntil([&] { return last() != "1"; });
    EXPECT_GE(std::stoll(last()), now);
}

}  // namespace
}  // namespace Orvex
