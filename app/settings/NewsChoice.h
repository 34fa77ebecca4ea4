#pragma once

namespace Engine {
class Container;
}

namespace Orvex {

// Whether the player wants news from us by e-mail and on the phone. The server is told, and the library that
// sends them; what the server hasn't heard yet stays on this device.
struct NewsChoice {
    bool email, push;
};
NewsChoice NewsChoiceOf(Engine::Container& scope);
void SaveNewsChoice(Engine::Container& scope, NewsChoice choice);
// For a player who has just signed in.
void TellNewsChoice(Engine::Container& scope);

}  // namespace Orvex
