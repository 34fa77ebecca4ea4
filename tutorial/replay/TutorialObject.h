#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace Engine {
class Files;
class Node;
}  // namespace Engine

namespace Orvex {

// Something that is explained again whenever a player wants, page by page.
struct TutorialObject {
    struct Page {
        std::string Image;  // a model or an icon, or
        std::string Clip;   // a film of that name
        std::string Title, Content;
        // What stands there in place of all that, if anything.
        std::function<Engine::Node&(Engine::Node& place)> TutorialTemplate = {};
    };
    std::string title, icon;
    std::vector<Page> TutorialPages;

    // As content/tutorials.json has them.
    static std::vector<std::shared_ptr<const TutorialObject>> All(const Engine::Files& files);
};

// Somebody wants to read it.
struct ShowTutorialSignal {
    std::shared_ptr<const TutorialObject> Tutorial;
};

}  // namespace Orvex
