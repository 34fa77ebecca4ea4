/*
 * Owns the theme, input and layouts of a scope, and solves and paints its canvases. The frame loop
 * steps the input before the update and lays out at its draw stage; Draw lays out once more, then
 * paints from the rearmost canvas to the front. A new text source, or a change of its language,
 * refreshes every graphic.
 */
#include "engine/ui/Ui.h"

#include "engine/device/Files.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Layouts.h"
#include "engine/ui/UiInput.h"

namespace Engine {

namespace {

std::filesystem::path Folder(Container& scope) {
    auto* files = scope.Find<Files>();
    return files ? files->Shipped() : Files::Content();
}

// Whether `a` stands before `b` in the tree; whoever is above is before those below.
bool StandsBefore(const Node* a, const Node* b) {
    auto depth = [](const Node* node) {
        int depth = 0;
        while ((node = node->Parent())) ++depth;
        return depth;
    };
    int deepA = depth(a), deepB = depth(b);
    const Node *x = a, *y = b;
    // Lifts the deeper node until both are at one depth. If they meet there, one is above the
    // other or they are the same node, for which the answer is false, as std::sort requires.
    for (int i = deepB; i < deepA; ++i) x = x->Parent();
    for (int i = deepA; i < deepB; ++i) y = y->Parent();
    if (x == y) return deepA < deepB;
    while (x->Parent() != y->Parent()) x = x->Parent(), y = y->Parent();
    return x->SiblingIndex() < y->SiblingIndex();
}

}  // namespace

Ui::Ui()
    : theme(std::make_unique<Theme>(Folder(Scope()) / "theme.json")),
      input(std::make_unique<UiInput>(*this)),
      layouts(std::make_unique<Layouts>(*theme, Folder(Scope()) / "layouts")) {}
Ui::~Ui() = default;

Ui& Ui::In(Container& scope) { return scope.GetOrAdd<Ui, LayoutSource>(); }

void Ui::OnCreate() {
    Loop().draw.Add(*this, &Ui::Layout);
    Loop().beforeUpdate.Add(*this, [this] { input->Step(); });
}

void Ui::SetScreen(glm::vec2 size, const glm::vec4& safeInsets) {
    // Calling this every frame with the same size costs no new layout.
    if (_screen == size && _safeInsets == safeInsets) return;
    _screen = size;
    _safeInsets = safeInsets;
    for (auto* rect : Loop().FindAll<RectTransform>()) rect->Invalidate();
}

void Ui::Layout() {
    // An index stays usable if the list grows while a canvas is solved; iterators might not.
    for (size_t i = 0; i < canvases.size(); ++i) canvases[i]->Solve();
}

// The next call refills the same vector, so copy it to keep it.
const std::vector<Canvas*>& Ui::Ordered() {
    _ordered.clear();
    for (Canvas* canvas : canvases)
        if (canvas->IsApart()) _ordered.push_back(canvas);
    std::sort(_ordered.begin(), _ordered.end(), [](Canvas* a, Canvas* b) {
        return a->Order() != b->Order() ? a->Order() < b->Order() : StandsBefore(&a->Host(), &b->Host());
    });
    return _ordered;
}

void Ui::Draw(Painter& painter) {
    Layout();
    for (Canvas* canvas : Ordered()) canvas->Paint(painter);
}

void Ui::SetTexts(TextSource* texts) {
    _texts = texts;
    // With null, texts on screen stay until they are next refreshed; TextFor then returns the
    // keys.
    if (!texts) return;
    texts->Changed.Add(*this, &Ui::RefreshTexts);
    RefreshTexts();
}
void Ui::RefreshTexts() {
    for (auto* graphic : Loop().FindAll<Graphic>()) graphic->RefreshText();
}
std::string Ui::TextFor(std::string_view key) { return _texts ? _texts->Text(key) : std::string(key); }

void Ui::Build(Component& component) { layouts->Build(component); }

}  // namespace Engine
