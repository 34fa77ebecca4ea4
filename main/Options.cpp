/*
 * Walks through the arguments once, from left to right, and writes each value straight into the
 * caller's Options. The first argument that doesn't fit ends the walk with a sentence for the
 * user; nothing is undone then, so the Options are complete only after std::nullopt. An option
 * that is given twice keeps the later value.
 */
#include "main/Options.h"

#include <charconv>

std::optional<std::string> ReadOptions(std::vector<std::string> arguments, Options& options) {
    // The whole text has to be a number: from_chars stops at the first foreign letter, so "12a"
    // leaves end short of the text's end. A value too large for an int comes back as an error.
    auto number = [](std::string_view text, int& value) {
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        return error == std::errc() && end == text.data() + text.size() && value >= 0;
    };
    // NaN fails here too, since no comparison with it is true.
    auto degrees = [](std::string_view text, double most, double& value) {
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
        return error == std::errc() && end == text.data() + text.size() && std::abs(value) <= most;
    };
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        if (name == "--headless") {
            options.headless = true;
            continue;
        }
        if (name == "--help" || name == "-h") {
            options.help = true;
            continue;
        }
        if (name == "--show-log") {
            options.showLog = true;
            continue;
        }
        // An unknown word at the very end lands here as well, hence the double wording.
        if (i + 1 == arguments.size()) return name + " is no option, or lacks its value; see --help";
        const std::string& value = arguments[++i];
        bool good = true;
        if (name == "--frames") {
            good = number(value, options.frames);
        } else if (name == "--rate") {
            good = number(value, options.rate) && options.rate > 0 && options.rate <= 30;
        } else if (name == "--peers") {
            good = number(value, options.peers) && options.peers > 0 && options.peers < 65536;
        } else if (name == "--size") {
            // In "540x960" x is 3, so the numbers are the letters before it and those from 4 on. A
            // zero on either side is refused.
            size_t x = value.find('x');
            good = x != std::string::npos && number(std::string_view(value).substr(0, x), options.size.x) &&
                   number(std::string_view(value).substr(x + 1), options.size.y) && options.size.x &&
                   options.size.y;
        } else if (name == "--picture") {
            options.picture = value;
        } else if (name == "--do") {
            options.script = value;
        } else if (name == "--data") {
            options.data = value;
        } else if (name == "--account") {
            options.account = value;
        } else if (name == "--log") {
            static constexpr std::string_view kLevels[] = {"error", "warning", "info", "verbose"};
            // The place in kLevels becomes the Level, "info" being 2, so the names have to stand
            // in the order of that enum.
            const auto level = std::ranges::find(kLevels, value);
            good = level != std::end(kLevels);
            options.log = Engine::Log::Level(level - kLevels);
        } else if (name == "--as") {
            options.account = options.oldHand = value;
        } else if (name == "--route") {
            options.route = value;
        } else if (name == "--at") {
            const size_t comma = value.find(',');
            good = comma != std::string::npos &&
                   degrees(std::string_view(value).substr(0, comma), 85, options.at.x) &&
                   degrees(std::string_view(value).substr(comma + 1), 180, options.at.y);
        } else {
            return name + " is no option; see --help";
        }
        if (!good) return name + " can't be " + value;
    }
    // Checked after the loop, so that --headless may also stand behind them.
    if (!options.headless && !(options.script.empty() && options.picture.empty()))
        return "--do and --picture need --headless";
    return std::nullopt;
}
