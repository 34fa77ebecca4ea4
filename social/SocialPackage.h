#pragma once

#include "app/screens/Screen.h"

namespace Orvex {

// For developers: what the maker's games share and this one leads to from nowhere. `open SocialPackage`
class SocialPackage : public Screen {
public:
    void OnCreate() override;
    void OnOpen() override {}

    // Ends with what came of it.
    struct Trial {
        const char* name;
        Task<std::string> (*run)(SocialPackage& asker);
    };

private:
    Task<> Run(const Trial& trial);

    Slot<Button> _backButton{this, "backButton"};
    Slot<Column> _trials{this, "trials"};
    Slot<Label> _result{this, "result"};
    Task<> _running;
};

}  // namespace Orvex
