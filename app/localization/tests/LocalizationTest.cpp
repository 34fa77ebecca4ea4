/*
 * Checks how texts are found, how labels follow the language and how newer texts come in from a
 * scripted server, then the key model, the culture codes and the texts of packages. The fixture
 * puts the services into one scope over a test folder. A test scripts a reply with Send, changes
 * the language or starts a download, and steps the server so that the reply can arrive. Log lines
 * are kept for the tests that compare them.
 */
#include <gmock/gmock.h>

#include <nlohmann/json.hpp>

#include "app/localization/LocalizationManager.h"
#include "app/localization/LocalizationValueKeyAndHash.h"
#include "app/localization/LocalizerFromShippedAssets.h"
#include "app/localization/SystemLanguageConverter.h"
#include "engine/core/Log.h"
#include "engine/device/Files.h"
#include "engine/device/StoredSettings.h"
#include "engine/device/tests/TestFolder.h"
#include "engine/ui/Widgets.h"
#include "protocol/gamemaster/HexBuilding.pb.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/platform/Localization.pb.h"
#include "rpc/tests/ScriptedServer.h"

namespace Orvex::PlatformAPI {
namespace {

using Localization::GetAllLocalizationTextsResponseProto;

constexpr const char* kGrain = "F45F481029006E3C6E5E336582B2DC29";
constexpr const char* kHighlighted = "4155CA00000000000000000000000000";

// The shipped texts, and a server with newer ones.
struct LocalizationTest : testing::Test {
    LocalizationTest() {
        sink = Log::SetSink([this](Log::Level, std::string_view line) { lines.emplace_back(line); });
        server.scope.Single<Files>(std::filesystem::path(folder), "content");
        server.scope.Single<StoredSettings>(folder / "settings.json");
        server.scope.Single<Ui, LayoutSource>();
        server.scope.Single<LocalizationApi>();
        server.scope.Single<LocalizationManager>();
    }
    // Number formatting follows the language without being handed it, so a test that ends in
    // German would change the next one. The old sink has to be back before the lines are
    // destroyed, because the lambda writes to them through this.
    ~LocalizationTest() override {
        server.scope.Get<LocalizationManager>().SetLanguage("English");
        Log::SetSink(sink);
    }
    // Scripts the answer to requests for all texts. The language is written as the server has it,
    // which can differ from the name that SetLanguage takes: "Chinese Simplified" against
    // "ChineseSimplified".
    void Send(const std::string& language, std::initializer_list<std::pair<std::string, std::string>> texts) {
        GetAllLocalizationTextsResponseProto reply;
        reply.set_result(reply.SUCCESS);
        for (const auto& [key, text] : texts) {
            auto& entry = *reply.add_localization_texts();
            entry.set_id(language + key);
            entry.set_object_id(key);
            entry.set_language(language);
            entry.set_text(text);
        }
        server.On<Method::GET_ALL_LOCALIZATION_TEXTS>(reply);
    }
    LocalizationManager& Texts() { return server.scope.Get<LocalizationManager>(); }

    // Members are destroyed from the last to the first, so the server and its services go while
    // the folder is still there.
    TestFolder folder;
    std::vector<std::string> lines;
    Log::Sink sink;
    ScriptedServer server;
};

TEST_F(LocalizationTest, FindsTextsByKeyIdAndEnglish) {
    // The alternate counts for an empty key: "" gives "Grain", while two spaces are a key without
    // a text and come back as they are. "TRADERS" comes back too, so a key that merely begins like
    // "TRADE" is not enough.
    const struct {
        std::string key, alternate, text;
    } cases[] = {{kGrain, "", "Grain"},
                 {"f45f481029006e3c6e5e336582b2dc29", "", "Grain"},
                 {"GRAIN", "", "Grain"},
                 {"", kGrain, "Grain"},
                 {"  ", kGrain, "  "},
                 {"GOLD", "", "Gold"},
                 {"TRADE", "", "Trade"},
                 {"TRADERS", "", "TRADERS"},
                 {"Trade", "", "Trade"},
                 {"Totem", "", "Totem"},
                 {"No such text", "", "No such text"},
                 {"You are signed in.", "", "You are signed in."},
                 {"A2DC9C59F6F2CCE59135120B54B9DF9D_plural", "", "Complete {0} trades"}};
    for (const auto& [key, alternate, text] : cases) EXPECT_EQ(Texts().GetTextByKey(key, alternate), text);
    EXPECT_EQ(Texts().GetTextWithFallback(" 00000000000000000000000000000000 ", "Hello"), "Hello");
    EXPECT_EQ(Texts().GetResourceText(Resource::ORE), "Ore");
    EXPECT_THROW(Texts().GetResourceTileText(Resource::FABLED), std::out_of_range);

    // The lookups above may have logged something, so the list is emptied first. Three misses of
    // one key then give one line, because the manager remembers in _missing what it has told.
    lines.clear();
    for (int i = 0; i < 3; ++i) Texts().GetTextByKey("00000000000000000000000000000000");
    EXPECT_THAT(lines, testing::ElementsAre("no English text for 00000000000000000000000000000000"));
}

TEST_F(LocalizationTest, LabelsFollowTheLanguage) {
    Own<Node> root = Node::MakeRoot(server.scope, "root");
    auto& label = root->Create<Label>();
    Texts();
    label.SetTextKey(kGrain);
    // A typed text has no key, so a change of language must leave it alone.
    auto& typed = root->Create<Label>();
    typed.SetText("Ada");
    EXPECT_EQ(label.Text(), "Grain");
    Texts().SetLanguage("German");
    EXPECT_EQ(label.Text(), "Getreide");
    EXPECT_EQ(typed.Text(), "Ada");
    // English lines stand for their keys. Two say "Building": the one that was made from it is meant.
    EXPECT_EQ(Texts().GetTextByKey("Grow a tile"), "Ein Feld wachsen lassen");
    EXPECT_EQ(Texts().GetTextByKey("Building"), "Gebäude");
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds; the two largest units are shown and the 5
    // seconds dropped.
    EXPECT_EQ(Texts().FormatTime(3725), "1h 2min");
    Building::BuildingEffect effect;
    effect.mutable_timed_grant_resource_effect()->set_resource_type(Resource::GRAIN);
    effect.mutable_timed_grant_resource_effect()->set_cooldown_at_level("3725");
    // Both placeholders are filled through the manager: GRAIN becomes the German name, and the
    // cooldown, a string in the message, reads as FormatTime has it.
    EXPECT_EQ(ConvertBuildingEffectText("[RESOURCE], [COOLDOWN]", effect, 1, Texts()), "Getreide, 1h 2min");
    // German rules: a dot between the thousands and a comma before the decimal.
    EXPECT_EQ(Engine::Format("{0:N1}", 1234.5), "1.234,5");
    EXPECT_EQ(server.scope.Get<StoredSettings>().GetString("language"), "German");

    // One that is not on the device: the old texts stay until the server has sent it.
    Send("French", {{kGrain, "Blé"}});
    Texts().SetLanguage("French");
    EXPECT_EQ(label.Text(), "Getreide");
    server.Step(10, 0.1);
    EXPECT_EQ(label.Text(), "Blé");
    // An unknown name becomes English. Its texts are on the device, so the label changes without a
    // step of the server.
    Texts().SetLanguage("Klingon");
    EXPECT_EQ(Texts().Language(), "English");
    EXPECT_EQ(label.Text(), "Grain");

    // Texts without rules of their own for numbers.
    Send("Chinese Simplified", {{kGrain, "谷物"}});
    Texts().SetLanguage("ChineseSimplified");
    server.Step(10, 0.1);
    EXPECT_EQ(label.Text(), "谷物");
    // Language() names the rules for numbers and dates, not the language of the texts, so it can
    // say English while the label is Chinese.
    EXPECT_EQ(Texts().Language(), "English");

    // The server has better ones than the device.
    Send("German", {{kGrain, "Korn"}});
    Texts().SetLanguage("German");
    // Right after the call the label has the shipped text; the server's "Korn" needs the steps
    // below.
    EXPECT_EQ(label.Text(), "Getreide");
    server.Step(10, 0.1);
    EXPECT_EQ(label.Text(), "Korn");
}

// Without them cards and quests would show their keys.
TEST_F(LocalizationTest, AsksForTheTextsUntilTheyCome) {
    // No reply is scripted yet, so this request brings no texts. The reply is set while the
    // manager waits, and the longer run of steps gives it time to ask again without a second call
    // from here.
    Texts().DownloadTableForCurrentLanguage();
    server.Step(30, 0.1);
    Send("English", {{kGrain, "Corn"}});
    server.Step(60, 0.1);
    EXPECT_EQ(Texts().GetTextByKey(kGrain), "Corn");
}

TEST_F(LocalizationTest, AsksNothingBeforeAnybodyHasSignedIn) {
    server.scope.Get<Corvane::Platform::Mimeo::AuthManager>().StopSession();
    // Counted after the session has stopped, so that earlier requests don't matter. The number
    // must not grow while the server steps, yet the German text is there, from the device.
    const size_t asked = server.batches.size();
    Texts().SetLanguage("German");
    server.Step(120, 0.1);
    EXPECT_EQ(Texts().GetTextByKey(kGrain), "Getreide");
    EXPECT_EQ(server.batches.size(), asked);
}

TEST_F(LocalizationTest, TakesInWhatTheServerHasChanged) {
    Texts();
    // In the raw string \n is a backslash and an n, and the quotes have backslashes too. The text
    // comes out with a real line break, a space after it and plain quotes.
    Send("English", {{kGrain, "Corn"},
                     {kHighlighted, R"(a\nb <tag>{0}<off> \"c\")"},
                     {"4155CB00000000000000000000000000", "{0} {1} {"}});
    Texts().DownloadTableForCurrentLanguage();
    server.Step(10, 0.1);
    EXPECT_EQ(Texts().GetTextByKey(kGrain), "Corn");
    EXPECT_EQ(Texts().Format(kHighlighted, 5), "a\n b <b><color=#D26818>5</b></color> \"c\"");
    EXPECT_EQ(Texts().Format("4155CB00000000000000000000000000", 5), "{0} {1} {");  // broken: as it stands

    LocalizationDb anew(server.scope.Get<Files>());  // every run begins with what was shipped
    anew.GetAllTableItems([](DatabaseRecord&& record) {
        if (record.ObjectId != kGrain || record.Language != "English") return;
        EXPECT_EQ(record.Text, "Grain");
    });
    anew.OpenQueue();
    EXPECT_TRUE(anew.SetItem({"1", kGrain, "", "", "English", "Corn"}));
    // SQLite plays a journal left beside a database back into the file of that name when it is
    // next opened.
    EXPECT_FALSE(std::filesystem::exists(folder / "localization_db-journal"));  // would spoil the next copy
    anew.CloseQueue();

    anew.AddInsertToQueue({"2", kHighlighted, "", "", "German", "neu"});
    anew.AddInsertToQueue({"3", "Sign here", "", "", "German", "Hier"});
    // Queued entries are not in the size until they are processed. The second call finds nothing
    // left in the queue, so the size grows by two and not by four.
    const int size = anew.Size();
    anew.ProcessInsertQueue();
    anew.ProcessInsertQueue();
    anew.Vacuum();
    EXPECT_EQ(anew.Size(), size + 2);
    // The key was stored with capital digits and is found in lower case. The language belongs to
    // the lookup, so the same key has nothing in French.
    EXPECT_EQ(anew.FindItem(ToLower(kHighlighted), "German").value().Text, "neu");
    EXPECT_EQ(anew.FindItem("Sign here", "German").value().Text, "Hier");
    EXPECT_FALSE(anew.FindItem(kHighlighted, "French"));
}

TEST_F(LocalizationTest, ToolsAskForSomeTextsAndNoteKeys) {
    auto& api = server.scope.Get<LocalizationApi>();
    Send("English", {{"a", "first"}, {"b", "other"}, {"a", "second"}});
    // Of the three entries "b" was not asked for, "c" has no text, and of the two for "a" the
    // first counts, which leaves one.
    auto some = api.GetLocalizationsForKeys({"a", "c"}, "English");
    server.Step(10, 0.1);
    const auto texts = some.Take();
    ASSERT_EQ(texts.size(), 1u);
    EXPECT_EQ(texts[0].text(), "first");

    std::string type;
    // The handler leaves the reply as it is; what counts is the type that the request carries.
    server.On<Method::GET_ALL_LOCALIZATION_TEXTS>([&](const auto& request, auto&) { type = request.type(); });
    server.Finish(api.GetAllLocalizationTextsByType("English", "CARD"));
    EXPECT_EQ(type, "CARD");

    const auto list = folder / "Localization/Database/PreLogin.json";
    Files::Write(list, "a \nb\n");
    // The file has "a " and "b" already. With spaces trimmed and repeats dropped, these three add
    // just "c".
    api.preLoginKeys = {"b", " c", "c"};
    api.SavePreLoginKeys();
    EXPECT_EQ(Files::Read(list), "a\nb\nc\n");
}

TEST(LocalizationModelTest, KeysAreNumbersOrTexts) {
    using namespace Localization::Model;
    const auto list = LocalizationValueKeyAndHash::FromJson(
        R"([{"EnglishValue": "Ore", "Key": 12, "Hash": "x"}, {"Key": "a"}, {"Key": null}])");
    EXPECT_EQ(list[0].Key, Key(12));
    EXPECT_EQ(list[1].Key, Key("a"));
    EXPECT_TRUE(list[2].Key.IsNull());
    // A braced list becomes a JSON object only if each element is a pair that begins with a
    // string; these are not, so it is an array.
    EXPECT_EQ(nlohmann::json({list[0].Key, list[1].Key, list[2].Key}).dump(), R"([12,"a",null])");
    EXPECT_THROW(LocalizationValueKeyAndHash::FromJson(R"([{"Key": true}])"), std::invalid_argument);

    using Localization::SystemLanguageConverter::GetSystemLanguageCultureCode;
    EXPECT_EQ(GetSystemLanguageCultureCode(10), "en");
    EXPECT_EQ(GetSystemLanguageCultureCode(41), "zh-hant");
    EXPECT_EQ(GetSystemLanguageCultureCode(42), "");
    // 41 is the last index. 42 is one past it, and -1 becomes a huge size_t, so one comparison
    // turns both away.
    EXPECT_EQ(GetSystemLanguageCultureCode(-1), "");
}

TEST_F(LocalizationTest, ReadsTheShippedTextsWhereNothingCanBeWritten) {
    Files files(folder / "full", "content");
    // Writing a file below localization_db makes a folder of that name, where the device's copy
    // would have to go. The texts must then be read from the shipped database.
    Files::Write(folder / "full" / "localization_db" / "in the way", "");
    LocalizationDb texts(files);
    int count = 0;
    texts.GetAllTableItems([&](DatabaseRecord&&) { ++count; });
    EXPECT_GT(count, 100);
    lines.clear();
    EXPECT_FALSE(texts.SetItem({"1", kGrain, "", "", "English", "Corn"}));
    EXPECT_THAT(lines, testing::IsEmpty()) << "once is enough, not for each text";
}

TEST_F(LocalizationTest, PackagesShipTheirOwnTexts) {
    Files files(folder, folder);
    // "hi" stands there twice and the later text wins. "odd" is a last key without a text, so
    // looking it up gives the key.
    Files::Write(folder / "tov-localization/social/english.json",
                 R"({"data": ["hi", "Hello", "hi", "Hi {0}", "odd"]})");
    Corvane::Platform::Localization::LocalizerFromShippedAssets texts(files, "social", {"English", "French"});
    // "Klingon" is not in the list, so the first language is taken; the result is true because
    // that one has a table.
    EXPECT_TRUE(texts.SetLanguage("Klingon"));
    EXPECT_EQ(texts.CurrentLanguage(), "english");
    EXPECT_EQ(texts.LocalizeFormat("hi", "Ada"), "Hi Ada");
    EXPECT_EQ(texts.Localize("odd"), "odd");
    // French is supported but has no file here. The texts are replaced only once a table has been
    // read, so "hi" is still found.
    EXPECT_FALSE(texts.SetLanguage("French"));
    EXPECT_TRUE(texts.HasKey("hi"));
}

}  // namespace
}  // namespace Orvex::PlatformAPI
