#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "runtime/data/Mappings.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

namespace Orvex {

class CardApi;
class CardProspects;
class InventoryManager;
class SettlementModel;
class SuggestionAi;
struct SuggestionAiAction;

// The best that the player can do next in the open settlement, as a picture and a few words; a tap begins it.
class SuggestedActionButton : public Component {
public:
    // Buttons beside it that do the same. Nothing is suggested whose button doesn't show.
    struct Doers {
        Ref<Button> build, grow, dice;
    };
    void StandBeside(Doers doers) { _doers = std::move(doers); }
    // Whether there is room for it now.
    void Show(bool isWanted);

    Slot<Button> button{this, "suggestedActionButton"};

    void OnCreate() override;

private:
    const SuggestionAiAction* Top() const;
    void ShowTop();
    std::string PictureOf(const SuggestionAiAction& action) const;
    void Follow();

    Slot<Picture> _picture{this, "picture"};
    Slot<Label> _hint{this, "hint"}, _name{this, "name"}, _caption{this, "caption"};

    Inject<SuggestionAi> _suggestions;
    Inject<CardApi> _cards;
    Inject<InventoryManager> _inventoryManager;
    Inject<CardProspects> _prospects;
    Inject<SettlementModel> _model;
    Inject<PlatformAPI::LocalizationManager> _texts;
    Doers _doers;
    Tween _fade;
    float _alpha = 0;  // where it fades to
    bool _isWanted = false;
};

}  // namespace Orvex
