#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Graphic.h"

namespace Engine {

// Of UI elements, each from what it is when the tween begins: `co_await Fade(*_panel, 0, 0.25f);`
Tween Fade(Element& element, float alpha, float seconds);
Tween Tint(Graphic& graphic, Color color, float seconds);
Tween MoveAnchored(Element& element, glm::vec2 to, float seconds);

}  // namespace Engine
