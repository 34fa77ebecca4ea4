#include <gtest/gtest.h>

#include <set>

#include "avatar/AvatarContainer.h"
#include "avatar/AvatarLook.h"
#include "avatar/CustomUiAvatar.h"
#include "avatar/ProfileTextureGenerator.h"
#include "engine/core/Node.h"
#include "engine/render/Camera.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/gamemaster/ServerGmt.pb.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "rpc/gamemaster/GameMasterTemplateUpdate.h"
#include "services/player/PlayerApi.h"
#include "services/tests/TextMessage.h"
#include "standins/PlayedGame.h"
#include "standins/server/Player.h"

namespace Orvex {
namespace {

using namespace Inventory;
using StandIns::PlayedGame;

struct AvatarTest : testing::Test {
    PlayedGame game;
    Container* scope = nullptr;
    Node* scene = nullptr;

    void SetUp() override {
        // Logging in comes first, as the scene is taken from the game afterwards. Both pointers
        // lead into the game and are good only as long as it lives.
        game.LogIn();
        scope = &game.game.Scene();
        scene = &scope->Get<Node>();
    }
    // Each call adds another figure to the scene, so references from earlier calls can be compared
    // with later ones.
    AvatarContainer& Dress(const std::string& avatar, Faction::FactionColor faction = Faction::RED) {
        auto& figure = scene->Create<AvatarContainer>();
        figure.InitCustomizations(TextMessage<AvatarProto>(avatar), faction);
        return figure;
    }
    // Lists the clothes in the order of the channels, without their common prefix and with a space
    // after each, which is why the expected strings end in one. An id shorter than the prefix
    // would make substr throw.
    static std::string Worn(const AvatarContainer& figure) {
        std::string worn;
        for (const auto& channel : figure.tempProto().channels())
            worn += channel.clothing_id().substr(std::string("ClothingItem_").size()) + " ";
        return worn;
    }
    // Reads the colour from the material of the part, so it tests what is drawn and not what the
    // message says.
    static glm::vec4 ClothOf(const AvatarContainer& figure, Tailor::Slot slot) {
        return figure.Part(slot).SharedMaterial()->Vector("_Color");
    }
};

// The first three rows choose by numbers and the last two name their clothes. In the last row an
// unknown id for the lower body gives way to LowerA, while the three known ones stay.
TEST_F(AvatarTest, MessagesOfBothFormatsAreWorn) {
    const std::string channels =
        "channels { type: HAIR clothing_id: 'ClothingItem_HairBob' } channels { type: HEAD clothing_id: "
        "'ClothingItem_HeadCap' } channels { type: UPPER_BODY clothing_id: 'ClothingItem_UpperCloak' } ";
    for (const auto& [avatar, worn] : std::map<std::string, std::string>{
             {"gender: 2 hair_style: 3 ethnicity: 2", "HairBulb HeadD UpperB LowerB "},
             {"gender: 2 hair_style: 7", "HairBob HeadB UpperB LowerB "},
             {"gender: 1 hair_style: 5 ethnicity: 2", "HairMedCurly HeadC UpperA LowerA "},
             {channels + "channels { type: LOWER_BODY clothing_id: 'ClothingItem_LowerKilt' }",
              "HairBob HeadCap UpperCloak LowerKilt "},
             {channels + "channels { type: LOWER_BODY clothing_id: 'no such thing' }",
              "HairBob HeadCap UpperCloak LowerA "}})
        EXPECT_EQ(Worn(Dress(avatar)), worn) << avatar;

    // An empty message still has to give four channels, each with something to wear.
    const auto& stranger = Dress("");
    EXPECT_EQ(stranger.tempProto().channels_size(), 4);
    for (const auto& channel : stranger.tempProto().channels()) EXPECT_FALSE(channel.clothing_id().empty());
    // One channel is missing, another stands there twice.
    const auto& mixed = Dress(channels + "channels { type: HAIR }");
    // The lower body is the missing one here, since the channels above name only hair, head and
    // upper body.
    EXPECT_FALSE(mixed.GetProtoChannel(LOWER_BODY).clothing_id().empty());
}

TEST_F(AvatarTest, ClothShowsTheFactionUnlessItWasForSale) {
    const auto& palette = scope->Get<UniversalAvatarSettings>();
    // The other three channels are there without an id, so that only the upper body differs
    // between the figures.
    const auto wearing = [](const char* upper) {
        return std::string(
                   "channels { type: HAIR } channels { type: HEAD } channels { type: LOWER_BODY } "
                   "channels { type: UPPER_BODY clothing_id: 'ClothingItem_") +
               upper + "' }";
    };
    const auto& red = Dress(wearing("UpperA"), Faction::RED);
    const auto& blue = Dress(wearing("UpperA"), Faction::BLUE);
    EXPECT_EQ(ClothOf(red, Tailor::Upper), palette.FindFactionColor(Faction::RED));
    EXPECT_EQ(ClothOf(blue, Tailor::Upper), palette.FindFactionColor(Faction::BLUE));
    // A faction without a colour of its own is expected to look like the unset one.
    EXPECT_EQ(ClothOf(Dress(wearing("UpperA"), Faction::TEST_FACTION), Tailor::Upper),
              palette.FindFactionColor(Faction::UNSET_FACTION));
    // White as the material's colour, though Dress makes this figure red by default.
    EXPECT_EQ(ClothOf(Dress(wearing("UpperRoyal")), Tailor::Upper), kWhite);
}

TEST_F(AvatarTest, ShapesAreWholeWeightsOfBodies) {
    auto& figure = Dress("");
    // Fractions are cut off and not rounded, so 33.9 becomes 33, and -0.5 becomes 0 before it is
    // stored as unsigned. The third value of the channel is 20, the fourth number of the list and
    // not the third. The second list goes to the lower body.
    figure.SetBodyShape({{33.9f, -0.5f, 10, 20}, {7}});
    const auto& upper = figure.GetProtoChannel(UPPER_BODY);
    EXPECT_EQ(upper.blend_value1(), 33u);
    EXPECT_EQ(upper.blend_value2(), 0u);
    EXPECT_EQ(upper.blend_value3(), 20u);
    EXPECT_EQ(figure.GetProtoChannel(LOWER_BODY).blend_value1(), 7u);
    // Hair has no shape to change: the 50 must leave its value at 0.
    figure.SetBlendShape(HAIR, 0, 50);
    EXPECT_EQ(figure.GetProtoChannel(HAIR).blend_value1(), 0u);
}

TEST_F(AvatarTest, EverythingInTheCatalogueCanBeWornAndEveryStateMoves) {
    auto& clothes = scope->Get<ClothingMappings>();
    int items = 0;
    // Counts the items met so far of each channel type. An item's index is its place among those
    // of its own type, so the first hair and the first head both have 0.
    std::map<int, int> places;
    const auto& somebody = Dress("");
    for (const auto& item : scope->Get<GameMasterTemplateUpdate>().Clothing()) {
        ++items;
        EXPECT_EQ(somebody.GetItemIndex(*item), places[item->channel_type()]++);
        ASSERT_TRUE(clothes.Contains(item->id())) << item->id();
        // The difference makes a slot of the channel type, which works only while both enums run
        // in the same order: hair, head, upper, lower.
        const auto mesh =
            clothes.TailorFor(false).Make(Tailor::Slot(item->channel_type() - HAIR), item->id());
        EXPECT_GT(mesh->triangles.size(), 100u) << item->id();
        // One bond for each vertex, or the two lists would no longer match by index.
        EXPECT_EQ(mesh->bonds.size(), mesh->vertices.size()) << item->id();
        // What is for sale keeps its own colours.
        if (item->store_item_id().empty() || item->channel_type() < UPPER_BODY) continue;
        // Looks up the vertices through the triangles, from the first index to the end of range 0,
        // and wants 0 as the first texture coordinate of each.
        for (uint32_t i = 0; i < mesh->RangeAt(0).count; ++i)
            ASSERT_EQ(mesh->uv[mesh->triangles[i]].x, 0) << item->id();
    }
    // Also notices a catalogue that came out empty, for which the loop above would pass without
    // checking anything. The number has to change along with the catalogue.
    EXPECT_EQ(items, 48);
    // Find answers an unknown state with a motion without moves, so a misspelt or missing state
    // shows up here as an empty list and not as an error.
    for (const char* state :
         {"Idle", "Walk", "Run", "Drop", "HeelClick", "TreasureBoxSurprise", "Portrait", "Character_Creation",
          "Council Idle", "Waving", "Clapping", "Tradebox_Received", "Tradebox_Open", "NPC_Accept_Trade",
          "NPC_Accept_Quest", "Cheer", "Point", "Sit"})
        EXPECT_FALSE(clothes.MotionsOf("AvatarContainer").Find(state).moves.empty()) << state;
}

TEST_F(AvatarTest, PortraitsAreTakenOneAFrameAndKept) {
    auto& generator = scene->Create<ProfileTextureGenerator>();
    Picture* pictures[4];
    for (auto& picture : pictures) picture = &scene->Create<Picture>();
    const auto faces = [](int gender) {
        AvatarProto avatar;
        avatar.set_gender(gender);
        return avatar;
    };
    // The requests are numbered from 1 in the order they are made, whatever their size.
    EXPECT_EQ(generator.SetProfileImageLarge(*pictures[0], faces(1), Faction::RED), 1);
    // The gender is i % 2 + 1: pictures 1 and 3 show gender 2 and picture 2 shows gender 1. So the
    // three small ones need only two portraits.
    for (int i = 1; i < 4; ++i)
        EXPECT_EQ(generator.SetProfileImage(*pictures[i], faces(i % 2 + 1), Faction::RED), i + 1);
    const auto shown = [&] {
        return std::ranges::count_if(pictures, [](Picture* picture) { return picture->Shown() != nullptr; });
    };
    // The large one comes last; the third small one shows whom the first one has shown already.
    for (const int count : {1, 2, 4}) {
        // The first frame fills picture 1 and the second picture 2. The third fills both picture
        // 3, whose portrait is there already, and the large picture 0.
        game.Step();
        EXPECT_EQ(shown(), count);
    }
    // The same texture and not merely an equal one, which shows that the portrait was kept.
    EXPECT_EQ(pictures[1]->Shown()->texture, pictures[3]->Shown()->texture);

    const auto& nobody = AvatarProto::default_instance();
    generator.SetProfileImage(*pictures[1], faces(2), Faction::BLUE);
    generator.SetProfileImage(*pictures[2], faces(1), Faction::BLUE);
    // The later request for nobody must win over the one just before it: picture 2 ends up empty,
    // even though it showed somebody earlier.
    generator.SetProfileImage(*pictures[2], nobody, Faction::BLUE);
    game.Run(0.2);
    EXPECT_TRUE(pictures[1]->Shown());
    EXPECT_FALSE(pictures[2]->Shown());
    int called = 0, without = 0;
    std::optional<Sprite> one;
    const auto take = [&](const AvatarProto& avatar) {
        generator.TakeProfileSprite(avatar, Faction::RED, [&](int, std::optional<Sprite> sprite) {
            ++called;
            without += !sprite;
            // Keeps the sprite that came last, so that there is one to give back below.
            if (sprite) one = sprite;
        });
    };
    // Makes 18 requests, one for nobody and 17 for the same face. Of the 17 answers that are
    // expected, just one comes without a sprite.
    take(nobody);
    for (int i = 0; i < 17; ++i) take(faces(1));
    game.Run(1);
    EXPECT_EQ(called, 17);
    EXPECT_EQ(without, 1);
    // With one sprite given back, the next request must not add to the answers without one.
    generator.ReturnProfileSprite(one);
    take(faces(1));
    game.Run(1);
    EXPECT_EQ(without, 1);
}

TEST_F(AvatarTest, PeopleInPicturesGoWhenTheyAreHidden) {
    auto& picture = scene->Create<CustomUiAvatar>();
    // Nobody is there to be scaled yet. The call must do no harm and must not create anybody
    // either, so the scale is set again once there is an avatar.
    picture.SetAvatarScale(2);
    EXPECT_FALSE(picture.CharacterContainer());
    picture.SetAvatar({});
    picture.SetAvatarScale(2);
    EXPECT_EQ(picture.CharacterContainer()->Host().LocalScale().x, 2);
    picture.Hide();
    game.Step();
    // Showing the picture again doesn't bring back the person who went when it was hidden.
    picture.Show();
    EXPECT_FALSE(picture.CharacterContainer());
}

TEST_F(AvatarTest, PeopleAreDrawnOnlyInPicturesThatShow) {
    // The group above the picture is what gets hidden later, so the picture has to notice that a
    // parent is out of sight.
    auto& group = scene->Create<CanvasGroup>();
    auto& picture = group.Host().Create<CustomUiAvatar>();
    int drawn = 0;
    picture.Eye().Get<Camera>()->beforeDraw.Add([&] { ++drawn; });
    game.Step();
    // Reading the counter also sets it to 0, so that the next check counts only the frames drawn
    // while the group is hidden.
    EXPECT_GT(std::exchange(drawn, 0), 0);
    group.SetShown(false);
    game.Run(0.5);
    EXPECT_EQ(drawn, 0);
    group.SetShown(true);
    game.Step();
    EXPECT_GT(drawn, 0);
}

TEST_F(AvatarTest, CamerasStandWhereTheModeSays) {
    auto& eye = scene->Create<AvatarCameraRenderer>(CameraMode::LockupView);
    // One reference serves for the whole test, as a change of mode must adjust the same camera and
    // not replace it.
    const auto& camera = *eye.Host().Get<Camera>();
    EXPECT_EQ(camera.orthographicSize, 1);
    eye.SetCameraMode(CameraMode::ProfileView);
    EXPECT_FALSE(camera.Enabled());
    EXPECT_EQ(eye.Host().LocalPosition(), glm::vec3(-0.15f, 6.65f, 8));
    // The number 8 must leave the camera off. It takes SeasonEndV2 after that to turn it on again,
    // with a size of its own.
    eye.SetCameraMode(CameraMode(8));
    EXPECT_FALSE(camera.Enabled());
    eye.SetCameraMode(CameraMode::SeasonEndV2);
    EXPECT_TRUE(camera.Enabled());
    EXPECT_EQ(camera.orthographicSize, 4.5f);
}

TEST_F(AvatarTest, PlayersNameThemselves) {
    game.WaitFor("menuButton");
    game.Run(1);
    game.ui.Press("menuButton");
    game.WaitFor("nicknameButton");
    game.Run(0.5);
    game.ui.Press("nicknameButton");
    game.WaitFor("saveButton");
    game.Run(0.5);
    const auto save = [&](const char* name, const char* confirmed) {
        game.ui.Type("inputField", name);
        game.ui.Type("confirmInputField", confirmed);
        game.ui.Press("saveButton");
        game.Run(1);
    };
    // The names differ in one letter. The next try has two equal names, so the complaint is about
    // the brackets.
    save("Maja", "Maya");
    EXPECT_EQ(game.ui.Read("warning"), "Name and confirmed name must match.");
    save("(Maja)", "(Maja)");
    EXPECT_EQ(game.ui.Read("warning"), "This nickname is invalid, please choose another.");
    // The request gets lost at first. The name must arrive all the same by the end of the longer
    // run, and the window must have closed by itself.
    game.outside.plugin.Misbehave(StandIns::Fault::Lost, int(Method::SET_PLAYER_NICKNAME), 12);
    save("Maja", "Maja");
    game.Run(15);
    EXPECT_FALSE(game.ui.Visible("saveButton"));
    EXPECT_EQ(scope->Get<PlayerApi>().Player().nickname(), "Maja");
}

TEST(AvatarLookTest, NewcomersLookTheSameAfterEachStart) {
    std::set<std::string> looks;
    // Each round starts a new game. Equal looks fall together in the set, so two starts that agree
    // leave a single entry.
    for (int start = 0; start < 2; ++start) {
        StandIns::PlayedGame game;
        game.LogIn();
        game.Run(1);
        game.With([&](StandIns::Player& player) {
            // A failed ASSERT leaves only this lambda; the loop and the check of the size still
            // run.
            ASSERT_TRUE(player.Find<AvatarProto>());
            looks.insert(player.Find<AvatarProto>()->ShortDebugString());
        });
    }
    EXPECT_EQ(looks.size(), 1u) << testing::PrintToString(looks);
}

TEST(AvatarLookTest, OlderColoursBecomeTheNearestOfToday) {
    const Gradient grey({{{0, 0, 0}, 0}, {{1, 1, 1}, 1}}), reversed({{{1, 1, 1}, 0}, {{0, 0, 0}, 1}});
    // The gradient is compared at steps of a tenth. So 0.31 lands on 0.3, and the grey at 0.2 is
    // found at 0.8 in the reversed gradient, where 1 - 0.8 = 0.2.
    EXPECT_FLOAT_EQ(AvatarLook::ColorConversion(0.31f, grey, grey), 0.3f);
    EXPECT_FLOAT_EQ(AvatarLook::ColorConversion(0.2f, grey, reversed), 0.8f);
    EXPECT_FLOAT_EQ(AvatarLook::ColorConversion(1, grey, grey), 0.9f);  // the end is no sample
    EXPECT_EQ(AvatarLook::ColorConversion(1, grey, grey, 0), 0);

    // The message counts from one and the model from zero: hair colour 1.5 becomes 0.5, style 1
    // becomes 0 and ethnicity 2 becomes 1. The eye colour isn't set and stays 0 instead of falling
    // below it.
    const AvatarProto model = AvatarLook::ConvertToClientModel(
        TextMessage<AvatarProto>("hair_color: 1.5 hair_style: 1 ethnicity: 2"));
    EXPECT_EQ(model.hair_color(), 0.5f);
    EXPECT_EQ(model.hair_style(), 0);
    EXPECT_EQ(model.ethnicity(), 1u);
    EXPECT_EQ(model.eye_color(), 0);
}

}  // namespace
}  // namespace Orvex
