/*
 * Translates between the game and a web page. Parse turns an address into a message from the page,
 * and OriginOf cuts an address down to its host; in the other direction ScriptText makes a text
 * fit for a script, which EvaluateJavaScript logs in part and hands to the device's own Evaluate.
 */
#include "social/web/WebView.h"

#include "engine/net/Http.h"
#include "runtime/log/Log.h"

namespace Orvex {

using Corvane::Platform::Debugging::Log;

std::optional<WebMessage> WebMessage::Parse(std::string_view address) {
    const size_t scheme = address.find("://");
    if (scheme == address.npos || address.substr(0, scheme) != kScheme) return std::nullopt;
    address.remove_prefix(scheme + 3);
    const size_t end = std::min(address.find('?'), address.size());
    WebMessage message{.Path = UrlDecode(address.substr(0, end))};
    // What is left starts with a separator on each pass, so one character can be dropped. Empty
    // pairs, as in "x=1&&y=2", are skipped, and of a repeated name the last value stays.
    for (address.remove_prefix(end); !address.empty();) {
        address.remove_prefix(1);  // "?" or "&"
        const std::string_view pair = address.substr(0, address.find('&'));
        const size_t equals = std::min(pair.find('='), pair.size());
        if (!pair.empty())
            message.Arguments[UrlDecode(pair.substr(0, equals))] =
                UrlDecode(pair.substr(std::min(equals + 1, pair.size())));
        address.remove_prefix(pair.size());
    }
    return message;
}

std::string OriginOf(std::string_view address) {
    const size_t scheme = address.find("://");
    if (!address.starts_with("https://") && !address.starts_with("http://")) return "";
    return std::string(address.substr(0, address.find_first_of("/?#", scheme + 3)));
}

std::string ScriptText(std::string_view text) {
    std::string script = "'";
    // Unsigned, because the bytes of UTF-8 letters above 127 could otherwise be negative, count as
    // less than 32 and be escaped one by one.
    for (const unsigned char c : text) {
        if (c < 32 || std::string_view("'\"\\<").find(char(c)) != std::string_view::npos)
            script += Format("\\u{0:X4}", int(c));
        else
            script += char(c);
    }
    // These two separators end a line in older JavaScript, even within quotes. Each takes three
    // bytes in UTF-8, hence the 3; the replacement is plain ASCII, so the search comes to an end.
    for (const auto& [line, code] : {std::pair("\u2028", "\\u2028"), {"\u2029", "\\u2029"}})
        for (size_t at; (at = script.find(line)) != script.npos;) script.replace(at, 3, code);
    return script + "'";
}

void WebView::EvaluateJavaScript(const std::string& script) {
    // What it carries is for the page alone.
    Log::VerboseToChannel(kHearthlightLog, "Webview evaluate js string {0}",
                          script.substr(0, script.find('(')));
    Evaluate(script, [](bool succeeded, const std::string& data) {
        if (succeeded)
            Log::VerboseToChannel(kHearthlightLog, "Success evaluating JavaScript with data: {0}", data);
        else
            Log::ErrorToChannel(kHearthlightLog, "Error evaluating JavaScript with code: {0}", data);
    });
}

}  // namespace Orvex
