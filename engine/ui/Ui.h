#pragma once

#include <memory>

#include "engine/core/FrameLoop.h"
#include "engine/core/Scoped.h"
#include "engine/core/Slot.h"

namespace Engine {

class Canvas;
class Layouts;
class Painter;
class Theme;
class UiInput;

// Texts in the player's language.
class TextSource {
public:
    virtual ~TextSource() = default;
    // The key itself when it has no text.
    virtual std::string Text(std::string_view key) = 0;
    HandlerList<> Changed;  // to another language
};

// All of the UI: `scope.Single<Ui, LayoutSource>();`. Lays out what changed in every frame.
class Ui : public Service, public LayoutSource {
public:
    Ui();
    ~Ui() override;
    // The one of that scope; the outermost scope gets one when there is none.
    static Ui& In(Container& scope);

    // In pixels; the insets are covered by the device, from the left, top, right and bottom.
    void SetScreen(glm::vec2 size, const glm::vec4& safeInsets = glm::vec4(0));
    glm::vec2 ScreenSize() const { return _screen; }
    const glm::vec4& SafeInsets() const { return _safeInsets; }

    void Layout();
    // Into what the painter has begun.
    void Draw(Painter& painter);

    // Whoever has the texts brings them in, and takes them back (null) before it goes.
    void SetTexts(TextSource* texts);
    std::string TextFor(std::string_view key);
    void Build(Component& component) override;

    // Those that draw themselves, the rearmost first.
    const std::vector<Canvas*>& Ordered();

    const std::unique_ptr<Theme> theme;
    const std::unique_ptr<UiInput> input;
    const std::unique_ptr<Layouts> layouts;
    std::vector<Canvas*> canvases;

    void OnCreate() override;

private:
    void RefreshTexts();

    glm::vec2 _screen{1080, 1920};
    glm::vec4 _safeInsets{0};
    std::vector<Canvas*> _ordered;
    TextSource* _texts = nullptr;
};

}  // namespace Engine
