#pragma once

#include "engine/core/Node.h"
#include "engine/ui/Element.h"

namespace Engine {

// Places the children of its node one after the other. Each gets the room its content wants; what is left
// goes to those that grow, so that equal ones become equally large.
class Stack : public Element {
public:
    explicit Stack(int axis) : _axis(axis) {}

    using Element::Show;
    // As many children as there are items, each with a T that `fill(item, index)` fills. Those of the last
    // time are used again; what is left of them hides.
    template <class T, class F>
    void Show(size_t count, F fill) {
        size_t index = 0;
        for (Node* child : std::vector(Host().Children())) {
            T* item = child->Destroying() ? nullptr : child->Get<T>();
            if (!item) continue;
            child->SetActive(index < count);
            if (index < count) fill(*item, index++);
        }
        for (; index < count; ++index) fill(Host().Create<T>(), index);
    }

    void SetSpacing(float spacing);
    float Spacing() const { return _spacing; }
    // Where they stand when room is left over: 0 at the start, 0.5 in the middle, 1 at the end.
    void SetAlign(float align);

    void Configure(const nlohmann::json& look) override;
    glm::vec2 Measure(float width) override;
    virtual void Arrange(glm::vec2 size);

protected:
    template <class F>
    void ForEach(F visit) const;
    void Share(float room, int axis) const;
    glm::vec2 Around() const;  // the padding of both sides

    int _axis;
    float _spacing = 24, _align = 0;
    // Starts as many further columns as it takes for all to fit.
    int _mostColumns = 1;
};

class Row : public Stack {
public:
    Row() : Stack(0) {}
};

class Column : public Stack {
public:
    Column() : Stack(1) {}
    void SetMostColumns(int count) { _mostColumns = count; }
};

// Cells of equal width, filled row by row.
class Grid : public Stack {
public:
    Grid() : Stack(1) {}
    void SetColumns(int columns);
    void Configure(const nlohmann::json& look) override;
    glm::vec2 Measure(float width) override;
    void Arrange(glm::vec2 size) override;

private:
    float Place(float width, bool put) const;
    int _columns = 3;
};

}  // namespace Engine
