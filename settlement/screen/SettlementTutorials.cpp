#include "settlement/screen/SettlementTutorials.h"

#include "guide/ModuleSpawner.h"
#include "guide/Without.h"
#include "settlement/scene/SettlementScene.h"

namespace Orvex {

using namespace MainTutorialSteps;

void SettlementTutorials::Begin(Parts parts) {
    _parts = std::move(parts);
    _lesson.Begin([this] { return Teach(); });
}

Task<> SettlementTutorials::Teach() {
    if (_model->Type() != SettlementType::Community) co_return;
    if (_chain->CanTutorialStepStart(FIRST_COMMUNITY_SETTLEMENT)) co_await ShowFirstSettlement();
    if (_chain->CanTutorialStepStart(COMMUNITY_SETTLEMENT_GROW) && !_scene->Outlines().empty())
        co_await ShowGrowing();
}

Task<> SettlementTutorials::ShowFirstSettlement() {
    const Without buttons(*_parts.buttons);
    _scene->highlightMode = HighlightMode::Tutorial;
    _chain->StartTutorialStep(FIRST_COMMUNITY_SETTLEMENT);
    _chain->DisableTutorialStep(FIRST_COMMUNITY_SETTLEMENT);
    _chain->CompleteTutorialStep(FIRST_COMMUNITY_SETTLEMENT);
    co_await _guide->Dialogue("0B28FAB5934138E0A8CC280E3587A4DF");
    {
        const auto light = _guide->Highlight(_parts.scores->Host());
        co_await _guide->Dialogue("23137ED833852B1F4B138B754EC0DEF1");
    }
    _scene->highlightMode = HighlightMode::Unset;
}

Task<> SettlementTutorials::ShowGrowing() {
    _chain->StartTutorialStep(COMMUNITY_SETTLEMENT_GROW);
    _scene->highlightMode = HighlightMode::Tutorial;
    {
        const Without others(*_parts.buildButton, *_parts.tradeButton, *_parts.suggestedActionButton);
        const Flow words = _guide->Dialogue("A9FA6DE76CF2A757ADDDB39D944423AD",
                                            ModuleSpawner::Display::WaitForInputExitEarly);
        co_await _guide->Click(*_parts.growButton);
    }
    Flow chosen = Heard<HexFaceSelectedSignal>(
        *this, [](const HexFaceSelectedSignal& signal) { return !(signal.Face == HexFaceIndex()); });
    co_await _guide->Dialogue("C743CEA97959A4B06B3C99ACE53AB98C");
    co_await chosen;
    co_await _guide->Dialogue("A13F073E3A16927F1888D7A3C4362851");
    co_await _guide->Dialogue("0F4CEC250531A2DB46ABA9FA90A3B0A2");
    co_await _chain->CompleteTutorialStep(COMMUNITY_SETTLEMENT_GROW);
}

void SettlementTutorials::PointAtBuilding(bool isWanted) {
    if (!isWanted || !_chain->CanTutorialStepStart(SCORE_VP)) return _hint.Stop();
    if (!_hint.Running() && _parts.buildButton && _parts.buildButton->Host().Active())
        _hint = _guide->Click(*_parts.buildButton);
}

}  // namespace Orvex
