#pragma once

#include <filesystem>
#include <map>
#include <nlohmann/json_fwd.hpp>

namespace Engine {

class Component;
class Node;
class Theme;

// Builds the parts of a component as "<its class>.json" says. A layout is
//   {"style": "dialog", "column": ["title title", "message",
//                                  {"row": ["noButton: NO", "yesButton primary: YES"]}]}
// An item is "part styles: text". The part is a slot of the component ("panel+panelGroup" when one node fills
// several) or, for decoration, "label", "panel", "picture: star", "button", "scroll" or "space". As an object
// it has the same as "part" and any field of a style besides; "row", "column", "grid" or "layers" hold the
// items inside.
class Layouts {
public:
    Layouts(Theme& theme, std::filesystem::path folder);
    ~Layouts();
    void Build(Component& component);

private:
    struct Builder;
    const nlohmann::json& Load(const std::string& name);

    Theme& _theme;
    std::filesystem::path _folder;
    std::map<std::string, nlohmann::json> _files;
};

}  // namespace Engine
