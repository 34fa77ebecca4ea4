/*
 * Dresses the guide's portrait as the catalogue of people has her, frames it with a camera, and
 * lets others set whether the figure talks.
 */
#include "guide/Speaker.h"

#include "engine/core/Euler.h"
#include "engine/render/Camera.h"
#include "protocol/inventory/OrvexInventory.pb.h"
#include "protocol/quests/NpcRpc.pb.h"
#include "rpc/gamemaster/KnownIds.h"
#include "runtime/messages/Entries.h"
#include "services/inventory/CurrencyApi.h"

namespace Orvex {

const Inventory::AvatarProto& Speaker::Look(Container& scope) {
    const auto& people = scope.Get<CurrencyApi>().AllNpcs->npcs();
    const Npc::NpcProto* wendra = FindById(people, Known::People.Wendra);
    // Without her in the catalogue the library's shared default instance is returned, so the
    // reference is valid then too.
    return wendra ? wendra->avatar() : Inventory::AvatarProto::default_instance();
}

void Speaker::OnEnable() {
    CustomUiAvatar::OnEnable();
    SetAvatar(Look(Scope()));
    CharacterContainer()->Host().SetLocalRotation(FromEuler({0, -18, 0}));
    // Down to the hands, which the text hides.
    Eye().SetLocalPosition({0, 6.7f, 20});
    Eye().Get<Camera>()->orthographicSize = 2.75f;
}

void Speaker::SetTalks(bool talks) {
    // Without a figure this does nothing.
    if (AvatarContainer* figure = CharacterContainer()) figure->talks = talks;
}

}  // namespace Orvex
