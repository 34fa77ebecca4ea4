/*
 * Fills the table of plugin functions and reads it as an array of pointers, so that an entry's
 * position leads to its name in error messages. The rest keeps the client's receivers in a map
 * behind one mutex. The plugin holds only handles; Call and Release look them up under the lock
 * and run the receiver after letting go of it.
 */
#include "platform/plugin/Bindings.h"

#include "platform/plugin/LogApi.h"

namespace Corvane::Platform::Mimeo {

namespace {

struct Entry {
    const char* name;
    const char* group;
    const char* label;
};
constexpr Entry kEntries[] = {
#define N2_ROW(name, group, label, ...) {#name, group, label},
    N2_ENTRIES(N2_ROW)
#undef N2_ROW
};

}  // namespace

Bindings::Bindings(GetN2Api getApi) {
    getApi(&_table);
    // The rows of N2_ENTRIES must stand in the order of the table's members, or a wrong name is
    // reported.
    const auto* address = reinterpret_cast<void* const*>(&_table);
    for (const Entry& entry : kEntries)
        if (!*address++) throw std::runtime_error(std::string("the platform plugin lacks ") + entry.name);
}

void Bindings::LogFailure(const void* entry, ApiError result) const {
    // The distance from the start of the table is the row: the third pointer gives index 2.
    const auto& row = kEntries[static_cast<void* const*>(entry) - reinterpret_cast<void* const*>(&_table)];
    LogApi::Log(LogLevel::Error, "", "Plugin API {0}.{1} failed with {2}", row.group, row.label, result);
}

std::string Bindings::Text(ApiError (*N2NativeBindings::*entry)(const char**)) const {
    const char* text = nullptr;
    Call(entry, &text);
    return text ? text : "";
}

namespace Receivers {

namespace {
struct Registered {
    Receiver receive;
    const void* emptyRecord;
};
std::mutex lock;
std::unordered_map<void*, std::shared_ptr<const Registered>> receivers;
uintptr_t lastHandle = 0;
}  // namespace

void* Add(Receiver receiver, const void* emptyRecord) {
    auto shared = std::make_shared<const Registered>(Registered{std::move(receiver), emptyRecord});
    std::scoped_lock hold(lock);
    // Handles count up from 1 and are not used again, so a stale one cannot reach a newer
    // receiver.
    auto* handle = reinterpret_cast<void*>(++lastHandle);
    receivers.emplace(handle, std::move(shared));
    return handle;
}

void Call(void* handle, const void* record) {
    std::shared_ptr<const Registered> receiver;
    {
        std::scoped_lock hold(lock);
        const auto found = receivers.find(handle);
        if (found == receivers.end()) return;
        // This copy keeps the receiver alive if another thread releases the handle while it runs.
        receiver = found->second;
    }
    if (!record) record = receiver->emptyRecord;
    if (record) LogApi::Guard("", [&] { receiver->receive(record); });
}

void Release(void* handle) {
    std::shared_ptr<const Registered> receiver;
    {
        std::scoped_lock hold(lock);
        const auto found = receivers.find(handle);
        if (found == receivers.end()) return;
        receiver = std::move(found->second);
        receivers.erase(found);
    }
    LogApi::Guard("", [&] { receiver->receive(nullptr); });
}

// Drops the receivers without the closing null call that Release makes.
void ReleaseAll() {
    std::scoped_lock hold(lock);
    receivers.clear();
}

}  // namespace Receivers

}  // namespace Corvane::Platform::Mimeo
