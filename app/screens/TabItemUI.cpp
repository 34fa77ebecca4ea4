/*
 * Turns the share of a page that is in view into the place and alpha of its items. UpdateItem
 * mostly sets targets, and MoveItem eases towards them each frame. An override holds an item out
 * whatever the value says.
 */
#include "app/screens/TabItemUI.h"

#include "app/screens/TabController.h"
#include "engine/motion/Smooth.h"

namespace Orvex {

void TabItemUI::OnJoin() { _group = Host().GetOrAdd<CanvasGroup>(); }
void TabItemUI::OnCreate() {
    if (auto* tab = Host().GetInParents<TabUI>()) tab->AddItem(*this);
    _targetPos = inPosition;
    SetOverride(_override);
}

void TabItemUI::SetOverride(bool override) {
    _override = override;
    _group->SetInteractable(!override);
    if (override) _targetPos = outPosition;
}
void TabItemUI::UpdateItem(float value) {
    _group->SetAlpha(value);
    if (!_override) _targetPos = Blend(value);
}
void TabItemUI::MoveItem() {
    glm::vec2 at = Rect().AnchoredPosition();
    if (at == _targetPos) return;
    // Each frame starts from no speed; within 0.1 the item snaps to the target, so the check above
    // can end the work.
    glm::vec3 fresh(0);
    at = SmoothDamp(glm::vec3(at, 0), glm::vec3(_targetPos, 0), fresh, smoothTime, Loop().clock.delta);
    Rect().SetAnchoredPosition(glm::distance(at, _targetPos) < 0.1f ? _targetPos : at);
}

void ButtonTabItemUI::SetOverride(bool override) {
    _override = override;
    _group->SetInteractable(!override);
    if (override) _targetAlpha = 0;
}
void ButtonTabItemUI::UpdateItem(float value) { _targetAlpha = _override ? 0 : value; }
void ButtonTabItemUI::MoveItem() {
    _group->SetAlpha(SmoothDamp(_group->Alpha(), _targetAlpha, _refAlpha, smoothTime, Loop().clock.delta));
}

void MultiTabItemUI::OnCreate() {
    TabItemUI::OnCreate();
    if (auto* controller = Host().GetInParents<TabController>()) controller->multiItems.emplace_back(this);
    UpdateItem(0);
}
void MultiTabItemUI::UpdateItem(float value) {
    _targetPos = Blend(value);
    Rect().SetAnchoredPosition(_targetPos);
}
void MultiTabItemUI::UpdateMultiItem(const std::vector<TabContainer*>& containers) {
    // Halfway between two of its pages, 0.5 and 0.5 add up to 1, so the item stays fully in.
    float sum = 0;
    for (const TabContainer* container : containers)
        if (std::count(Tabs.begin(), Tabs.end(), container->tab)) sum += std::abs(container->Value());
    _targetPos = Blend(sum);
}

void ParallaxTabItemUI::UpdateItem(float value) {
    // A negative value mirrors the side: from 100 out to 0 in, -0.25 gives -75 and 0.25 gives 75.
    float out = value < 0 ? -outPosition : outPosition;
    Host().AsRect()->SetAnchoredPosition(
        {glm::mix(out, inPosition, std::min(std::abs(value), 1.f)), _height});
}

}  // namespace Orvex
