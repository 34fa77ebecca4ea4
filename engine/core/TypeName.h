#pragma once

#include <string>
#include <string_view>
#include <typeinfo>

namespace Engine {

std::string TypeName(const std::type_info& type);
// Also for types that are only declared.
template <class T>
std::string_view TypeName() {
    constexpr std::string_view kText = __PRETTY_FUNCTION__, kBefore = "T = ";
    const size_t start = kText.find(kBefore) + kBefore.size();
    return kText.substr(start, kText.find_first_of(";]", start) - start);
}
// Without namespaces and outer classes.
std::string ShortTypeName(const std::type_info& type);

}  // namespace Engine
