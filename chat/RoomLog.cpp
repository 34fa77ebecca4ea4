/*
 * Keeps a run of consecutively numbered lines that grows only at its two ends: Add joins what
 * fits, Older works out the page before, and Hide marks lines without taking them out, so that
 * Rows skips them while the numbering stays whole.
 */
#include "chat/RoomLog.h"

#include <algorithm>
#include <ranges>

namespace Orvex {

constexpr int64_t kPage = 20, kMostMissed = 200;

RoomLog::Range RoomLog::Add(std::vector<ChatLine> lines) {
    if (lines.empty()) return {};
    std::ranges::sort(lines, {}, &ChatLine::id);
    const int64_t latest = lines.back().id;
    if (latest > Newest() + kMostMissed) _lines.clear();
    // The newest line starts an empty log and the loops extend it: of 29 and 30, 30 goes in here
    // and 29 in front of it.
    if (_lines.empty()) _lines.push_back(lines.back());
    for (const ChatLine& line : lines)
        if (line.id == Newest() + 1) _lines.push_back(line);
    // Backwards, since each line put in front lowers the number wanted next.
    for (const ChatLine& line : std::views::reverse(lines))
        if (line.id == Oldest() - 1) _lines.push_front(line);
    if (latest <= Newest()) return {};
    return {Newest() + 1, int(latest - Newest())};
}

RoomLog::Range RoomLog::Older() const {
    if (Empty() || _lines.front().isOver) return {};
    const int64_t first = std::max<int64_t>(Oldest() - kPage, 1);
    return {first, int(Oldest() - first)};
}

void RoomLog::Hide(std::string_view senderId) {
    for (ChatLine& line : _lines) line.isHidden |= line.sender.id == senderId;
}

int RoomLog::HiddenAfter(int64_t id) const {
    int count = 0;
    for (auto line = _lines.rbegin(); line != _lines.rend() && line->id > id; ++line) count += line->isHidden;
    return count;
}

std::vector<RoomLog::Row> RoomLog::Rows() const {
    std::vector<Row> rows;
    for (const ChatLine& line : _lines) {
        if (line.isHidden) continue;
        const DateTime day = line.time.Date();
        if (!rows.empty() && rows.back().day != day) rows.push_back({nullptr, day});
        rows.push_back({&line, day});
    }
    return rows;
}

}  // namespace Orvex
