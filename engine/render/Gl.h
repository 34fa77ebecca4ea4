#pragma once

// For the .cpp files that draw.

#include "engine/render/GpuHandle.h"

#include <GLES3/gl3.h>

namespace Engine::Gl {

// Without the version line, which is added. A shader that does not compile is a fault of ours: its log goes
// to the error stream and nothing is drawn with it.
GpuHandle Program(const char* vertex, const char* fragment);

}  // namespace Engine::Gl
