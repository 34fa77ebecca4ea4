/*
 * Adds a small random turn to its node's rotation, once, at the start.
 */
#include "app/widgets/CardTilter.h"

#include "engine/core/Euler.h"
#include "engine/core/Node.h"
#include "runtime/math/Random.h"

namespace Orvex {

void CardTilter::OnStart() {
    const bool turns[] = {RotateX, RotateY, RotateZ};
    // Draws again on 0, so that an axis that turns never stays straight; degrees set beforehand
    // are kept.
    for (int axis = 0; axis < 3; ++axis)
        while (turns[axis] && Degrees[axis] == 0) Degrees[axis] = OrvRandom::Range(-2, 3);
    Host().SetLocalRotation(Host().LocalRotation() * FromEuler(Degrees));
}

}  // namespace Orvex
