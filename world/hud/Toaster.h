#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

// A note that slides up from behind the lower edge of its place, stays a while and leaves. The next one takes
// its place at once.
//   Slot<Toaster> _toast{this, "toast"};
//   _toast->ShowToast("2 plots", "for grain", 5);
class Toaster : public Component {
public:
    float DelayedStart = 0;  // seconds; also before it hides
    float Duration = 2.2f;   // in sight

    // Empty texts leave what stands there; a duration stays for the next ones.
    void ShowToast(std::string msg = "", std::string desc = "", float duration = -1);
    void HideToast(float afterDelay);
    void HideToast() { HideToast(DelayedStart); }
    // What it is about: a resource, a building.
    void SetIcon(std::string_view icon);
    // Whatever else it shall hold: `toast.Go<BuildingEffects>().Show(building);`
    template <class T>
    T& Go() {
        return _content->Host().GetOrAdd<T>();
    }
    void Clear();

    void OnCreate() override;

private:
    Slot<Panel> _main{this, "main"};
    Slot<Picture> _icon{this, "icon"};
    Slot<Label> _message{this, "message"}, _description{this, "description"};
    Slot<Element> _content{this, "content"};
    Tween _slide;
};

}  // namespace Orvex
