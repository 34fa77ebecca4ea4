/*
 * Checks the tools that prepare the game's texts: writing entries for translators, taking in many
 * lines at once, building the shipped database from chosen texts, finding texts in layouts and
 * code, and noticing labels that change while the game runs. The tests write their input into a
 * folder named after the process, which the fixture deletes after each of them, so no test sees
 * another's files.
 */
#include <gmock/gmock.h>

#include "app/localization/LocalizationDb.h"
#include "app/localization/tools/BulkLocalizationCreator.h"
#include "app/localization/tools/CrowdinJsonUtility.h"
#include "app/localization/tools/LocalizationObserver.h"
#include "app/localization/tools/PreLoginTranslationAsset.h"
#include "app/localization/tools/TemplateData.h"
#include "engine/core/FrameLoop.h"
#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/device/Files.h"
#include "engine/ui/Ui.h"
#include "engine/ui/Widgets.h"
#include "runtime/text/TextKey.h"

namespace Orvex::Localization {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

struct TextToolsTest : testing::Test {
    ~TextToolsTest() override {
        Log::SetSink(sink);
        std::filesystem::remove_all(folder);
    }
    const std::filesystem::path folder = testing::TempDir() + "/orvex-texts-" + std::to_string(getpid());
    std::vector<std::string> told;
    // Declared after the list that the lambda writes to, so that the list exists once the sink is
    // in place. Lines at Info and above in the enum are left out, which lets tests compare the
    // rest exactly.
    const Log::Sink sink = Log::SetSink([this](Log::Level level, std::string_view line) {
        if (level < Log::Level::Info) told.emplace_back(line);
    });
};

TEST_F(TextToolsTest, EntriesAreWhatTranslatorsExpect) {
    // The outer quotes go, the inner ones are escaped, and the line break becomes a backslash and
    // an n. Type, key and field name make up the entry's name, "CARD|K1|Title".
    EXPECT_EQ(GetCrowdinJsonFromString("K1", "\"Say \"hi\"\nagain\"", "CARD"),
              "\"CARD|K1|Title\": {\n\"message\":\"Say \\\"hi\\\"\\nagain\",\n"
              "\"description\": \"Type: CARD\\nObject ID: K1\\nField Name: Title\"\n}");
    EXPECT_THAT(GetCrowdinJsonFromString("K1", "a\nb", true, false), HasSubstr("\"message\":\"a\nb\""));
}

TEST_F(TextToolsTest, TextsComeInManyAtOnceAndLeaveAsOneFile) {
    LocalizationExporterAsset exporter(folder);
    BulkLocalizationCreator creator(exporter);
    creator.CreateItemFromCommaString("Wolves,,Bears");
    EXPECT_EQ(creator.BulkItems[1].LocalizationContent, "");
    Files::Write(folder / "long.txt", "One\ntwo\n[STOP]\nThree\n[STOP]\n\n[STOP]\nFour");
    creator.CreateItemsFromFileWithStopAttributes("\"" + (folder / "long.txt").string() + "\"");
    // The comma string gives three items, its empty middle one included. The file gives three
    // more, as the empty block between two stops is left out: 3 + 3 = 6, with "One\ntwo" at index
    // 3.
    ASSERT_EQ(creator.BulkItems.size(), 6u);
    EXPECT_EQ(creator.BulkItems[3].LocalizationContent, "One\ntwo");
    EXPECT_THROW(creator.CreateItemsFromFile("nowhere.txt"), std::runtime_error);

    ASSERT_TRUE(creator.ExportJson());
    // ExportJson has handed the items to the exporter, so asking for "Bears" again adds nothing
    // and is told.
    creator.GetJson("", "Bears");
    EXPECT_THAT(told, ElementsAre("Item already exists. [Bears]"));
    // An entry that is no JSON must not keep the others from being saved; afterwards it can't be
    // found any more. The front one is "Wolves", which Delete takes out before the file is
    // written.
    exporter.JsonTrackers.push_back({.Key = "bad", .Text = "Bad", .JsonText = "no JSON"});
    exporter.JsonTrackers.front().MarkForDeletion = true;
    exporter.Delete();
    ASSERT_TRUE(exporter.SaveToJson());
    const auto file = Files::Read(folder / "LocalizationOutput/Localization_Strings.json").value();
    EXPECT_THAT(file, HasSubstr("One\\ntwo"));
    EXPECT_EQ(file.find("Wolves"), file.npos);
    EXPECT_EQ(exporter.Find("Be").size(), 1u);
    EXPECT_EQ(exporter.Find("Bad").size(), 0u);
    exporter.UpdateContent();
    EXPECT_EQ(exporter.Find("Be").size(), 1u);
}

TEST_F(TextToolsTest, OnlyWantedTextsAreShipped) {
    const std::string key = Utils::GenerateTextKey("Wolves");
    Files::Write(folder / "texts/English.json", "{\"" + key + "\": \"Wolves\", \"other\": \"Others\"}");
    Files::Write(folder / "texts/German.json", "{\"" + key + "\": \"W\u00F6lfe\"}");
    PreLoginTranslationAsset texts;
    // Lines are trimmed, empty ones skipped and the second "Wolves" dropped, so two are left.
    texts.AddToList(" Wolves \n\nNobody\nWolves");
    EXPECT_THAT(texts.ObjectIds, ElementsAre("Wolves", "Nobody"));
    ASSERT_TRUE(texts.GenerateDb(folder / "texts", folder / "out/localization_db"));
    // A wanted text that is missing is told once for each language and doesn't stop the database
    // from being made.
    EXPECT_THAT(told, ElementsAre("[English] - [Nobody] NOT FOUND", "[German] - [Nobody] NOT FOUND"));
    std::vector<std::string> found;
    // The output folder stands in as the shipped one, so the database is read the way the game
    // reads it. "Others" is in the English table but was not asked for, so it must not turn up.
    PlatformAPI::LocalizationDb(Files(folder / "device", folder / "out"))
        .GetAllTableItems([&](auto&& record) { found.push_back(record.Language + " " + record.Text); });
    EXPECT_THAT(found, testing::UnorderedElementsAre("English Wolves", "German W\u00F6lfe"));

    // One table that can't be read makes the whole run fail, and a database is still in place
    // afterwards.
    Files::Write(folder / "texts/German.json", "broken");
    EXPECT_FALSE(texts.GenerateDb(folder / "texts", folder / "out/localization_db"));
    EXPECT_TRUE(std::filesystem::exists(folder / "out/localization_db"));
}

TEST_F(TextToolsTest, TextsAreFoundInLayoutsAndCode) {
    Files::Write(
        folder / "Screen.json",
        R"({"column": ["title heading: Hello {name}", "button: Go", {"row": ["picture: star", "_"]}]})");
    Files::Write(folder / "Screen.cpp", R"(
    // _title->SetText("not this");
    Log::Info(_title->Text() +
              "nor this");
    _title->SetText("Hello " +
                    name + "!");
    _title->SetText("");
    _title->SetText(isLate ? "Say \"Good night\"" : App::IsOpen() ? "Open" : "Closed");
    const char* greeting = "Good morning";
    _title->SetText(Replaced(text, "Hello", greeting));
    _subtitle = "other";)");
    LocalizationManagerAsset found;
    found.Add(folder / "Screen.json", {folder / "Screen.cpp"});
    // The title and the button each give a template; the picture and "_" have no text.
    ASSERT_EQ(found.TextReferenceTemplates.size(), 2u);
    const auto& texts = found.TextReferenceTemplates[0].LocalizationData.LocalizationContent;
    std::map<std::string, int> lines;
    for (const auto& text : texts) lines[text.Content] = text.LineNumber;
    EXPECT_THAT(lines, ElementsAre(testing::Pair("Closed", 8), testing::Pair("Good morning {name}", 9),
                                   testing::Pair("Hello", 10), testing::Pair("Hello  {0} !", 5),
                                   testing::Pair("Hello {name}", 0), testing::Pair("Open", 8),
                                   testing::Pair("Say \"Good night\"", 8)));
    // A name that comes again keeps its number: both {a} become {0}.
    EXPECT_EQ(DeepReference::ReplaceRefNames("{a} {b} {a}"), "{0} {1} {0}");
    EXPECT_TRUE(LocalizationManagerAsset::IsText("Level {0}"));
    // Placeholders and quotes alone leave nothing to translate.
    EXPECT_FALSE(LocalizationManagerAsset::IsText("\"{0} {1}\""));
}

TEST_F(TextToolsTest, TextsThatTheGameChangesAreNoticed) {
    LocalizationManagerAsset collected;
    collected.TextReferenceTemplates = {{.TemplateAsset = "ShopScreen"}, {.TemplateAsset = "NewsScreen"}};
    FrameLoop loop;
    Container scope(loop);
    scope.Single<Files>(folder, folder);
    scope.Single<Ui, LayoutSource>();
    scope.Instance(collected);
    const auto root = Node::MakeRoot(scope, "root");
    for (const char* screen : {"ShopScreen", "NewsScreen"}) {
        // The node above the label has the template's name, which is how a label and its template
        // belong together.
        auto& label = root->AddChild(screen).AddChild("title").Add<Label>();
        label.SetText("Hello");
        label.Host().Add<LocalizationObserver>();
    }
    // This step lets the observers note "Hello" as the start. The change has to come after it, or
    // "Hello Ada" would be taken for the start itself.
    loop.Step(0.1);
    root->Find("ShopScreen")->GetInChildren<Label>()->SetText("Hello Ada");
    loop.Step(0.1);
    const auto& [shop, news] = std::tie(collected.TextReferenceTemplates[0].LocalizationData,
                                        collected.TextReferenceTemplates[1].LocalizationData);
    EXPECT_TRUE(shop.IsDynamic);
    EXPECT_EQ(shop.StartContent, LocalizationObserver::kDynamic);
    EXPECT_FALSE(news.IsDynamic);
    EXPECT_EQ(news.StartContent, "Hello");
}

}  // namespace
}  // namespace Orvex::Localization
