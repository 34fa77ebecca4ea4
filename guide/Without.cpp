#include "guide/Without.h"

namespace Orvex {

// Counts the reasons on the node itself, so that the last one shows it again.
struct HiddenReasons : Component {
    int count = 0;
    bool wasShown = false;

    // Whoever shows it meanwhile does so for later.
    void OnEnable() override {
        if (!count) return;
        wasShown = true;
        Host().SetActive(false);
    }
};
void Without::Add(int reasons) {
    for (const Ref<Element>& element : _hidden) {
        if (!element) continue;
        auto& hidden = element->Host().GetOrAdd<HiddenReasons>();
        if (!hidden.count) hidden.wasShown = element->Host().Active();
        hidden.count += reasons;
        element->Host().SetActive(!hidden.count && hidden.wasShown);
    }
}

}  // namespace Orvex
