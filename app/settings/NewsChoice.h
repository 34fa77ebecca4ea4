#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

// Whether the player wants news from us by e-mail and on the phone: tells the server and the library that
// sends them, or only the latter.
void SaveNewsChoice(Engine::Container& scope, bool email, bool push);
void TellNewsChoice(Engine::Container& scope, bool email, bool push);

}  // namespace Orvex
