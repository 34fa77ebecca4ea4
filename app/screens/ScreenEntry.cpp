/*
 * Keeps a table of rows by screen id, which the rows fill from their own constructor; Find wants
 * the exact id, Of also climbs to the parents.
 */
#include "app/screens/ScreenEntry.h"

#include "engine/core/Log.h"

namespace Orvex {

std::string_view ParentScreen(std::string_view id) {
    const size_t slash = id.rfind('/');
    return slash == id.npos ? "" : id.substr(0, slash);
}

static std::map<std::string, const ScreenEntry*, std::less<>>& Entries() {
    // Made on first use, so static rows in other files can register in whatever order they are
    // constructed.
    static std::map<std::string, const ScreenEntry*, std::less<>> entries;
    return entries;
}
ScreenEntry::ScreenEntry(ScreenId<> id, Make make, const ScreenRow& row) : ScreenRow(row), make(make) {
    // When an id comes twice, emplace leaves the first row in place.
    if (!Entries().emplace(id, this).second) Log::Error("two classes show the screen " + std::string(id));
}
const ScreenEntry* ScreenEntry::Find(std::string_view id) {
    auto entry = Entries().find(id);
    return entry == Entries().end() ? nullptr : entry->second;
}

const ScreenRow& ScreenEntry::Of(std::string_view id) {
    static constexpr ScreenRow kNothing;
    for (; !id.empty(); id = ParentScreen(id))
        if (const ScreenEntry* entry = Find(id)) return *entry;
    return kNothing;
}

bool CanOpen(const Scoped&, std::string_view screen) { return ScreenEntry::Find(screen); }

}  // namespace Orvex
