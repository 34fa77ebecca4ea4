#pragma once

#include <string>
#include <typeinfo>

namespace Engine {

std::string TypeName(const std::type_info& type);
// Without namespaces and outer classes.
std::string ShortTypeName(const std::type_info& type);

}  // namespace Engine
