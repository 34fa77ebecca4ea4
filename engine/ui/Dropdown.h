/*
 * A control that holds a list of texts and the index of one of them. A click calls Open(), and it
 * counts as open for as long as _list refers to a node.
 */
#pragma once

#include "engine/ui/Control.h"

namespace Engine {

class Dropdown : public Control {
public:
    const char* Kind() const override { return "dropdown"; }
    HandlerList<int> Changed;
    HandlerList<> ChosenAgain;  // the player took what stood there already
    HandlerList<> Closed;  // by the player, with or without a choice

    void SetOptions(std::vector<std::string> options);
    const std::vector<std::string>& Options() const { return _options; }
    int Value() const { return _value; }
    void SetValue(int index);
    void SetValueWithoutNotify(int index);
    void Open();
    void Close();
    bool IsOpen() const { return static_cast<bool>(_list); }

    void Configure(const nlohmann::json& look) override;
    void OnClick(const Touch&) override { Open(); }
    void OnDisable() override;
    void Draw(Painter& painter) override;
    bool BlocksTouches() const override { return true; }

protected:
    // Graphic::Measure adds this to the width, and Graphic::Layout takes it off the text's box
    // again: an icon size of 20 and a spacing of 6 keep 26 free.
    float Reserved() const override { return _style.iconSize + _style.spacing; }

private:
    std::vector<std::string> _options;
    int _value = 0;
    Ref<Node> _list;
};

}  // namespace Engine
