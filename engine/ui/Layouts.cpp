/*
 * Builds the node tree of a component's UI from the JSON layout found for its type, and makes the
 * needed slots that the layout leaves out. Build settles which node holds the UI; Dress then
 * styles it and hands its item lists to Fill, which calls Item for each entry, and Item may call
 * Dress again for the new node, so nesting in the file becomes nesting of nodes. Mistakes are
 * reported with the path to the item, and building goes on with the rest. With a layout, MakeRest
 * must come after it, because it looks for slots that are still empty.
 */
#include "engine/ui/Layouts.h"

#include <nlohmann/json.hpp>

#include "engine/core/Log.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Stack.h"

namespace Engine {

using nlohmann::json;

namespace {

// "closeButton" says "Close" until somebody gives it a text.
std::string Readable(std::string_view name) {
    // A name that is nothing but the ending keeps it, so "Button" stays "Button".
    for (std::string_view kind : {"Button", "Toggle"})
        if (name.ends_with(kind) && name.size() > kind.size()) name.remove_suffix(kind.size());
    std::string text;
    // A capital starts a new word in small letters: "buyNowButton" has lost its ending by now and
    // becomes "Buy now". An underscore is dropped without leaving a space.
    for (char c : name) {
        if (c == '_') continue;
        if (std::isupper(static_cast<unsigned char>(c)) && !text.empty()) text += ' ';
        text += static_cast<char>(text.empty() ? std::toupper(c) : std::tolower(c));
    }
    return text;
}

template <class T>
Graphic& Decorate(Node& node) {
    return node.Add<T>();
}
// Make looks here after the slots, so a slot of the component called "panel" wins over the
// decoration.
const std::map<std::string, Graphic& (*)(Node&), std::less<>> kDecorations = {
    {"label", Decorate<Label>},   {"panel", Decorate<Panel>},       {"picture", Decorate<Picture>},
    {"button", Decorate<Button>}, {"scroll", Decorate<ScrollView>},
};

template <class T>
Stack& Pile(Node& node) {
    return node.Add<T>();
}
// Null for "layers": Fill makes no stack then, and RectTransform::Solve places the items by their
// own anchors.
const std::map<std::string, Stack& (*)(Node&)> kStacks = {
    {"row", Pile<Row>}, {"column", Pile<Column>}, {"grid", Pile<Grid>}, {"layers", nullptr}};

// Beside those of a style.
const std::set<std::string, std::less<>> kKeys = {
    "part",  "style",    "text",   "hidden",  "fit",       "pack",    "columns", "min",   "max",     "whole",
    "limit", "password", "scroll", "options", "multiline", "palette", "icons",   "texts", "resource"};

}  // namespace

struct Layouts::Builder {
    Theme& theme;
    Component& component;
    // Null when the class has no layout; Report then names the class instead of a path.
    const TypeFiles::File* file;
    // Path to the item being built, such as "column[1].row[0]". Fill extends it for each item and
    // puts it back afterwards.
    std::string place = "";

    void Report(const std::string& mistake) const {
        std::string source = file ? file->path.string() : ShortTypeName(typeid(component));
        Log::Error(source + ": " + place + (place.empty() ? "" : ": ") + mistake);
    }

    template <class T>
    T Read(const json& look, const char* key, T none) const {
        // A missing key gives `none` without throwing, so the handler runs when the key is there
        // with a value of another type, and look[key] finds it. `look` has to be an object.
        try {
            return look.value(key, none);
        } catch (const json::exception&) {
            Report(std::string(key) + ": not a value for this: " + look[key].dump());
            return none;
        }
    }

    // The node's look: what it is by itself, then the named styles, then what is written out.
    void Dress(Node& node, std::string_view styles, const json& look) {
        auto& rect = node.GetOrAdd<RectTransform>();
        auto* graphic = node.Get<Graphic>();
        Style style;
        // RectTransform::Apply overwrites padding and grow, so a node without a graphic starts
        // from its own values. Otherwise a "space" with a style would lose the grow that Make gave
        // it.
        if (graphic)
            style = graphic->GetStyle();
        else
            style.padding = rect.Padding(), style.grow = rect.Grow();
        // A mistake ends this step, and the style is used as it stands by then.
        try {
            theme.Apply(styles, style);
            theme.Apply(look, style);
        } catch (const std::exception& mistake) {
            Report(mistake.what());
        }
        // A plain node has nothing to draw these with, so it gets a panel once one of the colours
        // isn't fully transparent.
        if (!graphic && (style.fill.a > 0 || style.edge.a > 0 || style.outline.a > 0 ||
                         style.backdrop.a > 0 || style.shadow.a > 0))
            graphic = &node.Add<Panel>();
        if (graphic) {
            graphic->SetStyle(style);
            if (look.contains("icon")) graphic->SetIcon(style.icon);  // its own, whatever style comes later
        } else {
            rect.Apply(style);
        }
        if (auto* element = node.Get<Element>()) Configure(*element, look);
        // nlohmann::json goes through the keys in sorted order, whatever their order in the file.
        // With both a "column" and a "row", the column is filled first and its stack is switched
        // off when the row comes.
        for (auto& [key, items] : look.items()) {
            auto stack = kStacks.find(key);
            if (stack != kStacks.end())
                Fill(node, *stack->second, key, items, style.spacing, look);
            else if (!kKeys.contains(key) && !Theme::IsField(key))
                Report("no such field: " + key);
        }
        if (Read(look, "hidden", false)) node.SetActive(false);
    }
    void Configure(Element& element, const json& look) const {
        try {
            element.Configure(look);
        } catch (const std::exception& mistake) {
            Report(mistake.what());
        }
    }

    void Fill(Node& node, Stack& (*make)(Node&), const std::string& key, const json& items, float spacing,
              const json& look) {
        // An element such as a scroll view has a node of its own for what is inside it; the items
        // and their stack belong there.
        auto* element = node.Get<Element>();
        Node& content = element ? element->Content() : node;
        // Solve takes the first enabled stack, so an earlier one must be off for the new one to
        // arrange the items.
        if (auto* other = content.Get<Stack>()) other->SetEnabled(false);
        if (make) {
            Stack& stack = make(content);
            stack.SetSpacing(spacing);
            Configure(stack, look);
        }
        if (!items.is_array()) return Report(key + ": not a list");
        for (size_t i = 0; i < items.size(); ++i) {
            std::string outer = place;
            place += (place.empty() ? "" : ".") + key + "[" + std::to_string(i) + "]";
            Item(content, items[i]);
            place = outer;
        }
    }

    void Item(Node& parent, const json& item) {
        static const json kNothing = json::object();
        const json& look = item.is_object() ? item : kNothing;
        if (!item.is_object() && !item.is_string()) return Report("neither a text nor an object");
        const std::string none;
        std::string head = item.is_string() ? item.get<std::string>() : Read(look, "part", none);
        std::string text = Read(look, "text", none), styles = Read(look, "style", none);
        // "yesButton primary: YES" splits at 17 into the text "YES" and the head "yesButton
        // primary", which gives the part "yesButton" and the style "primary". Only the first colon
        // counts, so a text may contain others. The text after it replaces the "text" field, while
        // the styles of the head go before those of the "style" field.
        if (size_t colon = head.find(':'); colon != head.npos) {
            text = head.substr(std::min(head.find_first_not_of(' ', colon + 1), head.size()));
            head.resize(colon);
        }
        size_t end = std::min(head.find(' '), head.size());
        std::string part = head.substr(0, end);
        if (end < head.size()) styles = head.substr(end + 1) + " " + styles;

        Node& node = parent.AddChild(part);
        node.GetOrAdd<RectTransform>();
        // An empty part is a plain node that just holds items. With an unknown one the node goes
        // away again, and the items inside it are never built.
        if (!part.empty() && !Make(node, part)) return node.DestroyNow();
        // This comes before Dress, so that an "icon" written in the same object replaces the one
        // set here.
        if (auto* graphic = node.Get<Graphic>(); graphic && !text.empty()) {
            if (dynamic_cast<Picture*>(graphic))
                graphic->SetIcon(text);
            else
                graphic->SetTextKey(text);
        }
        if (!styles.empty() || !look.empty()) Dress(node, styles, look);
        // Only after Dress is it known whether the button got an icon or items of its own, which
        // make a label needless.
        auto* button = component.FindSlot(part) ? node.Get<Button>() : nullptr;
        if (button && button->Text().empty() && button->GetStyle().icon.empty() && node.Children().empty())
            button->SetText(Readable(part));
    }

    // The name before the first '+' decides whether the part means slots. Then each name fills its
    // slot with the same node; one that is unknown or filled already is reported, but the node
    // stays and the result is still true.
    bool Make(Node& node, const std::string& part) {
        if (component.FindSlot(part.substr(0, part.find('+')))) {
            for (size_t start = 0, end; start <= part.size(); start = end + 1) {
                end = std::min(part.find('+', start), part.size());
                auto* slot = component.FindSlot(part.substr(start, end - start));
                if (!slot)
                    Report("the component has no part " + part.substr(start, end - start));
                else if (slot->Filled())
                    Report(part.substr(start, end - start) + " is there twice");
                else
                    slot->Make(node);
            }
        } else if (auto decoration = kDecorations.find(part); decoration != kDecorations.end()) {
            decoration->second(node);
        } else if (part == "space") {
            node.AsRect()->SetGrow({1, 1});
        } else {
            Report("the component has no part " + part);
            return false;
        }
        return true;
    }

    // Skips filled slots, so it can run a second time after Build has called it for an object of
    // the world.
    void MakeRest(Node& parent) {
        for (auto* slot = component.FirstSlot(); slot; slot = slot->Next()) {
            if (slot->Filled() || !slot->Needed()) continue;
            Node& node = parent.AddChild(std::string(slot->Name()));
            slot->Make(node);
            auto* control = node.Get<Control>();
            if (control && control->Text().empty() && !dynamic_cast<TouchArea*>(control))
                control->SetText(Readable(slot->Name()));
        }
    }
};

void Layouts::Build(Component& component) {
    Node* place = &component.Host();
    const TypeFiles::File* found = _files.Find(typeid(component));
    // Null rather than an empty object, so that a class without a layout can be told from a file
    // that holds something else.
    static const json kNothing;
    const json& file = found ? *found->content : kNothing;
    Builder builder{_theme, component, found};
    // Objects of the world keep their UI on a canvas of their own.
    if (!place->GetInParents<RectTransform>()) {
        bool any = file.is_object();
        // Without a layout it shows only after making the slots whether there is any UI among
        // them. If not, the component gets no canvas.
        if (!any) {
            builder.MakeRest(*place);
            for (Node* child : place->Children()) any |= child->AsRect() && component.FindSlot(child->Name());
            if (!any) return;
        }
        Node& canvas = place->AddChild("ui");
        canvas.Add<Canvas>();
        // A copy, as SetParent changes the list of children during the loop.
        auto children = place->Children();
        for (Node* child : children)
            if (child->AsRect() && child != &canvas) child->SetParent(canvas);
        place = &canvas;
    }
    // The stack of a parent decides on place and size, so only a free node may fill its parent or
    // take the default style.
    bool isFree = !place->Parent() || !place->Parent()->Get<Stack>();
    auto& rect = place->GetOrAdd<RectTransform>();
    if (file.is_object()) {
        // Before Dress, so that a place given in the file still replaces this one.
        if (isFree && !rect.IsPlaced()) rect.Fill();
        builder.Dress(*place, builder.Read(file, "style", std::string()), file);
    } else {
        if (!file.is_null()) builder.Report("a layout is an object");
        if (isFree) builder.Dress(*place, "default", json::object());
    }
    if (!place->Get<Stack>() && !file.is_object()) place->Add<Column>().SetMostColumns(4);
    builder.MakeRest(*place);
}

}  // namespace Engine
