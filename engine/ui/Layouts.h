#pragma once

#include "engine/device/TypeFiles.h"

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
    Layouts(Theme& theme, std::filesystem::path folder) : _theme(theme), _files(std::move(folder)) {}
    void Build(Component& component);
    void Reload() { _files.Reload(); }

private:
    struct Builder;

    Theme& _theme;
    TypeFiles _files;
};

}  // namespace Engine
