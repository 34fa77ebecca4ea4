#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace Orvex::Localization {

// Where a component's code sets the text of one of its parts.
class DeepReference {
public:
    DeepReference(std::string typeName, std::string propertyName)
        : TypeName(std::move(typeName)), PropertyName(std::move(propertyName)) {}

    bool AlwayTextOnly = false;
    std::string TypeName, PropertyName;
    std::string PathToScript;
    std::vector<int> LineNumbers;    // from 1
    std::vector<int> InLineNumbers;  // where the property stands in each
    std::vector<std::string> Lines;  // whole statements

    // All statements with the property or, for texts only, those that read or set its text.
    void ReadLines(std::span<const std::string> lines, const std::string& scriptPath, bool textOnly);
    // Drops statements that replace a part of the text which it doesn't have, unless others set the text.
    void RemoveNonRelevantLines(std::string_view startText);
    bool HasLocalizerAdded(int lineIndex) const;
    static bool HasLocalizerAdded(std::string_view line);
    // "{name} has {count}" becomes "{0} has {1}".
    static std::string ReplaceRefNames(const std::string& text);
    // The texts that a variable is given above that line, each with its own line.
    std::vector<std::pair<int, std::string>> SearchForValue(const std::string& valueName, int stopAt) const;
    void Clear();

private:
    std::vector<std::string> _script;
};

}  // namespace Orvex::Localization
