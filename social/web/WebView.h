#pragma once

#include <map>
#include <optional>

#include "engine/core/Component.h"
#include "engine/core/HandlerList.h"

namespace Engine {
class Node;
}

namespace Orvex {

inline constexpr const char* kHearthlightLog = "Hearthlight";

// What a page says to the game.
struct WebMessage {
    std::string Origin;  // "https://host" of the page, as the browser knows it
    std::string Path;
    std::map<std::string, std::string, std::less<>> Arguments;

    // Empty for what the page doesn't say.
    std::string operator[](std::string_view name) const {
        const auto found = Arguments.find(name);
        return found == Arguments.end() ? "" : found->second;
    }

    // From a text, "hearthlight://path?action=logout"; none for anything else.
    static std::optional<WebMessage> Parse(std::string_view address);
    static constexpr std::string_view kScheme = "hearthlight";
};

// "https://host:port" of an address; empty for what is no web address.
std::string OriginOf(std::string_view address);

// A text between single quotes, such that nothing in it can end it.
std::string ScriptText(std::string_view text);

// A web page inside of the game: it fills its node and ends with it.
class WebView : public Component {
public:
    HandlerList<> PageFinished;
    HandlerList<int, const std::string&> PageError;  // and nothing is to be seen
    HandlerList<const WebMessage&> MessageReceived;
    HandlerList<const std::string&, const std::string&> RawMessageReceived;  // origin and text
    HandlerList<const std::string&> Keyboard;                                // "keyboardDidShow" and its kin

    virtual void Load(const std::string& address) = 0;
    void EvaluateJavaScript(const std::string& script);

protected:
    // What the script gives, or why it failed.
    using Evaluated = std::function<void(bool succeeded, const std::string& data)>;
    virtual void Evaluate(const std::string& script, Evaluated then) = 0;
};

// The device's kind of web view.
class IWebViews {
public:
    virtual ~IWebViews() = default;
    virtual WebView& Create(Node& parent) = 0;
};

}  // namespace Orvex
