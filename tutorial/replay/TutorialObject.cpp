/*
 * Reads tutorials.json into a list of tutorials in the order of the file, shared and const from
 * then on.
 */
#include "tutorial/replay/TutorialObject.h"

#include <fstream>
#include <nlohmann/json.hpp>

#include "runtime/assets/ContentBundles.h"

namespace Orvex {

std::vector<std::shared_ptr<const TutorialObject>> TutorialObject::All(const Files& files) {
    std::ifstream file(FindContent(files, "tutorials.json"));
    std::vector<std::shared_ptr<const TutorialObject>> all;
    for (const auto& entry : nlohmann::json::parse(file)) {
        auto tutorial = std::make_shared<TutorialObject>();
        tutorial->title = entry.at("title");
        tutorial->icon = entry.at("icon");
        // A page must have its content; image and clip fall back to empty and the title to the
        // tutorial's, which is why that is read first. A missing required key throws and ends the
        // whole reading.
        for (const auto& page : entry.at("pages"))
            tutorial->TutorialPages.push_back({.Image = page.value("image", ""),
                                               .Clip = page.value("clip", ""),
                                               .Title = page.value("title", tutorial->title),
                                               .Content = page.at("content")});
        all.push_back(std::move(tutorial));
    }
    return all;
}

}  // namespace Orvex
