#pragma once

#include "app/localization/tools/LocalizationExporterAsset.h"

namespace Orvex::Localization {

// Brings in many texts at once.
class BulkLocalizationCreator {
public:
    struct KeyAndContent {
        std::string LocalizationKey, LocalizationContent;
    };
    std::vector<KeyAndContent> BulkItems;
    std::string BulkLocalizationType = "PRE_BUILT";

    explicit BulkLocalizationCreator(LocalizationExporterAsset& exporter) : _exporter(exporter) {}

    // What stands between commas, also nothing.
    void CreateItemFromCommaString(std::string_view commaString);
    // One in each line. Both throw when there is no such file.
    void CreateItemsFromFile(std::string pathToFile);
    // They may take several lines; a line with [STOP] stands between two.
    void CreateItemsFromFileWithStopAttributes(std::string pathToFile);

    // The entry, which the exporter then has as well.
    std::string GetJson(const std::string& key, const std::string& content);
    // All of them, also as a file of their own.
    bool ExportJson();

private:
    void Add(std::string text) { BulkItems.push_back({text, text}); }
    LocalizationExporterAsset& _exporter;
};

}  // namespace Orvex::Localization
