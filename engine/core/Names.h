#pragma once

namespace Engine {}

// The game and the platform packages speak the engine's names without a prefix.
namespace Orvex {
using namespace Engine;
}
namespace Corvane {
using namespace Engine;
}
