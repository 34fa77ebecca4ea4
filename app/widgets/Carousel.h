#pragma once

#include "engine/ui/Widgets.h"

namespace Orvex {

class SoundManager;

// Things side by side, one of them in the middle. It comes to rest on one, and those beside it step back.
class Carousel : public ScrollView {
public:
    HandlerList<int> Centered;  // another one is in the middle now

    // `fill(view, index)` for each.
    template <class T, class F>
    void Show(int count, F fill, int current = 0) {
        _row->Show<T>(size_t(count), [&](T& view, size_t index) { fill(view, int(index)); });
        _count = count;
        _current = std::clamp(current, 0, std::max(count - 1, 0));
        _settled = false;
        _glide.Kill();
    }
    using Element::Show;
    int Count() const { return _count; }
    int Current() const { return _current; }
    // Null when there is none.
    Node* View(int index) const;
    void GlideTo(int index);
    // Keeps the one in the middle there.
    void SetLocked(bool locked) { _locked = locked; }

    bool TakesDrag(const Touch& touch) const override { return !_locked && ScrollView::TakesDrag(touch); }
    bool OnWheel(glm::vec2 turns) override;
    void OnJoin() override;
    void OnLateUpdate() override;

protected:
    void MakeContent(Node& content) override { _row = &content.Add<Row>(); }

private:
    float Step() const;  // from one to the next
    void OnArrow(const KeyEvent& key);
    void Play(std::string_view sound) const;

    Inject<SoundManager> _sound{Need::Optional};
    Row* _row = nullptr;
    Tween _glide;
    float _wheel = 0;  // since the last step
    int _count = 0, _current = 0;
    bool _settled = false, _locked = false;
};

}  // namespace Orvex
