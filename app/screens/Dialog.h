#pragma once

#include "app/screens/Tapped.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Canvas.h"
#include "runtime/media/AndroidBackButton.h"

namespace Orvex {

// A question that is awaited, in front of all screens. It has parts and a layout like a screen, and a task
// that ends with the answer; what follows from one answer may stand in the same dialog:
//   class RemoveFriend : public Dialog {
//   public:
//       Task<bool> Run(std::string name) {
//           _title->SetText(name);
//           co_return co_await Choice(*_removeButton, *_keepButton) == &*_removeButton;
//       }
//   private:
//       Slot<Label> _title{this, "title"};
//       Slot<Button> _removeButton{this, "removeButton"}, _keepButton{this, "keepButton"};
//   };
//   const bool isSure = co_await Ask<RemoveFriend>(*this, _name);
// It leaves when that task ends, or whoever asked.
class Dialog : public Component {
public:
    float transitionDistance = 120;
    float transitionInDuration = 0.25f, transitionOutDuration = 0.2f;
    Ease transitionInEase = Ease::OutCubic, transitionOutEase = Ease::OutQuad;

    void OnJoin() override;
    void OnStart() override;
    // Fades, and is gone then.
    void Leave();

protected:
    // The button that is tapped. The back key taps the last one.
    template <class... Buttons>
    Task<Button*> Choice(Button& first, Buttons&... others) {
        Button* last = &first;
        ((last = &others), ...);
        last->Host().template GetOrAdd<AndroidBackButton>();
        return Tapped(*this, first, others...);
    }

private:
    Ref<CanvasGroup> _group;
    Tween _fade;
};

// What Ask does; ends with whoever awaits it.
template <class T, class... About>
auto AskAt(Node* place, About... about) -> decltype(std::declval<T&>().Run(std::move(about)...)) {
    struct Shown {
        ~Shown() {
            if (dialog) dialog->Leave();
        }
        Ref<T> dialog;
    };
    const Shown shown{place->Create<T>()};
    shown.dialog->Host().SetParent(place->Root());
    auto answer = shown.dialog->Run(std::move(about)...);
    co_await Until([&answer] { return !answer.Running(); });
    using Result = decltype(answer.Take());
    if constexpr (std::is_void_v<Result>)
        answer.Done() ? answer.Take() : void();
    else
        co_return answer.Done() ? answer.Take() : Result();
}

// Puts a question in front of the player and ends with its answer; with an empty one if the dialog went
// without any.
template <class T, class... About>
[[nodiscard]] auto Ask(Scoped& asker, About... about) {
    auto* component = dynamic_cast<Component*>(&asker);
    return AskAt<T>(component ? &component->Host() : &asker.Scope().Get<Node>(), std::move(about)...);
}

}  // namespace Orvex
