#pragma once

#include <deque>
#include <string>
#include <vector>

#include "engine/text/DateTime.h"
#include "protocol/Forward.h"

namespace Orvex {

// Somebody in the chat. All texts here come from outside, to be shown as they stand.
struct ChatPerson {
    std::string id, name, level;
    Faction::FactionColor faction{};
};

// What somebody said.
struct ChatLine {
    int64_t id = 0;
    DateTime time;  // local
    ChatPerson sender;
    std::string text;
    bool isHidden = false;  // keeps its number, but nobody sees it
    bool isOver = false;    // of an earlier season, as is all before it
};

// What is known of a channel: its lines without a gap, the oldest first. It says what to ask for next.
class RoomLog {
public:
    struct Range {
        int64_t first = 0;
        int count = 0;
        explicit operator bool() const { return count > 0; }
    };
    struct Row {
        const ChatLine* line;  // none for a day
        DateTime day;
    };

    // Takes what continues the log on either side, wherever it comes from. What follows a gap isn't kept:
    // returns what has to be asked for, these included. After a long absence the log begins anew.
    Range Add(std::vector<ChatLine> lines);
    // The page before; none when all of this season is known.
    Range Older() const;
    // Nobody sees what they said any more.
    void Hide(std::string_view senderId);

    bool Empty() const { return _lines.empty(); }
    int64_t Oldest() const { return _lines.empty() ? 0 : _lines.front().id; }
    int64_t Newest() const { return _lines.empty() ? 0 : _lines.back().id; }
    // How many after that one nobody sees.
    int HiddenAfter(int64_t id) const;
    // The lines that can be seen, with a row between two days.
    std::vector<Row> Rows() const;

private:
    std::deque<ChatLine> _lines;
};

}  // namespace Orvex
