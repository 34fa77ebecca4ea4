#pragma once

#include <functional>

namespace Orvex::Utils {

struct RoutineUtils {
    // False when the action fails, which nobody else hears of. No action is a success.
    static bool TryInvokeAction(const std::function<void()>& action) {
        try {
            if (action) action();
            return true;
        } catch (...) {
            return false;
        }
    }
};

}  // namespace Orvex::Utils
