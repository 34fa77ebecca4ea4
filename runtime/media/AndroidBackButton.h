#pragma once

#include "engine/core/Component.h"

namespace Orvex {

// Beside a Button: while that can be seen, the back key presses it, if no other has appeared since.
class AndroidBackButton : public Component {
public:
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override { SetValid(false); }

private:
    bool IsVisible() const;
    void SetValid(bool valid);
    bool _valid = false;
};

}  // namespace Orvex
