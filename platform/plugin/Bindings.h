#pragma once

#include <functional>
#include <string>

#include "platform/plugin/N2Api.h"

namespace Corvane::Platform::Mimeo {

// The plugin's functions. A call that fails leaves a line in the log; its out values keep what they held.
class Bindings {
public:
    // Throws when an entry is missing.
    explicit Bindings(GetN2Api getApi);

    template <class... Parameters, class... Arguments>
    ApiError Call(ApiError (*N2NativeBindings::*entry)(Parameters...), Arguments... arguments) const {
        const ApiError result = (_table.*entry)(arguments...);
        if (result != ApiError::Success) LogFailure(&(_table.*entry), result);
        return result;
    }
    std::string Text(ApiError (*N2NativeBindings::*entry)(const char**)) const;

    const N2NativeBindings& Table() const { return _table; }

private:
    void LogFailure(const void* entry, ApiError result) const;

    N2NativeBindings _table{};
};

// Functions of the client behind the handles that the plugin holds. A handle that was given back means
// nothing any more, whatever the plugin does with it.
namespace Receivers {

// Called with each record, on the plugin's thread, and with null when the plugin gives the handle back.
using Receiver = std::function<void(const void* record)>;

// Calls without a record are passed on with that one; unless it is given, they are dropped.
void* Add(Receiver receiver, const void* emptyRecord = nullptr);
void Call(void* handle, const void* record);
void Release(void* handle);
void ReleaseAll();

}  // namespace Receivers

}  // namespace Corvane::Platform::Mimeo
