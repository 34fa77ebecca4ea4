#pragma once

#include "engine/core/Node.h"
#include "engine/ui/Widgets.h"

namespace Orvex {

class CardApi;

// Cards of which somebody speaks, in front of everything else.
class CardsOnShow : public Component {
public:
    void Show(std::initializer_list<const char*> ids);

private:
    Slot<Row> _cards{this, "cards"};
    Inject<CardApi> _catalogue;
};

// Shows them as long as it lives.
class [[nodiscard]] ShownCards {
public:
    ShownCards(Node& anywhere, std::initializer_list<const char*> ids);
    ShownCards(const ShownCards&) = delete;
    ~ShownCards() {
        if (_canvas) _canvas->Destroy();
    }

private:
    Ref<Node> _canvas;
};

}  // namespace Orvex
