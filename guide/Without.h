#pragma once

#include <vector>

#include "engine/ui/Element.h"

namespace Orvex {

// Out of the way as long as it lives. Several may hold the same thing.
class [[nodiscard]] Without {
public:
    template <class... Parts>
    explicit Without(Parts&... parts) : _hidden{&parts...} {
        Add(1);
    }
    Without(const Without&) = delete;
    ~Without() { Add(-1); }

private:
    void Add(int reasons);
    std::vector<Ref<Element>> _hidden;
};

}  // namespace Orvex
