/*
 * Looks after the game's texts from the command line: it builds the localization database, lists
 * the texts that layouts and code show, exports them and adds new ones. RunTexts picks one of four
 * functions and hands on its result as an exit code. Finding and exporting both rest on FindTexts,
 * which pairs each layout with the sources of the same name; the texts command of a script uses it
 * too.
 */
#include "main/Texts.h"

#include <iostream>
#include <nlohmann/json.hpp>

#include "app/localization/tools/BulkLocalizationCreator.h"
#include "app/localization/tools/PreLoginTranslationAsset.h"
#include "app/localization/tools/TemplateData.h"
#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "runtime/text/TextKey.h"

using namespace Orvex;
using namespace Orvex::Localization;
using Texts = std::map<std::string, std::string>;

static std::filesystem::path TextFolder() { return Files::Content() / "texts"; }

static int Write() {
    return PreLoginTranslationAsset().GenerateDb(TextFolder(), Files::Content() / "localization_db") ? 0 : 1;
}

// The code of a class lies in the files that have its name.
static std::map<std::string, std::vector<std::filesystem::path>> Scripts(
    const std::filesystem::path& project) {
    std::map<std::string, std::vector<std::filesystem::path>> scripts;
    for (std::filesystem::recursive_directory_iterator at(project), end; at != end; ++at) {
        const auto& path = at->path();
        // Keeps the walk from going down into these folders, while it goes on beside them.
        if (path.filename() == "build" || path.filename() == ".git") at.disable_recursion_pending();
        // Filed by name without folder or ending, so Foo.h and Foo.cpp share one entry.
        if (path.extension() == ".cpp" || path.extension() == ".h") scripts[path.stem()].push_back(path);
    }
    return scripts;
}

LocalizationManagerAsset FindTexts() {
    const auto scripts = Scripts(Files::Content().parent_path());
    LocalizationManagerAsset found;
    // A set, because directories are listed in no fixed order and the layouts should be added in
    // the same order each time.
    std::set<std::filesystem::path> layouts;
    for (const auto& file : std::filesystem::recursive_directory_iterator(Files::Content() / "layouts"))
        if (file.path().extension() == ".json") layouts.insert(file.path());
    for (const auto& layout : layouts) {
        // Foo.json is searched together with Foo.h and Foo.cpp; a layout without such code gets an
        // empty list.
        const auto code = scripts.find(layout.stem());
        found.Add(layout, code == scripts.end() ? std::vector<std::filesystem::path>() : code->second);
    }
    return found;
}

static int Find() {
    std::map<std::string, Texts> languages;
    // The file's name without its ending is the language, such as English, which is looked up
    // below.
    for (const auto& file : std::filesystem::directory_iterator(TextFolder()))
        languages[file.path().stem()] = LoadJson(file.path()).get<Texts>();
    Texts keys;  // by English text
    // If several keys have the same English text, emplace keeps the first of them in the order of
    // the map.
    for (const auto& [key, text] : languages["English"]) keys.emplace(text, key);
    for (const TemplateData& data : FindTexts().TextReferenceTemplates)
        for (const auto& content : data.LocalizationData.LocalizationContent) {
            if (!LocalizationManagerAsset::IsText(content.Content)) continue;
            // A content may be a key or the English text, so a language lacks it only if it has
            // neither the content itself nor the key of that English text.
            std::string lacking;
            for (const auto& [language, texts] : languages)
                if (language != "English" && !texts.contains(content.Content) &&
                    !texts.contains(keys[content.Content]))
                    lacking += " " + language;
            // Texts without a script are reported under their layout.
            std::cout << (content.PathToScript.empty() ? data.TemplatePath : content.PathToScript) << ':'
                      << content.LineNumber << ": " << content.Content
                      << (lacking.empty() ? "" : "  [not in" + lacking + "]") << '\n';
        }
    return 0;
}

static int Export() {
    LocalizationExporterAsset exporter(std::filesystem::current_path());
    BulkLocalizationCreator creator(exporter);
    const Texts english = LoadJson(TextFolder() / "English.json").get<Texts>();
    for (const auto& [key, text] : english) creator.GetJson(key, text);

    std::set<std::string> ownKeys;  // texts that stand for themselves
    for (const TemplateData& data : FindTexts().TextReferenceTemplates)
        for (const auto& content : data.LocalizationData.LocalizationContent)
            if (LocalizationManagerAsset::IsText(content.Content)) ownKeys.insert(content.Content);
    // Translations may also be filed under the text itself: what is neither an English key nor
    // shaped like a key is taken for such a text.
    for (const auto& file : std::filesystem::directory_iterator(TextFolder()))
        for (const auto& [key, text] : LoadJson(file.path()).get<Texts>())
            if (!english.contains(key) && !Utils::IsTextKey(key)) ownKeys.insert(key);
    for (const std::string& text : ownKeys) creator.GetJson("", text);
    return exporter.SaveToJson() ? 0 : 1;
}

static int Add(const std::string& source) {
    LocalizationExporterAsset exporter(std::filesystem::current_path());
    BulkLocalizationCreator creator(exporter);
    // An argument that names an existing path is read as a file, and anything else is itself the
    // text to add. [STOP] anywhere in a file decides which of the two readers gets it.
    if (!std::filesystem::exists(source))
        creator.CreateItemFromCommaString(source);
    else if (Files::Read(source)->find("[STOP]") != std::string::npos)
        creator.CreateItemsFromFileWithStopAttributes(source);
    else
        creator.CreateItemsFromFile(source);
    return creator.ExportJson() ? 0 : 1;
}

int RunTexts(std::span<const std::string> arguments) {
    const std::string command = arguments.empty() ? "" : arguments[0];
    // The count of arguments has to match as well, so "write x" ends at the help. 2 tells wrong
    // use from 1, a failure.
    if (command == "write" && arguments.size() == 1) return Write();
    if (command == "find" && arguments.size() == 1) return Find();
    if (command == "export" && arguments.size() == 1) return Export();
    if (command == "add" && arguments.size() == 2) return Add(arguments[1]);
    std::cerr << kTextsHelp;
    return 2;
}
