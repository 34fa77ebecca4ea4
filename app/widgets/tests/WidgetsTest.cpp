/*
 * Checks how widgets react to new values, touches, signals and passing time. The fixture fills the
 * scripted server's container with the services they look up, builds a scene with a canvas in it
 * and stops the clock at a fixed second. A typical test creates a widget under that canvas,
 * changes it, steps the server and reads the outcome from the widget itself or through a UiDriver.
 * Much of the work is done during a step, so the steps between a change and its check are part of
 * the test.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "app/localization/LocalizationManager.h"
#include "app/screens/ButtonWithChildren.h"
#include "app/screens/ReturnToMenuStateBehaviour.h"
#include "app/startup/SettingsTolkaController.h"
#include "app/widgets/AspectRatio.h"
#include "app/widgets/BarGraph.h"
#include "app/widgets/ButtonAnimator.h"
#include "app/widgets/DragSpin.h"
#include "app/widgets/DynamicSpriteSheet.h"
#include "app/widgets/FactionVisuals.h"
#include "app/widgets/FeatureLockedItem.h"
#include "app/widgets/FormatReplacer.h"
#include "app/widgets/ImageWrapper.h"
#include "app/widgets/ModelPictures.h"
#include "app/widgets/RarityVisuals.h"
#include "app/widgets/ScaleToFitParent.h"
#include "app/widgets/ScrollableDropdown.h"
#include "app/widgets/TextLinkSupport.h"
#include "app/widgets/ToggleSwitch.h"
#include "app/widgets/UITimer.h"
#include "app/widgets/UrlImageLoader.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/StoredSettings.h"
#include "engine/device/tests/TestFolder.h"
#include "engine/net/Http.h"
#include "engine/paint/Sprite.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiDriver.h"
#include "engine/ui/UiInput.h"
#include "protocol/gamemaster/HexFaction.pb.h"
#include "protocol/player/Rarity.pb.h"
#include "rpc/tests/ScriptedServer.h"
#include "runtime/data/Mappings.h"
#include "services/inventory/IInventoryManager.h"

namespace Orvex {
namespace {

// Stands in for the inventory, with a set of open features that a test edits directly. Editing it
// sends no signal, so a test that needs one has to fire it.
struct Unlocks : IInventoryManager {
    bool IsClientFeatureAvailable(std::string_view flag) const override { return open.contains(flag); }
    // The transparent comparator lets a string_view be looked up without making a string of it
    // first.
    std::set<std::string, std::less<>> open;
};

// The order of the members matters, as they are destroyed from the last to the first: the scene
// goes before the unlocks and the server whose container it uses, and the folder goes last.
struct WidgetsTest : testing::Test {
    WidgetsTest() {
        scope.Single<Files>(std::filesystem::path(folder), "content");
        // The path comes from Files, so Files has to be registered before this line.
        scope.Single<StoredSettings>(scope.Get<Files>().Data() / "settings.json");
        scope.Single<Device>();
        scope.Single<Http>();
        scope.Single<Ui, LayoutSource>();
        scope.Single<PlatformAPI::LocalizationApi>();
        scope.Single<PlatformAPI::LocalizationManager>();
        // The fixture keeps the object itself, so that a test can change what is open after the
        // widgets have been made.
        scope.Instance<Unlocks, IInventoryManager>(unlocks);
        // Asked for once here, so that the manager exists before the first widget does.
        scope.Get<PlatformAPI::LocalizationManager>();
        scene = Node::MakeRoot(scope, "scene");
        root = &scene->Create<Canvas>().Host();
        Now(1'800'000'000);
    }
    // The stopped clock is shared by the whole process, so it has to be let go or later tests
    // would stay at this time.
    ~WidgetsTest() override { DateTime::StopClock(std::nullopt); }
    // Remembers the second as well, since Tick and the tests count on from it.
    void Now(int64_t seconds) { DateTime::StopClock(DateTime{Ticks(std::chrono::seconds(time = seconds))}); }
    // The stopped clock does not move by itself, so it is put forward before the step in which
    // widgets look at it.
    void Tick() {
        Now(time + 1);
        server.Step(1, 1.0);
    }

    TestFolder folder;
    ScriptedServer server;
    Container& scope = server.scope;
    Unlocks unlocks;
    int64_t time = 0;
    Own<Node> scene;
    Node* root;
};

// Covers the format of the remaining time, the order of the two events, a hidden timer and one
// that is started again by its own event.
TEST_F(WidgetsTest, TimersTellWhatIsLeft) {
    auto& timer = root->Create<UI::UITimer>();
    using namespace std::chrono;
    // From a day on the seconds are dropped, and zeros in between stay: 24 hours give "1d 0h 0m".
    // Seconds have two digits behind another unit, but not alone.
    const std::pair<seconds, const char*> cases[] = {{hours(26) + minutes(5), "1d 2h 5m"},
                                                     {hours(24), "1d 0h 0m"},
                                                     {hours(2) + minutes(5) + seconds(7), "2h 5m 07s"},
                                                     {minutes(59) + seconds(30), "59m 30s"},
                                                     {minutes(59), "59m 00s"},
                                                     {seconds(60), "1m 00s"},
                                                     {seconds(42), "42s"}};
    for (const auto& [left, text] : cases) {
        timer.SetTimeRemaining(left);
        EXPECT_EQ(timer.Text(), text);
    }
    std::string events;
    timer.OnTimerExpired.Add([&] { events += "e"; });
    timer.OnTimerFinishedCountingDown.Add([&] { events += "f"; });
    // With the flag, five seconds count as expired at once, though not as counted down: there is
    // an "e" and no "f".
    timer.SetTimerExpiration(time + 5, true);  // less than the buffer
    EXPECT_EQ(events, "e");
    timer.SetTimerExpiration(time + 3);
    timer.Hide();  // the clock goes on
    // One of the three seconds passes while the timer is hidden, so two are left when it shows
    // again.
    Tick();
    timer.Show();
    EXPECT_EQ(timer.Text(), "2s");
    // Two ticks would reach zero. The other two prove that neither event comes a second time.
    for (int i = 0; i < 4; ++i) Tick();
    EXPECT_EQ(timer.Text(), "0s");
    // The first "e" is from the call with the buffer, and "ef" from the countdown: expired comes
    // before finished.
    EXPECT_EQ(events, "eef");

    // One that is set anew as it ends goes on.
    Node &counting = root->AddChild(), &over = root->AddChild();
    timer.DisableOnExpiration = counting;
    timer.EnableOnExpiration = over;
    // Sets the timer anew from within its own event, while it is still dealing with the expiry.
    timer.OnTimerExpired.Add([&] { timer.SetTimeRemaining(minutes(1)); });
    timer.SetTimeRemaining(seconds(1));
    timer.Hide();
    Tick();
    timer.Show();
    EXPECT_EQ(timer.Text(), "1m 00s");
    // The new minute has to win over the expiry: the one node stays on and the other off, as for a
    // timer that runs.
    EXPECT_TRUE(counting.Active() && !over.Active());
    Tick();
    EXPECT_EQ(timer.Text(), "59s");
}

// The item switches off its own node, so it must still hear the signal while that node is
// inactive.
TEST_F(WidgetsTest, LockedItemsComeBackWhenTheirFeatureOpens) {
    Node& node = root->AddChild("shop");
    auto& item = node.Add<FeatureLockedItem>();
    item.RequiredFeatures = {"SHOP_VIEW"};
    server.Step();
    EXPECT_FALSE(node.Active());
    unlocks.open = {"SHOP_VIEW"};
    // The set was changed silently. It is this signal that makes the item look again.
    scope.SignalsFor<InventoryApiUpdatedSignal>().Fire(InventoryApiUpdatedSignal{});
    EXPECT_TRUE(node.Active());

    // Nobody tells when a season's features close.
    unlocks.open.clear();
    // Switching the parent off and on has the item check its feature again, without a signal.
    root->SetActive(false);
    root->SetActive(true);
    server.Step();
    EXPECT_FALSE(node.Active());
}

// A pressed link is opened through the Device, which keeps a list of the addresses. That list must
// hold the web address and nothing of the file link pressed before it.
TEST_F(WidgetsTest, OnlyWebLinksOpen) {
    auto& text = root->Create<TextLinkSupport>();
    UiDriver ui(scope);
    for (const char* link : {"file:///etc/passwd", "https://example.com/terms"}) {
        text.SetText(std::string("<link=\"") + link + "\">xxxxxxxxxxxxxxxxxxxxxxxx</link>");
        server.Step();
        ui.Press("TextLinkSupport");
    }
    EXPECT_THAT(scope.Get<Device>().openedUrls, testing::ElementsAre("https://example.com/terms"));

    // The second link is still set, so the middle of the text lies on it.
    const glm::vec2 at = text.Transform().WorldArea().Center();
    const auto touch = [&](PointerEvent::Phase phase) {
        // Pointer events count y from the opposite edge to the widget areas, hence the subtraction
        // from the height of the screen.
        scope.Get<Ui>().input->Handle(PointerEvent{1, {at.x, scope.Get<Ui>().ScreenSize().y - at.y}, phase});
        server.Step();
        return text.IsLinkHighlighted();
    };
    EXPECT_TRUE(touch(PointerEvent::Phase::Began));
    EXPECT_FALSE(touch(PointerEvent::Phase::Ended));
}

// Has the loader fetch pictures through a handler in place of the network, and checks what it
// shows after a success, an error and a refused address.
TEST_F(WidgetsTest, TheLastPictureAskedForCounts) {
    // The sizes differ so that a check can tell which picture is shown.
    Image red(glm::ivec2(2)), wide(glm::ivec2(6, 2));
    const auto bytes = [](const Image& image) {
        const auto png = image.EncodePng();
        return std::string(png.begin(), png.end());
    };
    scope.Get<Http>().standIn = [&](const HttpRequest& request) -> std::optional<HttpReply> {
        // The body is a proper picture in spite of the 404, so a loader that looked at the body
        // alone would show it.
        if (request.url.ends_with("missing")) return HttpReply{.status = 404, .body = bytes(red)};
        return HttpReply{.status = 200, .body = bytes(request.url.ends_with("wide") ? wide : red)};
    };
    auto& image = root->Create<UI::UrlImageLoader>();
    int loaded = 0;
    // Counts the times that loading ends; a start passes true and adds nothing.
    image.Loading.Add([&](bool loading) { loaded += !loading; });
    // Keeps the log quiet during the loads. The sink from before is kept and put back below.
    auto sink = Log::SetSink([](Log::Level, std::string_view) {});
    image.LoadImage("httpss://example.com/red");
    image.LoadImage("https://example.com/wide");
    server.Step(3);
    EXPECT_EQ(loaded, 1);
    EXPECT_EQ(image.Shown()->Size(), glm::vec2(6, 2));
    image.LoadImage("https://example.com/missing");  // no picture rather than that of another place
    server.Step(3);
    Log::SetSink(sink);
    EXPECT_FALSE(image.Shown());

    // An address that is not for the web is turned down at once, with no step needed.
    EXPECT_FALSE(image.ShowImage("file:///etc/hostname"));
    EXPECT_FALSE(image.IsLive());
    // The scheme may be in capitals. The call returns true before the picture is there, which
    // takes the steps below.
    EXPECT_TRUE(image.ShowImage("HTTPS://example.com/wide"));
    server.Step(3);
    EXPECT_TRUE(image.IsLive() && image.Shown());
}

// A sheet of 64 with cells of 32 has 2 x 2 = 4 places, after which GetSprite returns nothing.
TEST_F(WidgetsTest, SheetsHandOutEachCellOnce) {
    DynamicSpriteSheet sheet(64, 32);
    std::vector<Sprite> taken;
    while (auto sprite = sheet.GetSprite()) taken.push_back(*sprite);
    // An assertion that ends the test, since the lines below read the first two entries.
    ASSERT_EQ(taken.size(), 4u);
    EXPECT_EQ(taken[0].uv, (Rect{0.5f, 0.5f, 0.5f, 0.5f}));
    sheet.ReturnSprite(taken[1]);
    // Returned twice, the cell must still be free just once, or two pictures would share it: one
    // more sprite comes out and then none.
    sheet.ReturnSprite(taken[1]);
    EXPECT_TRUE(sheet.GetSprite());
    EXPECT_FALSE(sheet.GetSprite());
}

// Covers the shortened scores, the heights of the bars, the medals with ties, and the way back
// from the locked state.
TEST_F(WidgetsTest, FactionsCompareByTheirBars) {
    auto& graph = root->Create<BarGraph>();
    UiDriver ui(scope);
    graph.RefreshLeaderBoards({{"RED", 1500}, {"BLUE", 200}, {"YELLOW", 999999}});
    server.Step(10);
    // 999999 is 999.999 thousands, which rounds to 1,000.0 and stays with the "k".
    EXPECT_EQ(ui.Read("redScore") + " " + ui.Read("blueScore") + " " + ui.Read("yellowScore"),
              "1.5k 200 1,000.0k");
    EXPECT_GT(ui.Get<Panel>("redBar").Transform().Area().height,
              ui.Get<Panel>("blueBar").Transform().Area().height);
    // The leader's bar has the full height, and the others are measured against it.
    EXPECT_EQ(ui.Get<Panel>("yellowBar").Transform().Area().height, graph.MaxHeight);
    // A medal counts if its picture can be seen and has the theme's colour for that metal. The
    // theme must know the name, as the result is dereferenced.
    const auto hasMedal = [&](const char* part, const char* metal) {
        const auto& place = ui.Get<Picture>(part);
        return place.Alpha() > 0 && place.GetColor() == *Ui::In(scope).theme->FindColor(metal);
    };
    EXPECT_TRUE(hasMedal("yellowPlace", "gold") && hasMedal("redPlace", "silver") &&
                hasMedal("bluePlace", "bronze"));
    // All three are level at 100, yet the highest score to come is 999999, so nobody has won so
    // far.
    graph.ShowCounting({{"RED", 100}, {"BLUE", 100}, {"YELLOW", 100}}, 999999);
    EXPECT_FALSE(hasMedal("redPlace", "gold"));  // it is too early to tell
    // The count has reached the highest score, 7. Two share the gold, and yellow with two ahead of
    // it is third: the tie uses up the silver.
    graph.ShowCounting({{"RED", 7}, {"BLUE", 7}, {"YELLOW", 3}}, 7);
    EXPECT_TRUE(hasMedal("redPlace", "gold") && hasMedal("bluePlace", "gold") &&
                hasMedal("yellowPlace", "bronze"));
    graph.DisplayLockedResult();
    // Scores that arrive after the lock take it away and bring the bars back.
    graph.RefreshLeaderBoards({{"RED", 1500}, {"BLUE", 200}, {"YELLOW", 999999}});
    server.Step(10);
    EXPECT_TRUE(ui.Visible("redBar") && !ui.Visible("lockedState"));
    graph.RefreshLeaderBoards({});
    EXPECT_EQ(ui.Read("redScore"), "");
}

// Opens the month list twice and picks the same entry both times, then looks at the list of years
// and the short names of months.
TEST_F(WidgetsTest, DatesAreChosenFromLists) {
    auto& month = root->Create<ScrollableDropdown>();
    month.SetType(ScrollableDropdown::DropdownType::Month);
    int chosen = 0;
    month.OnOptionClicked.Add([&](int number) { chosen = number; });
    // Zero means that nothing has been chosen yet; months count from 1, so March is 3.
    EXPECT_EQ(month.Number(), 0);
    UiDriver ui(scope);
    ui.Press("ScrollableDropdown");
    server.Step();
    ui.Press("Mar");
    EXPECT_EQ(chosen, 3);
    // Wipes the number when the list opens, so that a 3 further down can only come from a second
    // click.
    month.OnOptionsOpened.Add([&] { chosen = 0; });
    ui.Press("ScrollableDropdown");
    server.Step();
    EXPECT_EQ(chosen, 0);
    ui.Press("options/Mar");  // the same again
    EXPECT_EQ(chosen, 3);
    auto& year = root->Create<ScrollableDropdown>();
    year.SetType(ScrollableDropdown::DropdownType::Year);
    // The list depends on the stopped clock: its second entry is five years before 2027.
    EXPECT_EQ(year.Options()[1], "2022");  // it is 2027
    EXPECT_EQ(year.Options().size(), 96u);
    EXPECT_EQ(ScrollableDropdown::GetAbbreviatedFromFullName("March"), "Mar");
    EXPECT_EQ(ScrollableDropdown::GetAbbreviatedFromFullName("Smarch"), std::nullopt);
}

// Looks are taken from the theme, or from a palette that a layout gives.
TEST_F(WidgetsTest, RaritiesAndFactionsHaveTheirLooks) {
    auto& text = root->Create<UI::RarityText>();
    UiDriver ui(scope);
    EXPECT_EQ(ui.Read("RarityText"), "Common");
    text.SetRarity(Rarity::LEGENDARY, true);
    EXPECT_EQ(ui.Read("RarityText"), "Legendary");
    // Text that names a rarity is shown the way that rarity is written, not as it was passed.
    text.SetText("EPIC");
    EXPECT_EQ(ui.Read("RarityText"), "Epic");
    auto& team = root->Create<UI::FactionTextColor>();
    team.SetFaction(Faction::RED);
    // Without a faction the colour must not stay that of the red one before.
    team.SetFaction(Faction::UNSET_FACTION);
    EXPECT_EQ(team.GetColor(), Ui::In(scope).theme->FindColor("wolf"));

    // Those of a layout.
    auto& stars = root->Create<UI::RarityTextColor>();
    stars.SetRarity(Rarity::UNCOMMON);
    // The rarity was set first, so the palette has to recolour at once: UNCOMMON takes its second
    // entry.
    stars.Configure({{"palette", {"#000000", "#112233"}}});
    EXPECT_EQ(stars.GetColor(), Rgb(0x112233));
    // The palette has two entries and RARE would need a third, so the theme's colour is used.
    stars.SetRarity(Rarity::RARE);
    EXPECT_EQ(stars.GetColor(), UI::RarityColors::GetRarityColor(*Ui::In(scope).theme, Rarity::RARE));
    team.Configure({{"palette", {"#112233"}}});
    EXPECT_EQ(team.GetColor(), Rgb(0x112233));
}

// A drag over the button moves the slider, and a press shrinks the target.
TEST_F(WidgetsTest, ButtonsTakeTheirNeighboursAlong) {
    auto& slider = root->Create<Slider>();
    auto& target = root->AddChild("target");
    auto& button = root->Create<UI::ButtonAnimator>();
    button.BtnSlider = slider;
    button.TargetSceneObject = target;
    // Mirrored on x, to prove that the press scales the size and keeps the sign: -1 becomes -0.95
    // and goes back to -1.
    target.SetLocalScale({-1, 1, 1});
    server.Step();
    UiDriver ui(scope);
    ui.Drag("ButtonAnimator", {60, 0});
    EXPECT_GT(slider.Value(), 0);
    button.OnPress({});
    server.Step(10);
    EXPECT_NEAR(target.LocalScale().x, -0.95f, 1e-3f);
    button.OnRelease({});
    server.Step(10);
    EXPECT_EQ(target.LocalScale().x, -1);
}

// The button changes a picture and an animator on nodes below it, by its kind of transition.
TEST_F(WidgetsTest, ButtonsChangeWhatLiesOnThem) {
    auto& button = root->Create<ButtonWithChildren>();
    auto& picture = button.Host().Create<Picture>();
    auto& animator = button.Host().Create<Animator>();
    button.transition = ButtonWithChildren::Transition::SpriteSwap;
    button.sprites[ButtonWithChildren::Disabled] = FindSprite("star");
    button.SetInteractable(false);
    server.Step();
    EXPECT_EQ(picture.Shown(), FindSprite("star"));
    // Only the disabled state was given a sprite, so the picture is empty again.
    button.SetInteractable(true);
    server.Step();
    EXPECT_FALSE(picture.Shown());
    button.transition = ButtonWithChildren::Transition::Animation;
    button.SetInteractable(false);
    server.Step(2);
    EXPECT_EQ(animator.State(), "Disabled");

    auto& lasting = root->Create<ToggleSwitch>();
    server.Step();
    EXPECT_EQ(lasting.Text(), "OFF");
    // The text for off comes first and that for on second.
    lasting.Configure({{"texts", {"Never", "Always"}}});
    // Leaves out the event, but the text has to follow all the same.
    lasting.SetOnWithoutNotify(true);
    server.Step();
    EXPECT_EQ(lasting.Text(), "Always");
}

// Each gaze gives the direction in which the sheep looks, once it has had 60 steps to turn.
TEST_F(WidgetsTest, TheSheepLooksAfterTheFinger) {
    auto& sheep = root->Create<SettingsTolkaController>();
    server.Step();
    const Rect area = sheep.Transform().WorldArea();
    const auto gaze = [&](glm::vec2 finger) {
        sheep.Math(finger.x, finger.y);
        server.Step(60);
        return sheep.Rotation() * glm::vec3(0, 0, 1);
    };
    const glm::vec3 ahead = gaze(area.Center());
    EXPECT_NEAR(ahead.z, 1, 1e-3f);  // where the camera is
    // Towards the right of the picture, which the camera sees from the other side.
    EXPECT_LT(gaze({area.Max().x + 300, area.Center().y}).x, -0.3f);
    EXPECT_GT(gaze({area.Center().x, area.Max().y + 300}).y, 0.3f);
}

// The behaviour is told one state and opens the world when the animator leaves it. Going on from
// Applause to Curtain must not open it again.
TEST_F(WidgetsTest, LeavingAStateLeadsToTheWorld) {
    std::vector<std::string> opened;
    scope.SignalsFor<OpenScreenSignal>().Handlers<OpenScreenSignal>().Add(
        [&](const OpenScreenSignal& signal) { opened.push_back(signal.Screen); });
    auto& way = scene->Create<ReturnToMenuStateBehaviour>();
    way.State = "Credits";
    // The test adds no animator of its own; the behaviour's node already has one.
    auto& animator = *way.Host().Get<Animator>();
    for (const char* state : {"Credits", "Applause", "Curtain"}) animator.Play(state);
    EXPECT_THAT(opened, testing::ElementsAre("WorldView"));
}

// Each replacement works on the result of the one before: "abba" becomes "bbbb" and then eight
// times "c". The other way round it would be "bccccb".
TEST_F(WidgetsTest, ReplacementsFollowEachOther) {
    auto& text = root->Create<FormatReplacer>();
    text.Replacements = {{"a", "b"}, {"b", "cc"}};
    text.SetText("abba");
    EXPECT_EQ(UiDriver(scope).Read("FormatReplacer"), "cccccccc");
}

TEST_F(WidgetsTest, ThingsSpinWithTheFinger) {
    root->Create<DragSpin>().SetTarget(scene->AddChild("card"));
    // A reference, so both checks read the rotation as it is by then.
    const glm::quat& turn = scene->Find("card")->LocalRotation();
    UiDriver(scope).Drag("DragSpin", {60, 0});
    EXPECT_LT(turn.y, -0.1f);
    server.Step(400);
    EXPECT_NEAR(turn.y, 0, 0.01f);
}

// Goes through the mappings and prints the key of an entry whose sprite is not found.
TEST_F(WidgetsTest, EveryBuildingHasItsModel) {
    scene->Create<ModelPictures>();
    InstallMappings(scope);
    for (const auto& [id, building] : scope.Get<BuildingMappings>())
        EXPECT_TRUE(FindSprite(building.RenderedSprite)) << id;
    for (const auto& [faction, sprite] : scope.Get<MonumentMappings>("MonumentIcons"))
        EXPECT_TRUE(FindSprite(sprite)) << faction;
}

// Covers scaling into a parent, pictures that start over at a limit, and the aspect ratio.
TEST_F(WidgetsTest, ElementsFitTheirPlace) {
    auto& place = root->AddChild("place").Add<RectTransform>();
    place.SetSize({300, 300});
    auto& fit = place.Host().Create<ScaleToFitParent>();
    fit.NaturalSize = {100, 200};
    server.Step();
    // The place allows 300/100 = 3 times the width and 300/200 = 1.5 times the height. This mode
    // takes the smaller, so that nothing sticks out; EnvelopeParent takes the larger.
    EXPECT_EQ(fit.Host().LocalScale().x, 1.5f);
    fit.Mode = ScaleToFitParent::AspectMode::EnvelopeParent;
    server.Step();
    EXPECT_EQ(fit.Host().LocalScale().x, 3);

    auto& wrapper = place.Host().Create<ImageWrapper>();
    wrapper.Transform().SetAnchoredPosition({-250, 30});
    wrapper.MaxPosX = wrapper.MaxPosY = 200;
    int wrapped = 0;
    wrapper.WrappedX.Add([&] { ++wrapped; });
    server.Step(2);
    // -250 is beyond the limit of 200, so x starts over at 0, while y at 30 is within it and
    // stays.
    EXPECT_EQ(wrapper.Transform().AnchoredPosition(), glm::vec2(0, 30));
    EXPECT_EQ(wrapped, 1);
    // 1600/900 is about 1.78 and gives zero; the taller screen at 2 gives more.
    EXPECT_EQ(CalculateAspectRatio({900, 1600}), 0);
    EXPECT_NEAR(CalculateAspectRatio({900, 1800}), 0.4305f, 1e-4f);
}

}  // namespace
}  // namespace Orvex
