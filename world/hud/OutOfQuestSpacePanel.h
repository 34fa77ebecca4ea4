#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

// What a player with a full quest book can do, inside the toast that tells of it:
//   auto& panel = toast.Go<OutOfQuestSpacePanel>();
//   panel.CancelButton->Clicked.Add(*this, [&toast] { toast.HideToast(); });
class OutOfQuestSpacePanel : public Component {
public:
    Slot<Button> CancelButton{this, "cancelButton"}, ExpandButton{this, "expandButton"};
};

}  // namespace Orvex
