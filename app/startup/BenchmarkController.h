#pragma once

#include "engine/core/Scoped.h"
#include "engine/text/DateTime.h"

namespace Orvex {

// Checkpoints of what takes long, for those who measure it. This build keeps none.
class BenchmarkController : public Service {
public:
    enum class Category : int8_t { None = 0, Login = 1, All = -1 };
    struct CategoryData {
        DateTime StartTime = DateTime::Now(), PreviousTime = StartTime;
        std::string PreviousName;
    };

    void Log(Category, std::string_view) {}
    // One that begins now where nothing was kept.
    CategoryData GetCategoryData(Category) const { return {}; }
};

}  // namespace Orvex
