/*
 * Fills list rows about contributors. ShowPlayer() sets what the rows share, and each Setup()
 * calls it, directly or through its base class, before adding its own texts.
 */
#include "settlement/council/ContributorRows.h"

#include "app/localization/LocalizationManager.h"
#include "app/screens/Screen.h"
#include "avatar/AvatarSignals.h"
#include "protocol/player/Card.pb.h"
#include "protocol/player/ClientEntity.pb.h"
#include "runtime/data/Pieces.h"
#include "runtime/math/NumberUtils.h"
#include "services/inventory/CardApi.h"

namespace Orvex {

void ContributorRow::OnCreate() {
    _profileGroup->SetInteractable(CanOpen(*this, kPlayerInfo));
    _profileButton->Clicked.Add(*this, [this] { ShowUser(); });
}

void ContributorRow::ShowUser() {
    if (_player) Fire(kPlayerInfo.With(_player->player_id()));
}

void ContributorRow::ShowPlayer(const PlayerContribution& contribution, bool isFriend) {
    // The row keeps a share of the player, so ShowUser() can still use it after the contribution
    // is gone. Null is allowed: the faction hides, the name is empty and a tap does nothing.
    _player = contribution.player;
    _friendIcon->Show(isFriend);
    _faction->Show(_player != nullptr);
    _name->SetText(_player ? _player->nickname() : "");
    if (_player) _faction->SetFaction(_player->faction());
}

void MayorLeaderboardEntry::Setup(const PlayerContribution& contribution, bool isFriend) {
    ShowPlayer(contribution, isFriend);
    // The index counts from 0, so index 0 reads as place 1; CouncilEntry marks that same index as
    // the mayor.
    _place->SetText(std::to_string(contribution.index + 1));
    _contributions->SetText(NumberUtils::ShortAmountString(WholeCards(int(contribution.record.resources()))));
}

void CouncilEntry::Setup(const PlayerContribution& contribution, bool isFriend) {
    MayorLeaderboardEntry::Setup(contribution, isFriend);
    _mayorTag->Show(contribution.index == 0);
    _councilTag->Show(contribution.index > 0);
}

void SettlementHistoryEntry::Setup(const PlayerContribution& contribution, bool isFriend) {
    ShowPlayer(contribution, isFriend);
    _time->SetText(_texts->HumanizeTimespan(int64_t(contribution.record.timestamp())));
    _action->SetText(Action(contribution.record));
    _vp->SetText(_texts->Format("({0} VP)", contribution.record.vp()));
}

std::string SettlementHistoryEntry::Action(const Leaderboard::PlayerContributionProto& record) const {
    // A record without a card id is read as an upgrade. An unknown card or a count of 0 gives an
    // empty text.
    if (record.card_id().empty()) return _texts->GetTextByKey("Upgraded the Settlement");
    const Card::CardProto* card = _cards->GetCardProtoById(record.card_id());
    if (!card || !record.count()) return "";
    const std::string title = _texts->GetTextByKey(card->title_loc_key(), card->title());
    // With the title "Farm", a count of 1 gives "Played Farm" and a count of 3 gives "Played 3
    // Farms".
    return record.count() == 1 ? _texts->Format("Played {0}", title)
                               : _texts->Format("Played {0} {1}s", record.count(), title);
}

}  // namespace Orvex
