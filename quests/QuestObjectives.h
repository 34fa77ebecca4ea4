#pragma once

#include <string>

#include "services/quests/ObjectiveProgress.h"

namespace Orvex::PlatformAPI {
class LocalizationManager;
}

// What quests want, as the player reads it.
namespace Orvex {

// In the server's own words, if it has some for this objective.
std::string TextOf(PlatformAPI::LocalizationManager& texts, const Quest::QuestObjectiveProto& objective);
// Of its kind, in a word or two; empty for most.
std::string CaptionOf(PlatformAPI::LocalizationManager& texts, const Quest::QuestObjectiveProto& objective);
std::string IconOf(const Quest::QuestObjectiveProto& objective);
// Whole cards of what is counted in pieces.
ObjectiveProgress ShownProgressOf(const Quest::QuestObjectiveProto& objective);
// "3/20"
std::string CountText(const ObjectiveProgress& progress);

}  // namespace Orvex
