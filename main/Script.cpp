/*
 * Plays the game from a line of text: commands with ; between them are looked up by name in one
 * table and carried out in turn until one throws. RunScript hands each command a Line with the
 * played game, the camera and the words behind its name. A word that has been read is gone, so
 * commands must read in the order of the script. Some commands touch the screen as a finger would;
 * others change the server's player or the phone directly and, where the client must know, let it
 * fetch the news.
 */
#include "main/Script.h"

#include <charconv>
#include <cmath>
#include <iostream>
#include <sstream>

#include "app/localization/LocalizationManager.h"
#include "app/localization/UILocalizerMetadata.h"
#include "app/localization/tools/LocalizationObserver.h"
#include "app/localization/tools/TemplateData.h"
#include "app/screens/ScreenSignals.h"
#include "ar/dice/DiceTossARManager.h"
#include "avatar/CharacterContainerBase.h"
#include "dice/ThrowDrawings.h"
#include "engine/core/Euler.h"
#include "engine/core/Log.h"
#include "engine/device/Device.h"
#include "engine/device/Files.h"
#include "engine/device/TypeFiles.h"
#include "engine/ui/Gestures.h"
#include "guide/QuestChainController.h"
#include "main/Texts.h"
#include "progression/rankings/LocalMap.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/Npc.pb.h"
#include "protocol/world/Mapobjectentity.pb.h"
#include "rpc/calls/Chat.h"
#include "rpc/calls/Social.h"
#include "runtime/Epoch.h"
#include "runtime/scenes/NodePaths.h"
#include "runtime/scenes/SampleSceneController.h"
#include "services/inventory/PlayerInventoryUpdate.h"
#include "services/minigames/FabledHarvest.h"
#include "settlement/BuildingSuggestionAI.h"
#include "settlement/SuggestionAi.h"
#include "settlement/focus/FocusedViewManager.h"
#include "social/web/WebView.h"
#include "standins/Newcomer.h"
#include "standins/PlayedGame.h"
#include "standins/Story.h"
#include "standins/server/Neighbourhood.h"
#include "standins/server/Player.h"
#include "world/camera/CameraOrbitController.h"
#include "world/camera/PlayerAvatarMovementController.h"
#include "world/effects/EffectTrials.h"
#include "world/hud/BottomLockupController.h"
#include "world/objects/MapObjects.h"
#include "world/parkplay/ParkPlayRegion.h"

using namespace Orvex;
using StandIns::PlayedGame;

namespace {

// A command that is carried out, with the words behind it.
struct Line {
    // These are references to what RunScript holds, so a Line mustn't outlive the command it was
    // made for.
    PlayedGame& played;
    const ScriptCamera& camera;
    // The methods are const and still move this stream on, because only the reference is constant.
    std::istream& words;

    std::string Word() const {
        std::string text;
        if (!(words >> text)) throw std::runtime_error("lacks a word");
        return text;
    }
    // Reads one word and takes it only as a whole: "3s" throws, as do "inf" and "nan", which
    // from_chars would accept.
    double Number() const {
        const std::string text = Word();
        double value = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value))
            throw std::runtime_error("not a number: " + text);
        return value;
    }
    // Spaces before the text are skipped, those within it stay. At the end of the words this gives
    // an empty text rather than an error, which is how commands can have words that may be left
    // out.
    std::string Rest() const {
        std::string text;
        std::getline(words >> std::ws, text);
        return text;
    }
    template <class T>
    T& Get() const {
        return played.game.Scene().Get<T>();
    }
    template <class T>
    auto All() const {
        return played.game.loop.FindAll<T>();
    }
};

struct Command {
    const char* name;
    const char* help;  // its words, and what it does where that isn't plain
    // A plain function pointer, so the lambdas in the table can't capture anything; all they need
    // comes with the Line.
    void (*run)(const Line& line);
};

// Of resources, points, cards and loot; the client learns of it at once.
void Give(const Line& line) {
    // The word is tried as one kind of thing after the other and the first that knows it wins, so
    // a name shared by a resource and a card means the resource. An unknown word throws before the
    // client is asked to refresh.
    const std::string what = line.Word();
    const int amount = int(line.Number());
    line.played.With([&](StandIns::Player& player) {
        std::string name = what;
        // Resource names are matched in capitals, so gold is looked up as GOLD; cards, loot and
        // people are sought by the word as written.
        for (char& letter : name) letter = char(std::toupper(letter));
        Resource::ResourceType resource;
        if (what == "xp")
            player.GiveExperience(amount);
        else if (what == "vp")
            player.GiveVictoryPoints(amount);
        else if (Resource::ResourceType_Parse(name, &resource))
            player.Give(resource, amount);
        else if (player.World.Rule<Card::CardProto>(what))
            for (int i = 0; i < amount; ++i) player.GiveCard(what);
        else if (player.World.Rule<Loot::LootPackageProto>(what))
            for (int i = 0; i < amount; ++i) player.GiveLoot(what);
        else if (player.World.Rule<Npc::NpcProto>(what))
            player.GiveFriendship(what, amount);
        else
            throw std::runtime_error("nobody can give " + what);
    });
    // With has changed the server's player, and this makes the client ask for the result. Waiting
    // for it lets the next command count on what was given.
    const auto refreshed = line.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    line.played.WaitUntil([&] { return refreshed.Done(); });
}

void GiveTreasure(const Line& line) {
    line.played.With([](StandIns::Player& player) { StandIns::GiveTreasure(player); });
    const auto refreshed = line.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
    line.played.WaitUntil([&] { return refreshed.Done(); });
}

void MisbehaveAt(const Line& line, StandIns::Fault fault) {
    const std::string call = line.Word();
    // atof makes 0 of a missing or unreadable number, so the seconds can be left out.
    const double seconds = std::atof(line.Rest().c_str());
    // Takes one call number, or two when the call travels inside another: then the outer one comes
    // first and the one that is meant second.
    const auto misbehave = [&]<class Id>(Id proxy, auto... proxied) {
        line.played.outside.plugin.Misbehave(fault, int32_t(proxy), seconds, int32_t(proxied)...);
    };
    // The enums are tried in this order, so a name that two of them share means the earlier one.
    // Social and chat actions go through a proxy call, which is why they need both numbers: the
    // proxy's alone wouldn't say which action is meant.
    if (const auto method = Engine::ParseEnum<Method>(call))
        misbehave(*method);
    else if (const auto social = Engine::ParseEnum<SocialAction>(call))
        misbehave(PlatformClientAction::PROXY_SOCIAL_ACTION, *social);
    else if (const auto action = Engine::ParseEnum<PlatformClientAction>(call))
        misbehave(*action);
    else if (const auto chat = Engine::ParseEnum<ChatAction>(call))
        misbehave(ChatAction::PROXY_CHAT_ACTION, *chat);
    else
        throw std::runtime_error("no call is named " + call);
}

// As many as can be touched.
void Gather(const Line& line) {
    // Counts only the taps that worked: a gem that can't be tapped throws, is passed over and
    // leaves the number as it was. If there are too few gems, the command ends without an error.
    int left = int(line.Number());
    for (PressGesture* thing : line.All<PressGesture>())
        if (left > 0 && thing->Host().Name() == "Gem") try {
                line.played.ui.Tap(thing->Host());
                line.played.Step();
                --left;
            } catch (const std::exception&) {  // behind the player
            }
}

void OpenHarvest(const Line& line) {
    const auto& objects = *line.All<MapObjects>().at(0);
    for (const auto& id : objects.All(Rpc::Entity::kStaticObject, Rpc::StaticMapEntity::kSettlementInfo)) {
        const auto town = objects.GetMapEntity(id);
        // An id may have no entity, and a harvest whose event hasn't started is passed over like
        // none at all.
        if (!town || !town->static_object().has_fabled_harvest() ||
            !HasEventStarted(town->static_object().fabled_harvest(), Utils::Epoch::CurrentLong()))
            continue;
        OpenScreenSignal signal{"FabledHarvestJoinViewUI"};
        signal.With = town;
        return line.played.game.device.SignalsFor<OpenScreenSignal>().Fire(signal);
    }
    throw std::runtime_error("no settlement near here has one");
}

void ShowPeople(const Line& line) {
    const int count = int(line.Number());
    Node& player = line.All<PlayerAvatarMovementController>().at(0)->Host();
    // NUMBER is the total: those who are there already count, and if fewer are asked for than
    // exist, nobody is removed.
    for (int i = int(line.All<WorldViewCharacterContainer>().size()); i < count; ++i) {
        Node& stranger = player.Create<WorldViewCharacterContainer>().Host();
        // A row with 4 between neighbours and its middle at 0: three new people stand at -4, 0 and
        // 4.
        stranger.SetLocalPosition({float(i) * 4 - float(count - 1) * 2, 0, -8});
        stranger.SetLocalRotation(FromEuler({0, 180, 0}));  // to the camera
    }
    player.GetOrAdd<NpcTextureGenerator>().RandomizeNpcAction();
}

// That of the closest component that has one.
std::string LayoutOf(const Node& text, TypeFiles& layouts) {
    // Goes from the text's own node up through its parents. typeid gives the class that the
    // component really has, not Component, and the layout is looked up by that.
    for (const Node* at = &text; at; at = at->Parent())
        for (const Component* part : at->Components())
            if (const auto* file = layouts.Find(typeid(*part))) return file->path;
    return "";
}

void WatchTexts(const Line& line) {
    using namespace Localization;
    Container& scene = line.played.game.Scene();
    // FindTexts reads layouts and code from the disk, so its result stays in the scene and later
    // calls use it again.
    if (!scene.Find<LocalizationManagerAsset>()) {
        scene.Single<LocalizationManagerAsset>();
        scene.Get<LocalizationManagerAsset>() = FindTexts();
    }
    TypeFiles layouts(Files::Content() / "layouts");
    for (Graphic* graphic : line.All<Graphic>()) {
        // The check for an observer keeps a second call from adding another to the same text.
        if (graphic->Text().empty() || graphic->Host().Get<LocalizationObserver>()) continue;
        graphic->Host().Add<LocalizationObserver>();
        graphic->Host().Add<UILocalizerMetadata>().AssetPath = LayoutOf(graphic->Host(), layouts);
    }
    // Only texts that were there before this run are watched; those that appear meanwhile get no
    // observer from this call.
    line.played.Run(line.Number());
    for (const auto* observer : line.All<LocalizationObserver>())
        if (observer->HasChanged())
            std::cout << GetPath(observer->Host()) << ": " << observer->FirstText() << '\n';
}

// A feature adds its own rows.
constexpr Command kCommands[] = {
    // --- What a player does
    {"login", "STEPS that they have learnt, if not the usual ones",
     [](const Line& line) {
         std::istringstream words(line.Rest());
         const std::vector<std::string> steps{std::istream_iterator<std::string>(words), {}};
         // An empty list is what begin passes for a player who has learnt nothing, so login
         // without words has to name the usual steps itself.
         line.played.LogIn(steps.empty() ? PlayedGame::kBasics : steps);
     }},
    {"begin", "as somebody who has never seen the game: the same, but with the opening",
     [](const Line& line) { line.played.LogIn({}); }},
    {"story", "NUMBER: signs in as a newcomer who has got as far as that quest",
     [](const Line& line) { StandIns::TellStory(line.played, size_t(line.Number())); }},
    {"quest", "ID: begins it, as its sheet does",
     [](const Line& line) {
         line.played.game.device.SignalsFor<QuestStarted>().Fire(QuestStarted{line.Word()});
     }},
    {"fulfil", "all that the player's quests ask for",
     [](const Line& line) {
         // Changes the server's side alone. A status is found by the quest's ID with the NPC's ID
         // put right behind it, so both are needed.
         line.played.With([](StandIns::Player& player) {
             for (const auto* quest : player.All<Inventory::QuestStatusProto>())
                 player.Change<Inventory::QuestStatusProto>(quest->id() + quest->npc_id())
                     .set_completed(true);
         });
         const auto refreshed = line.Get<PlayerInventoryUpdate>().RequestInventoryAndPoiCollection();
         line.played.WaitUntil([&] { return refreshed.Done(); });
     }},
    {"wait", "SECONDS", [](const Line& line) { line.played.Run(line.Number()); }},
    {"for", "PART: waits until it can be seen", [](const Line& line) { line.played.WaitFor(line.Word()); }},
    {"press", "PART",
     [](const Line& line) {
         line.played.ui.Press(line.Word());
         line.played.Step();
     }},
    {"tap", "THING in the world",
     [](const Line& line) {
         line.played.ui.Tap(line.Word());
         line.played.Step();
     }},
    {"type", "PART TEXT",
     [](const Line& line) {
         // Read in its own statement, because C++ doesn't fix the order in which the arguments of
         // a call are evaluated, and Rest could swallow the name of the part.
         const std::string part = line.Word();
         line.played.ui.Type(part, line.Rest());
     }},
    {"drag", "PART X Y",
     [](const Line& line) {
         const std::string part = line.Word();
         const double x = line.Number(), y = line.Number();
         line.played.ui.Drag(part, {x, y});
     }},
    {"rest", "PART SECONDS: a finger that stays there so long",
     [](const Line& line) {
         const std::string part = line.Word();
         line.played.ui.LongPress(part, line.Number());
         line.played.Step();
     }},
    {"swipe", "X Y X Y SECONDS: a finger that moves from one point to the other, in pixels",
     [](const Line& line) {
         const double fromX = line.Number(), fromY = line.Number(), x = line.Number(), y = line.Number();
         line.played.ui.Swipe({fromX, fromY}, {x, y}, line.Number());
         line.played.Step();
     }},
    {"page", "SCRIPT, in the web page that is open",
     [](const Line& line) {
         // RunScript has already cut the commands at each ; so the script can't contain one.
         const std::string script = line.Rest();
         for (auto* view : line.All<WebView>()) view->EvaluateJavaScript(script);
     }},
    {"back", "", [](const Line& line) { line.played.ui.Back(); }},
    {"follow",
     "SECONDS FILE: does what hand, light and words point at, as a newcomer would; as a film, if one is "
     "named",
     [](const Line& line) {
         constexpr double kSecondsToRead = 3;
         StandIns::Newcomer newcomer(line.played);
         newcomer.reads = kSecondsToRead;
         const double end = line.played.game.loop.clock.realTime + line.Number();
         // The end is looked at only between two plays, so the last one may run past it. With a
         // file this is handed to the camera, without one it is called directly.
         const auto play = [&] {
             while (line.played.game.loop.clock.realTime < end) newcomer.Play();
         };
         const std::string file = line.Rest();
         file.empty() ? play() : line.camera.film(file, play);
         std::cout << newcomer.way;
     }},
    {"walk", "EAST NORTH in metres per second",
     [](const Line& line) {
         // The pace stays until another Walk, so "walk 0 0" stops the player.
         const double east = line.Number(), north = line.Number();
         line.played.outside.plugin.Walk(east, north);
     }},
    {"lose", "the way: the phone doesn't tell where it is, until this is said again",
     [](const Line& line) {
         auto& device = line.played.game.device.Get<Device>();
         auto& location = device.location;
         // Flipped first, as the permission below follows the new state: saying it twice brings
         // back both.
         location.enabledByUser = !location.enabledByUser;
         if (location.enabledByUser)
             device.permissions.insert(Device::kFineLocation);
         else
             device.permissions.erase(Device::kFineLocation);
         location.Start();
     }},
    {"offline", "the phone has no network, until this is said again",
     [](const Line& line) {
         auto& outside = line.played.outside;
         outside.SetOnline(!outside.plugin.isOnline);
     }},
    {"lost",
     "CALL SECONDS (such as HARVEST_SETTLEMENT): the next of that name never arrives. Where the game may, it "
     "is sent again; with a number all of that name get lost for so long",
     [](const Line& line) { MisbehaveAt(line, StandIns::Fault::Lost); }},
    {"unanswered", "CALL SECONDS: the same, but it arrives, and its answer gets lost",
     [](const Line& line) { MisbehaveAt(line, StandIns::Fault::Unanswered); }},
    {"message", "comes to the game by the latest message on the phone: somebody waits at a Fabled Harvest",
     [](const Line& line) {
         if (!line.played.outside.TapMessage()) throw std::runtime_error("no message has come");
         line.played.Sleep(0);
     }},
    {"visit", "ID of what is on the map, or how it begins: walks up to it, and taps it",
     [](const Line& line) {
         const std::string id = line.Word();
         const auto* map = line.All<MapObjects>().at(0);
         // The nodes are compared by how their names begin, and the first that fits is taken, so a
         // short ID may meet a neighbour.
         const auto& nodes = map->Host().Children();
         const auto found =
             std::ranges::find_if(nodes, [&](Node* node) { return node->Name().starts_with(id); });
         if (found == nodes.end()) throw std::runtime_error(id + " isn't on the map");
         // Held as a Ref and tested before each leg, since the thing may leave the map while the
         // player walks.
         const Ref<Node> thing = *found;
         const auto& player = *line.All<PlayerAvatarMovementController>().at(0);
         constexpr float kNear = 12;
         // Thirty legs at most, so that a script can't hang on something out of reach.
         for (int i = 0; i < 30 && thing; ++i) {
             // Height doesn't count. A sixth of the way per second for 3 seconds covers about half
             // of it: from 60 the distance falls to 30, 15 and 7.5, which is under kNear. Aiming
             // anew each time also corrects the course.
             const glm::vec3 way = thing->Position() - player.CheapGetPosition();
             if (std::hypot(way.x, way.z) < kNear) break;
             line.played.outside.plugin.Walk(way.x / 6, way.z / 6);
             line.played.Run(3);
         }
         // Without this the last pace would go on during the tap; the 3 seconds give the game time
         // to settle.
         line.played.outside.plugin.Walk(0, 0);
         line.played.Run(3);
         // If the thing has gone by now, nothing is tapped and the command still counts as done.
         if (thing) line.played.ui.Tap(*thing);
         line.played.Step();
     }},
    {"zoom", "FACTOR (2: twice as far)",
     [](const Line& line) {
         // Read once before the loops, because each call of Number takes another word.
         const double factor = line.Number();
         for (auto* orbit : line.All<CameraOrbitController>()) orbit->ZoomBy(float(factor));
         for (auto* map : line.All<LocalMap>()) map->ZoomBy(float(factor));
     }},

    {"hold", "RIGHT DOWN SECONDS: turns the phone that shows its camera's picture, in degrees",
     [](const Line& line) {
         auto& phone = line.played.outside.arPhone;
         // Starts from the present hold and changes only the angles, so the place that stand has
         // set is kept.
         auto to = phone.hold;
         to.right = float(line.Number());
         to.down = float(line.Number());
         phone.MoveTo(to, float(line.Number()));
     }},
    {"stand", "EAST NORTH SECONDS: goes there with it, in metres",
     [](const Line& line) {
         auto& phone = line.played.outside.arPhone;
         // The other way round than in hold: the angles stay, and so does the height, as y isn't
         // touched.
         auto to = phone.hold;
         to.place.x = float(line.Number());
         to.place.z = float(line.Number());
         phone.MoveTo(to, float(line.Number()));
     }},

    // --- What becomes of the game
    {"sleep", "HOURS: nobody plays that long",
     [](const Line& line) { line.played.Sleep(3600 * line.Number()); }},
    {"season", "SECONDS HOURS until the running season ends, and from then to the next; best before login",
     [](const Line& line) {
         auto& world = line.played.outside.server.World();
         // Has to be read before Rest, which takes everything that is left. The hours may be
         // missing: atoi makes 0 of an empty text.
         const auto left = int64_t(line.Number());
         world.MutableRules().set_break_hours(std::atoi(line.Rest().c_str()));
         world.EndSeasonIn(left);
     }},
    {"outcome",
     "REPLY RESULT (such as SetAccountSettingsOutProto 3) from now on, whatever the server's rules say",
     [](const Line& line) {
         // Needs its own statement: in an assignment C++ evaluates the right side first, so the
         // number would be read before the name.
         const std::string reply = line.Word();
         line.played.outside.server.World().Outcomes[reply] = int(line.Number());
     }},
    {"give", "THING AMOUNT (xp, vp, gold, grain ..., a card, a loot package, or somebody's friendship)",
     Give},
    {"treasure", "a whole map to the nearest settlement", GiveTreasure},
    {"gather", "NUMBER of gems of a treasure", Gather},
    {"harvest", "opens a Fabled Harvest near here, if there is one", OpenHarvest},
    {"depth",
     "the phone can tell how far away things are: dice fall onto real ground; \"depth proxy\" without it",
     [](const Line& line) {
         auto& dice = line.Get<DiceTossARManager>();
         dice.support = MonoDepthSupportType::Native;
         if (line.Rest() == "proxy") dice.CurrentMonoDepthEditorMode = MonoDepthEditorMode::UseProxy;
     }},

    // --- To look at things
    {"show", "all parts that can be seen", [](const Line& line) { std::cout << line.played.ui.Dump(); }},
    {"read", "PART", [](const Line& line) { std::cout << line.played.ui.Read(line.Word()) << '\n'; }},
    {"picture", "FILE", [](const Line& line) { line.camera.picture(line.Word()); }},
    {"film", "FILE SECONDS (again with the same file: it goes on)",
     [](const Line& line) {
         const std::string file = line.Word();
         // The seconds are read while the lambda is made, so a bad number fails before the camera
         // is called. The Line is captured by reference, so the camera has to play this before it
         // returns.
         line.camera.film(file, [&line, seconds = line.Number()] { line.played.Run(seconds); });
     }},
    {"open", "SCREEN TEXT (a card, a tab or whatever it opens with, if anything)",
     [](const Line& line) {
         const std::string screen = line.Word(), text = line.Rest();
         const ScreenId<std::string> id(screen.c_str());
         line.played.game.device.SignalsFor<OpenScreenSignal>().Fire(text.empty() ? OpenScreenSignal{id}
                                                                                  : id.With(text));
     }},
    {"scene", "NAME, beside the one that is open",
     [](const Line& line) {
         if (!line.played.game.scenes.AddScene(line.Word()))
             throw std::runtime_error("no such scene, or it is open");
     }},
    {"sample", "NAME (such as ModuleTestSample), over what is open; without a name the last one goes",
     [](const Line& line) {
         const std::string name = line.Rest();
         auto& samples = line.Get<SampleSceneController>();
         name.empty() ? samples.PopSample() : samples.PushSample(name);
     }},
    {"people", "NUMBER of strangers behind the player, for pictures; each time they look different",
     ShowPeople},
    {"texts", "SECONDS: which of those that show the game changes meanwhile", WatchTexts},
    {"language", "NAME (such as German)",
     [](const Line& line) {
         const auto change = line.Get<PlatformAPI::LocalizationManager>().SetLanguage(line.Rest());
         // Waits for the change, so that the next command already meets the new language.
         line.played.WaitUntil([&] { return change.Done(); });
     }},
    {"hud", "STATE",
     [](const Line& line) {
         const auto state = Engine::ParseEnum<HudState>(line.Word());
         if (!state) throw std::runtime_error("no such state");
         for (auto* hud : line.All<BottomLockupController>()) hud->ChangeState(*state);
     }},
    {"effect", "NAME AMOUNT (a wrong name tells the right ones)",
     [](const Line& line) {
         const std::string name = line.Word();
         if (!EffectTrials::Play(line.Get<Effects>(), name, int(line.Number())))
             throw std::runtime_error("no such effect, but " + EffectTrials::Names());
     }},
    {"focus", "PLOT: the panel of a building or a free plot, such as [1,0,-1,L]",
     [](const Line& line) {
         // A plot is one word, so it has to be written without spaces.
         const std::string name = line.Word();
         const auto vertex = ParseHex<HexVertIndex>(name);
         if (!vertex) throw std::runtime_error("not a plot: " + name);
         line.Get<FocusedViewManager>().Focus(*vertex);
     }},
    {"ideas", "why a settlement suggests what it does; with --log info",
     [](const Line& line) {
         line.Get<SuggestionAi>().DebugPrint();
         line.Get<BuildingSuggestionAI>().DebugSuggestions();
     }},
    {"parks", "their borders",
     [](const Line& line) {
         for (auto* park : line.All<ParkPlayRegion>()) park->ShowOutline(true);
     }},
    {"throws", "their ways; \"throws aim\" also lets the pointer set the target",
     [](const Line& line) {
         const std::string how = line.Rest();
         // Any word but aim, or none, turns the pointer off again, and drawings that are there
         // already are used again.
         for (auto* throws : line.All<ThrowController>())
             throws->Host().GetOrAdd<ThrowDrawings>().pointerSetsTarget = how == "aim";
     }},
};

}  // namespace

// Lists the table in its own order. Shorter names are filled up to 9 letters with spaces, so that
// what follows them stands in one column.
std::string ScriptHelp() {
    std::string help;
    for (const Command& command : kCommands) help += Format("      {0,-9} {1}\n", command.name, command.help);
    return help;
}

bool RunScript(const std::string& commands, PlayedGame& played, const ScriptCamera& camera) {
    std::istringstream lines(commands);
    for (std::string line; std::getline(lines, line, ';');) {
        std::istringstream words(line);
        std::string name;
        // A piece of nothing but spaces is passed over, so a ; at the end does no harm.
        if (!(words >> name)) continue;
        try {
            // name is a std::string, so the comparison with the table's const char* looks at the
            // letters and not at the pointers.
            const auto command = std::ranges::find(kCommands, name, &Command::name);
            if (command == std::end(kCommands)) throw std::runtime_error("no such command; see --help");
            command->run({played, camera, words});
        } catch (const std::exception& failure) {
            // Logs the whole piece with the reason. What the commands before it did stays done,
            // and those behind it aren't tried.
            Log::Error(line + ": " + failure.what());
            return false;
        }
    }
    return true;
}
