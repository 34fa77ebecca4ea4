#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <typeindex>
#include <unordered_map>

namespace Engine {

class Component;
class Node;
class Theme;

// Builds the parts of a component as "<its class>.json" says, in any folder below the layouts'. For a class
// inside of another that is "TradeScreen.Row.json". A layout is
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
    // Finds the files anew, and reads them again when they are needed.
    void Reload();

private:
    struct Builder;
    struct File;
    const File* Find(const std::type_info& type);

    Theme& _theme;
    std::filesystem::path _folder;
    std::map<std::string, File, std::less<>> _files;
    std::unordered_map<std::type_index, const File*> _ofType;
};

}  // namespace Engine
