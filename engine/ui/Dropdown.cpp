/*
 * Shows the chosen option and opens a list of buttons to pick another. Open lays a cover over the
 * whole canvas, with a touch area behind the list, and places the list where there is more room. A
 * choice closes the list first, then reports the value, then runs Closed. Close also runs when the
 * control is disabled, so the list doesn't outlast it.
 */
#include "engine/ui/Dropdown.h"

#include <nlohmann/json.hpp>

#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/Ui.h"
#include "engine/ui/UiInput.h"

namespace Engine {

void Dropdown::SetOptions(std::vector<std::string> options) {
    _options = std::move(options);
    // Fits the old index to the new options without telling anyone: 5 becomes 2 when three are
    // left.
    SetValueWithoutNotify(_value);
}
void Dropdown::SetValueWithoutNotify(int index) {
    // Without options the index is 0, so the text has to check for an empty list itself.
    _value = std::clamp(index, 0, std::max(static_cast<int>(_options.size()) - 1, 0));
    SetText(_options.empty() ? "" : _options[static_cast<size_t>(_value)]);
}
void Dropdown::SetValue(int index) {
    int before = _value;
    SetValueWithoutNotify(index);
    if (_value != before) Changed.Run(_value);
}
void Dropdown::Configure(const nlohmann::json& look) {
    if (auto options = look.find("options"); options != look.end()) SetOptions(*options);
}

void Dropdown::Open() {
    Canvas* canvas = Host().GetInParents<Canvas>();
    if (!canvas || IsOpen()) return;
    Node& cover = canvas->Host().AddChild("options");
    _list = cover;
    auto& behind = cover.Add<TouchArea>();  // a touch beside the list closes it
    behind.Transform().SetIgnoresLayout(true);
    behind.Transform().Fill();
    behind.Clicked.Add(*this, [this] {
        Close();
        Closed.Run();
    });
    _ui.input->backButtons.emplace_back(&behind);

    auto& list = cover.Create<ScrollView>();
    list.SetStyle("options");
    for (size_t i = 0; i < _options.size(); ++i) {
        auto& option = list.Content().AddChild(_options[i]).Add<Button>();
        option.SetStyle(static_cast<int>(i) == _value ? "option chosen" : "option");
        option.SetText(_options[i]);
        option.Clicked.Add(*this, [self = Ref<Dropdown>(this), index = static_cast<int>(i)] {
            self->Close();
            // SetValue stays silent when nothing changes, so the same choice again has its own
            // event.
            if (index == self->Value())
                self->ChosenAgain.Run();
            else
                self->SetValue(index);
            // The handlers just run may have destroyed the dropdown, so the reference is checked
            // again.
            if (self) self->Closed.Run();
        });
    }
    // Below the control, or above it when there is more room.
    Rect screen = cover.AsRect()->Area(), own = Transform().WorldArea();
    glm::vec2 low = cover.AsRect()->ToLocal(own.Min()), high = cover.AsRect()->ToLocal(own.Max());
    float below = low.y - screen.y, above = screen.Max().y - high.y;
    bool down = below >= above;
    float wanted = list.Content().AsRect()->PreferredSize(high.x - low.x).y;
    RectTransform& rect = list.Transform();
    rect.SetAnchor({0.5f, 0.5f});
    rect.SetPivot({0, down ? 1 : 0});
    // Leaves 12 units to the control and 12 to the edge: with 300 below and 500 above, the list
    // opens upwards and is at most 476 high.
    rect.SetSize({high.x - low.x, std::min(wanted, std::max(below, above) - 24)});
    // The anchor is the middle of the cover, so the position is counted from there.
    rect.SetAnchoredPosition(glm::vec2(low.x, down ? low.y - 12 : high.y + 12) - screen.Center());
}
void Dropdown::Close() {
    // May be called again when the list is already closed, as OnDisable does.
    if (!_list) return;
    _list->SetActive(false);
    _list->Destroy();
    _list = nullptr;
}
void Dropdown::OnDisable() {
    Control::OnDisable();
    Close();
}

void Dropdown::Draw(Painter& painter) {
    DrawBox(painter);
    Rect area = ContentArea();
    Rect arrow{area.Max().x - _style.iconSize, area.Center().y - _style.iconSize / 2, _style.iconSize,
               _style.iconSize};
    area.width -= Reserved();
    DrawContent(painter, area);
    glm::vec2 middle = arrow.Center(), wing(arrow.width * 0.25f, arrow.width * 0.13f);
    glm::vec2 points[] = {middle - wing, middle + glm::vec2(0, wing.y), middle + glm::vec2(wing.x, -wing.y)};
    painter.Polyline(points, 6, _style.text.color);
}

}  // namespace Engine
