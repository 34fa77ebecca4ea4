/*
 * Finds the texts that labels may show, in JSON layouts and in scripts. Add walks a layout with
 * CollectTexts, makes a TemplateData for a part, and lets a DeepReference gather the statements on
 * its member; UpdateLocalizationData then takes the texts out of those. LocalizationObserver
 * reaches the same records through FindTemplateVersionData. Scripts are read with regexes, so what
 * they add comes from quoted literals.
 */
#include "app/localization/tools/TemplateData.h"

#include <nlohmann/json.hpp>
#include <regex>
#include <sstream>

#include "engine/core/Log.h"
#include "engine/core/Node.h"
#include "engine/device/Files.h"
#include "engine/device/Json.h"
#include "engine/text/Culture.h"
#include "runtime/math/FirstOrNull.h"
#include "runtime/text/ReplaceText.h"

namespace Orvex::Localization {

using nlohmann::json;

void LocalizationData::AddToLocalizationContent(Localization::LocalizationContent content) {
    static const std::set<std::string_view> kNothing{"", "\"\"", "$\"\"", " \"\"", " $\"\""};
    const auto isSame = [&](const auto& known) { return known.Content == content.Content; };
    // The first place that gives a text is kept, so the order of calls decides which script and
    // line it shows.
    if (!kNothing.contains(content.Content) && std::ranges::none_of(LocalizationContent, isSame))
        LocalizationContent.push_back(std::move(content));
}

void TemplateData::UpdateLocalizationData() {
    LocalizationData.LocalizationContent.clear();
    for (const DeepReference& reference : TextChangeReferences)
        for (size_t i = 0; i < reference.Lines.size(); ++i)
            AddStatement(reference, reference.Lines[i], reference.LineNumbers[i]);
    LocalizationData.AddToLocalizationContent({"", 0, LocalizationData.StartContent});
}

// Without what the code needs to write it down.
static std::string Unescaped(std::string text) {
    Utils::ReplaceAll(text, "\\\"", "\"");
    Utils::ReplaceAll(text, "\\n", "\n");
    return text;
}

// A text that is put together gets placeholders for what is not written in quotes. Where the code chooses one
// of several, each is a text.
void TemplateData::AddStatement(const DeepReference& reference, const std::string& line, int lineNumber) {
    // kChoice wants a question mark or a lone colon, so the :: of a qualified name doesn't split a
    // text.
    static const std::regex kQuoted(R"re("((?:\\.|[^"\\])*)")re"), kChoice(R"(\?|(^|[^:]):([^:]|$))");
    std::vector<std::vector<std::string>> texts;  // the parts of each
    for (std::sregex_iterator part(line.begin(), line.end(), kQuoted), end; part != end; ++part) {
        // Looks at the code since the last literal. In big ? "Bear" : "Wolf" the colon begins a
        // second text, while in "Level" + n + "done" the second literal joins the first.
        if (texts.empty() || std::regex_search(part->prefix().str(), kChoice)) texts.emplace_back();
        texts.back().push_back(Unescaped(part->str(1)));
    }
    for (const auto& parts : texts) {
        std::string text;
        int placeholder = 0;
        // "Level" and "done" become "Level {0} done": the first opens the placeholder and the
        // second closes it.
        for (size_t i = 0; i < parts.size() && parts.size() > 1; ++i)
            text += i % 2 ? "} " + parts[i] : parts[i] + " {" + std::to_string(placeholder++);
        if (parts.size() == 1) text = parts[0];
        LocalizationData.AddToLocalizationContent({reference.PathToScript, lineNumber, text});
    }

    // Something else in place of a part of the text.
    static const std::regex kReplacement(R"re(replace.*, *([^",()]+)\))re", std::regex::icase);
    // Fits when the last argument is a bare name: ReplaceAll(text, "{0}", name) gives name, and
    // the first literal is the part it replaces.
    std::smatch value;
    if (texts.empty() || !std::regex_search(line, value, kReplacement)) return;
    const std::string& part = texts[0][0];
    // With "Hello {0}" in the layout and name = "Wolf" further up, "Hello Wolf" is added under the
    // line of that assignment.
    for (const auto& [number, found] : reference.SearchForValue(value.str(1), lineNumber)) {
        std::string replaced = LocalizationData.StartContent;
        if (replaced.find(part) == replaced.npos)
            Log::Error("Cannot Find [" + part + "], in: " + replaced);
        else if (!part.empty())
            Utils::ReplaceAll(replaced, part, found);
        LocalizationData.AddToLocalizationContent({reference.PathToScript, number, replaced});
    }
}

static std::vector<std::string> LinesOf(const std::filesystem::path& file) {
    // A file that gives no text counts as one without lines.
    std::istringstream text(Files::Read(file).value_or(""));
    std::vector<std::string> lines;
    for (std::string line; std::getline(text, line);) lines.push_back(line);
    return lines;
}

// Items are "part styles: text", or objects that say the same and hold others.
static void CollectTexts(const json& item,
                         const std::function<void(std::string part, std::string text)>& found) {
    if (item.is_string()) {
        const std::string words = item;
        // "label big: Wolves" gives the part "label" and the text "Wolves". Without ": " the text
        // is empty.
        const size_t colon = words.find(": ");
        found(words.substr(0, words.find_first_of(" :")), colon == words.npos ? "" : words.substr(colon + 2));
    } else if (item.is_array()) {
        for (const json& inner : item) CollectTexts(inner, found);
    } else if (item.is_object()) {
        if (item.contains("part")) CollectTexts(item["part"], found);
        if (item.contains("text")) found(item.value("part", ""), item["text"]);
        for (const char* stack : {"row", "column", "grid", "layers"})
            if (item.contains(stack)) CollectTexts(item[stack], found);
    }
}

void LocalizationManagerAsset::Add(const std::filesystem::path& layout,
                                   const std::vector<std::filesystem::path>& scripts) {
    static const std::set<std::string_view> kPictures{"picture", "space"};
    const std::string name = layout.stem().string();
    CollectTexts(LoadJson(layout), [&](std::string part, std::string text) {
        if (kPictures.contains(part)) return;
        TemplateData data{.TemplateAsset = name, .TemplatePath = layout.string()};
        data.LocalizationData.StartContent = std::move(text);
        // Another part name stands for a member of the component: for title, the scripts are
        // searched for _title.
        if (part != "label" && part != "button" && !part.empty()) {
            DeepReference reference(name, "_" + part);
            for (const auto& script : scripts) reference.ReadLines(LinesOf(script), script.string(), true);
            data.TextChangeReferences.push_back(std::move(reference));
        }
        data.UpdateLocalizationData();
        // A part for which neither layout nor code gives a text is dropped.
        if (!data.LocalizationData.LocalizationContent.empty())
            TextReferenceTemplates.push_back(std::move(data));
    });
}

bool LocalizationManagerAsset::IsText(std::string text) {
    Utils::ReplaceAll(text, "\"", "");
    // "{0}" alone leaves nothing and is no text, but "{0} wolves" is one.
    text = std::regex_replace(text, std::regex(R"(\{.*?\})"), "");
    return text.find_first_not_of(" \t\r\n") != text.npos;
}

TemplateData* LocalizationManagerAsset::FindTemplateVersionData(const Node& node) {
    for (const Node* at = &node; at; at = at->Parent()) {
        const std::string name = ToUpper(at->Name());
        // The node's name only has to contain the layout's, in capitals or not: "ShopScreen 2"
        // fits shopscreen. The pointer holds until TextReferenceTemplates changes.
        auto* found = FirstOrNull(TextReferenceTemplates, [&](const TemplateData& data) {
            return name.find(ToUpper(data.TemplateAsset)) != name.npos;
        });
        if (found) return found;
    }
    Log::Warning("no layout is known for " + node.Name());
    return nullptr;
}

}  // namespace Orvex::Localization
