#pragma once

#include "engine/core/Scoped.h"
#include "engine/text/DateTime.h"

namespace Orvex {

// Takes times of slow steps, for measurements. This build records none.
class BenchmarkController : public Service {
public:
    enum class Category : int8_t { None = 0, Login = 1, All = -1 };
    struct CategoryData {
        DateTime StartTime = DateTime::Now(), PreviousTime = StartTime;
        std::string PreviousName;
    };

    void Log(Category, std::string_view) {}
    // As nothing is recorded: a measurement that begins now.
    CategoryData GetCategoryData(Category) const { return {}; }
};

}  // namespace Orvex
