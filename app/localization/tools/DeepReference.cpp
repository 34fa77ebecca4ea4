/*
 * Collects the statements that touch one member from a component's source lines, by regex and not
 * by parsing. ReadLines fills LineNumbers, InLineNumbers and Lines, where the same index means the
 * same statement, and keeps the script for SearchForValue. RemoveNonRelevantLines and Clear
 * shorten the three lists together, which keeps them in step.
 */
#include "app/localization/tools/DeepReference.h"

#include <regex>

#include "engine/core/Log.h"
#include "engine/text/Culture.h"
#include "runtime/text/ReplaceText.h"

namespace Orvex::Localization {

// Makes a name match literally in a regex: a.b becomes a\.b, which no longer fits "axb".
static std::string Escaped(std::string_view name) {
    std::string pattern;
    for (char c : name) {
        if (std::string_view("[](){}.*+?^$|\\").find(c) != std::string_view::npos) pattern += '\\';
        pattern += c;
    }
    return pattern;
}

void DeepReference::ReadLines(std::span<const std::string> lines, const std::string& scriptPath,
                              bool textOnly) {
    static const std::regex kLogs(R"((Debug.*\()|(Log::\w+\())");
    const std::string property = Escaped(PropertyName);
    const bool onlyTexts = textOnly || AlwayTextOnly;
    // For _title, "_title->SetText(" fits and "_title->SetTextColor(" doesn't, because of the \b.
    // Get<Label> later in the line fits too.
    const std::regex pattern(onlyTexts ? property + R"((\.|->)(Text|SetText|SetTextKey)\b|)" + property +
                                             R"(.*Get<(Label|Graphic)>)"
                                       : "(" + property + ")");
    bool inLog = false, inStatement = false;
    const size_t found = Lines.size();
    for (size_t i = 0; i < lines.size(); ++i) {
        const std::string trimmed(Trimmed(lines[i]));
        const bool ends = trimmed.find(';') != trimmed.npos;
        if (trimmed.starts_with("//")) continue;
        // A log call is passed over up to the line with a semicolon, so that its texts are not
        // collected.
        if (inLog || std::regex_search(trimmed, kLogs)) {
            inLog = !ends;
        } else if (inStatement) {
            // Joins the statement begun above, which keeps the number of its first line.
            Lines.back() += ReplaceRefNames(trimmed);
            inStatement = !ends;
        } else if (const int number = int(i) + 1;
                   std::regex_search(lines[i], pattern) && !std::ranges::count(LineNumbers, number)) {
            PathToScript = scriptPath;
            LineNumbers.push_back(number);
            // Counted from 0 in the untrimmed line, whereas Lines holds trimmed ones.
            InLineNumbers.push_back(int(lines[i].find(PropertyName)));
            Lines.push_back(ReplaceRefNames(trimmed));
            inStatement = !ends;
        }
    }
    // A script that adds no statement leaves the one held before in place.
    if (Lines.size() > found) _script.assign(lines.begin(), lines.end());
}

std::vector<std::pair<int, std::string>> DeepReference::SearchForValue(const std::string& valueName,
                                                                       int stopAt) const {
    // For word, the line word = "Wolves"; gives Wolves. A comparison with == doesn't fit, as a
    // quote has to follow the first equals sign.
    const std::regex pattern("\\b" + Escaped(valueName) + "\\b[^=]*= *\"(.*?)\"");
    std::vector<std::pair<int, std::string>> texts;
    std::smatch text;
    for (int number = 1; number < stopAt && number <= int(_script.size()); ++number)
        if (std::regex_search(_script[size_t(number) - 1], text, pattern))
            texts.emplace_back(number, text.str(1));
    return texts;
}

std::string DeepReference::ReplaceRefNames(const std::string& text) {
    static const std::regex kNames(R"(\{(.*?)\})");
    std::string renumbered = text;
    int number = 0;
    // Walks the original text, so numbers already put in are not taken for names. A name that
    // comes twice keeps its first number, as ReplaceAll changes both at once.
    for (std::sregex_iterator name(text.begin(), text.end(), kNames), end; name != end; ++name)
        Utils::ReplaceAll(renumbered, name->str(), "{" + std::to_string(number++) + "}");
    return renumbered;
}

void DeepReference::RemoveNonRelevantLines(std::string_view startText) {
    static const std::regex kReplacement("Replace(?:All)?\\((?:[^\"]*, )?\"(.*?)\"", std::regex::icase);
    const auto replaces = [](const std::string& line) { return std::regex_search(line, kReplacement); };
    // An assignment that is no replacement may bring in another text, so startText can't rule out
    // anything then.
    if (std::ranges::any_of(Lines,
                            [&](const auto& line) { return line.find('=') != line.npos && !replaces(line); }))
        return;
    // With "Level {0}" as startText, a statement that replaces "{0}" stays and one for "{1}" goes.
    // It runs backwards, so that erasing moves no index still to come.
    for (size_t i = Lines.size(); i-- > 0;) {
        std::smatch found;
        if (!std::regex_search(Lines[i], found, kReplacement) ||
            startText.find(found.str(1)) != startText.npos)
            continue;
        Lines.erase(Lines.begin() + ptrdiff_t(i));
        LineNumbers.erase(LineNumbers.begin() + ptrdiff_t(i));
        InLineNumbers.erase(InLineNumbers.begin() + ptrdiff_t(i));
    }
}

bool DeepReference::HasLocalizerAdded(std::string_view line) {
    const std::string capitals = ToUpper(line);
    return capitals.find("LOCALIZATIONMANAGER.") != capitals.npos ||
           capitals.find("GETTEXTBYKEY") != capitals.npos || capitals.find("SETTEXTKEY") != capitals.npos;
}

bool DeepReference::HasLocalizerAdded(int lineIndex) const {
    if (lineIndex < 0) {
        Log::Warning("LOCALIZATION: LINE INDEX HAS TO BE LARGER OR EQUAL TO 0");
        return false;
    }
    // The cast needs the check above, since a negative index would become a huge one.
    if (size_t(lineIndex) >= Lines.size()) {
        Log::Warning(
            "LOCALIZATION: YOU ARE TRYING TO COMPARE A LINE INDEX GREATER THAN THE AMOUNT OF STORED LINES");
        return false;
    }
    return HasLocalizerAdded(Lines[size_t(lineIndex)]);
}

void DeepReference::Clear() {
    LineNumbers.clear();
    InLineNumbers.clear();
    Lines.clear();
}

}  // namespace Orvex::Localization
