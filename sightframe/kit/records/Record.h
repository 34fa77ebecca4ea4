#pragma once

#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Names.h"
#include "runtime/data/Guid.h"
#include "sightframe/kit/EngineMemory.h"

// What is known as plain data, here and on other devices. A record says its name there and lists its fields
// once, in the order in which they travel:
//   ARMap::Fields([](const char* name, auto& value) { ... }, map);
namespace Sightframe {

using namespace Engine;
using Corvane::Guid;

// Where other devices keep the address of an engine's object. It only travels: nothing here reads it.
struct NativeHandle {
    int64_t value = 0;
};

// The part of a record that it has from the one it derives from.
template <class Base>
Base& AsBase(Base& record) {
    return record;
}
template <class Base>
const Base& AsBase(const Base& record) {
    return record;
}

}  // namespace Sightframe
