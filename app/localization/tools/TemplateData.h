#pragma once

#include <filesystem>

#include "app/localization/tools/DeepReference.h"

namespace Engine {
class Node;
}

namespace Orvex::Localization {

struct LocalizationContent {
    std::string PathToScript;
    int LineNumber = 0;
    std::string Content;  // perhaps with {0} and so on
};

// All texts that one label can show.
struct LocalizationData {
    std::string StartContent;  // in the layout
    bool IsDynamic = false;    // the running game has changed it
    std::vector<Localization::LocalizationContent> LocalizationContent;

    // Only texts, and each once.
    void AddToLocalizationContent(Localization::LocalizationContent content);
};

// A part of a layout that shows a text, with the code that changes it.
struct TemplateData {
    std::string TemplateAsset;  // the component's class
    std::string TemplatePath;   // its layout
    Localization::LocalizationData LocalizationData;
    std::vector<DeepReference> TextChangeReferences;

    void UpdateLocalizationData();

private:
    void AddStatement(const DeepReference& reference, const std::string& line, int lineNumber);
};

// Finds the texts of screens, in their layouts and in their code.
class LocalizationManagerAsset {
public:
    std::vector<TemplateData> TextReferenceTemplates;

    // All parts with a text in that layout; the component's code lies in the scripts.
    void Add(const std::filesystem::path& layout, const std::vector<std::filesystem::path>& scripts);
    void Clear() { TextReferenceTemplates.clear(); }

    // Whether more than placeholders is to be read.
    static bool IsText(std::string text);
    // Whose layout that object or the nearest one above it has; null when there is none.
    TemplateData* FindTemplateVersionData(const Node& node);
};

}  // namespace Orvex::Localization
