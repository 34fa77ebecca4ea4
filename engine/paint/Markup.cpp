/*
 * Splits text with tags into plain text and runs, each giving the look from its start up to the
 * next run. ReadMarkup hands plain stretches to Reader::Add, and what stands between angle
 * brackets through ReadTag to Reader::Follow, which changes the current look and has Set record
 * it. What can't be followed as a tag stays in the text as it was written.
 */
#include "engine/paint/Markup.h"

#include "engine/paint/Sprite.h"

#include <charconv>

namespace Engine {

namespace {

// The views point into the source, so a Tag must not outlive it.
struct Tag {
    std::string_view name, value;  // <name=value ...>
    std::vector<std::pair<std::string_view, std::string_view>> more;
    bool closes = false;

    // The first of equal names wins. A missing name and one without a value both give an empty
    // text.
    std::string_view operator[](std::string_view key) const {
        for (auto& [name, value] : more)
            if (name == key) return value;
        return {};
    }
};

// What stands between < and >; none when it can't be a tag.
std::optional<Tag> ReadTag(std::string_view text) {
    Tag tag;
    size_t at = 0;
    auto spaces = [&] {
        while (at < text.size() && text[at] == ' ') ++at;
    };
    auto word = [&] {
        size_t start = at;
        while (at < text.size() && (std::isalnum(uint8_t(text[at])) || text[at] == '-')) ++at;
        return text.substr(start, at - start);
    };
    auto value = [&]() -> std::string_view {
        spaces();
        if (at == text.size() || text[at] != '=') return {};
        ++at;
        spaces();
        // Without a quote the value ends at the next space, so the space serves as the closing
        // quote. If the closing one is missing, the value takes all that's left.
        char quote = at < text.size() && (text[at] == '"' || text[at] == '\'') ? text[at++] : ' ';
        size_t start = at;
        at = std::min(text.find(quote, at), text.size());
        std::string_view result = text.substr(start, at - start);
        if (at < text.size()) ++at;
        return result;
    };
    if (text.starts_with('/')) tag.closes = true, ++at;
    tag.name = word();
    if (tag.name.empty()) return std::nullopt;
    tag.value = value();
    for (spaces(); at < text.size(); spaces()) {
        std::string_view name = word();
        // Something other than a letter, digit or '-' stands where a name should, so this is
        // ordinary text.
        if (name.empty()) return std::nullopt;
        tag.more.emplace_back(name, value());
    }
    return tag;
}

// "24", "24px", "120%" of the text's own size, "+4" or "-4".
std::optional<float> ReadSize(std::string_view text, float own) {
    bool percent = text.ends_with('%'), relative = text.starts_with('+') || text.starts_with('-');
    if (percent) text.remove_suffix(1);
    if (text.ends_with("px")) text.remove_suffix(2);
    // from_chars reads a minus but no plus, so only the plus is removed. With an own size of 20,
    // "+4" gives 24, "-4" gives 16 and "120%" gives 24.
    if (text.starts_with('+')) text.remove_prefix(1);
    float value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text must be the number, so "24em" is refused. from_chars also accepts "inf" and
    // "nan", which the last check keeps out.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(value))
        return std::nullopt;
    value = percent ? own * value / 100 : relative ? own + value : value;
    return std::clamp(value, 1.f, 1000.f);
}

class Reader {
public:
    Reader(const TextStyle& style, MarkedText& out)
        : _style(style),
          _out(out),
          _look{.size = style.size,
                .color = style.color,
                .bold = style.bold,
                .italic = style.italic,
                .align = style.horizontal} {
        // There is a run from the start on, which Set relies on when it looks at the last one.
        _out.runs.push_back({0, _look});
    }

    void Add(std::string_view text) {
        for (char c : text)
            if (c != '\r') _out.text += c;
    }

    // False when it is no tag that can be followed.
    bool Follow(const Tag& tag) {
        if (tag.name == "br") return Add("\n"), true;
        if (tag.name == "sprite") return !tag.closes && Picture(tag);
        auto kind =
            std::find_if(std::begin(kKinds), std::end(kKinds), [&](auto& k) { return k.name == tag.name; });
        if (kind == std::end(kKinds)) return false;
        // Changed as a copy, so a tag with a bad value leaves the current look as it was.
        TextLook look = _look;
        if (tag.closes) {
            // Searches from the innermost tag outwards, so tags may cross. If bold opens, then a
            // size, and bold closes first, the size stays. A closing tag that was never opened
            // vanishes from the text.
            auto open = std::find_if(_open.rbegin(), _open.rend(), [&](auto& o) { return o.first == kind; });
            if (open == _open.rend()) return true;
            kind->copy(look, open->second);
            // base() points one past the element of a reverse iterator, hence the step forward
            // first.
            _open.erase(std::next(open).base());
        } else {
            if (!kind->apply(*this, look, tag.value)) return false;
            _open.emplace_back(kind, _look);
        }
        Set(look);
        return true;
    }

private:
    // A closing tag brings back what its opening tag changed, and only that.
    struct Kind {
        std::string_view name;
        bool (*apply)(Reader&, TextLook&, std::string_view value);
        void (*copy)(TextLook&, const TextLook&);
    };
    template <auto Member>
    static void Copy(TextLook& to, const TextLook& from) {
        to.*Member = from.*Member;
    }
    template <auto Member>
    static bool SetTrue(Reader&, TextLook& look, std::string_view value) {
        return value.empty() && (look.*Member = true);
    }
    static bool SetSize(Reader& reader, TextLook& look, std::string_view value) {
        // Relative sizes start from the style's size, not from that of an enclosing tag, so nested
        // ones don't add up.
        std::optional<float> size = ReadSize(value, reader._style.size);
        if (size) look.size = *size;
        return size.has_value();
    }
    static bool SetColor(Reader&, TextLook& look, std::string_view value) {
        std::optional<Color> color = ParseColor(value);
        if (color) look.color = *color;
        return color.has_value();
    }
    static bool SetAlign(Reader&, TextLook& look, std::string_view value) {
        for (auto [name, align] :
             {std::pair{"left", TextAlign::Start}, {"center", TextAlign::Center}, {"right", TextAlign::End}})
            if (value == name) return look.align = align, true;
        return false;
    }
    static bool SetLink(Reader& reader, TextLook& look, std::string_view value) {
        // The index that the value gets when it is added below, so this must come first.
        look.link = int(reader._out.links.size());
        look.underlined = true;
        reader._out.links.emplace_back(value);
        return true;
    }
    static bool Ignore(Reader&, TextLook&, std::string_view) { return true; }
    static constexpr Kind kKinds[] = {
        {"b", SetTrue<&TextLook::bold>, Copy<&TextLook::bold>},
        {"i", SetTrue<&TextLook::italic>, Copy<&TextLook::italic>},
        {"u", SetTrue<&TextLook::underlined>, Copy<&TextLook::underlined>},
        {"s", SetTrue<&TextLook::struck>, Copy<&TextLook::struck>},
        {"size", SetSize, Copy<&TextLook::size>},
        {"color", SetColor, Copy<&TextLook::color>},
        {"align", SetAlign, Copy<&TextLook::align>},
        {"link", SetLink,
         [](TextLook& to, const TextLook& from) { to.link = from.link, to.underlined = from.underlined; }},
        {"margin", Ignore, [](TextLook&, const TextLook&) {}},
        {"voffset", Ignore, [](TextLook&, const TextLook&) {}},
        {"space", Ignore, [](TextLook&, const TextLook&) {}},
    };

    bool Picture(const Tag& tag) {
        // The first of the three that names a known sprite is taken.
        for (std::string_view name : {tag["name"], tag.value, tag["index"]})
            if (const Sprite* sprite = name.empty() ? nullptr : FindSprite(name)) {
                TextLook look = _look;
                look.sprite = sprite;
                Set(look);
                // One placeholder character in a run of its own carries the sprite. The look is
                // set back right after it, so the text that follows doesn't get it too.
                Add("\uFFFC");
                look.sprite = nullptr;
                Set(look);
                return true;
            }
        // An unknown picture leaves a gap in the text rather than markup.
        return !tag.value.empty() || !tag.more.empty();
    }

    void Set(const TextLook& look) {
        _look = look;
        // A run without text yet is overwritten, so tags in a row leave one run and no two start
        // at the same place.
        if (_out.runs.back().start == _out.text.size())
            _out.runs.back().look = look;
        else
            _out.runs.push_back({_out.text.size(), look});
    }

    const TextStyle& _style;
    MarkedText& _out;
    TextLook _look;
    std::vector<std::pair<const Kind*, TextLook>> _open;
};

}  // namespace

MarkedText ReadMarkup(std::string_view source, const TextStyle& style) {
    MarkedText marked;
    Reader reader(style, marked);
    while (!source.empty()) {
        size_t start = style.isRich ? std::min(source.find('<'), source.size()) : source.size();
        reader.Add(source.substr(0, start));
        source.remove_prefix(start);
        if (source.empty()) break;
        // A tag must close on its line and before another '<'. So in "a < b" followed by a real
        // tag, the first bracket stays text and the tag still works.
        size_t end = source.find_first_of("<>\n", 1);
        std::optional<Tag> tag;
        if (end != source.npos && source[end] == '>') tag = ReadTag(source.substr(1, end - 1));
        if (tag && reader.Follow(*tag)) {
            source.remove_prefix(end + 1);
        } else {
            // Only the bracket is passed on. The rest is searched again, and each round takes at
            // least one character, so the loop ends.
            reader.Add("<");
            source.remove_prefix(1);
        }
    }
    return marked;
}

}  // namespace Engine
