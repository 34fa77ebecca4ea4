#include "runtime/assets/ContentRequest.h"

namespace Orvex {

std::filesystem::path FindContent(Container& scope, const std::string& reference) {
    const auto path = Files::Join(scope.Get<Files>().Shipped(), reference);
    if (!path || !std::filesystem::is_regular_file(*path))
        throw std::runtime_error("Could not load " + reference + ": no such content");
    return *path;
}

}  // namespace Orvex
