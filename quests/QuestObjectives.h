#pragma once

#include <string>

#include "services/quests/ObjectiveProgress.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

// What quests want, as the player reads it.
namespace Orvex {

// A key or a text: both are looked up in the player's language.
const std::string& TitleOf(const Quest::QuestProto& quest);
// In the server's own words, if they are translated or there are no others for its kind.
std::string TextOf(PlatformAPI::LocalizationManager& texts, const Quest::QuestObjectiveProto& objective);
// Of its kind, in a word or two; empty for most.
std::string CaptionOf(PlatformAPI::LocalizationManager& texts, const Quest::QuestObjectiveProto& objective);
std::string IconOf(const Quest::QuestObjectiveProto& objective);
// Players count resources in cards, of which the server tells pieces: 100, or 1 for everything else.
int UnitOf(const Quest::QuestObjectiveProto& objective);
// "3/20", or "0.6/5" cards.
std::string CountText(const Quest::QuestObjectiveProto& objective);

}  // namespace Orvex
