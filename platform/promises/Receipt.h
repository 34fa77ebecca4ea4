#pragma once

#include "runtime/promises/Receipt.h"

namespace Corvane::Platform::Promises {

// Ends what it was given for, such as a subscription; the first call counts.
class Receipt : public Corvane::Promises::Receipt {
public:
    using Corvane::Promises::Receipt::Receipt;

    void Complete() const {
        if (!Completed()) Corvane::Promises::Receipt::Complete();
    }
};

}  // namespace Corvane::Platform::Promises
