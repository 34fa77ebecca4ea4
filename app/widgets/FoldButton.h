#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// Beside the heading of a list, which it folds away and back: `_fold->SetUp(*_friends);`
class FoldButton : public Button {
public:
    void SetUp(Element& list) {
        Clicked.Add(*this, [this, &list] {
            const bool isOpen = !list.Host().Active();
            list.Show(isOpen);
            SetIcon(isOpen ? "collapse" : "expand");
        });
    }
};

}  // namespace Orvex
