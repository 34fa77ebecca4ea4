#include "world/effects/CardCraftingVFX.h"

#include "economy/Goods.h"
#include "economy/cards/CardView.h"
#include "engine/core/Log.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "runtime/math/Random.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

namespace {

constexpr float kMorphSeconds = 0.9f, kApart = 0.2f, kCollectSeconds = 0.5f, kWidth = 300;
// Further ones are crafted unseen.
constexpr int kMostShown = 8;

struct Recipe {
    Ref<Node> table;
    const Card::CardProto& card;
    std::vector<const char*> icons;  // what one card takes, in turns
};

// One of each resource, then the next of each, until all is paid.
std::vector<const char*> Pay(const Resource::CurrencyProto& cost) {
    constexpr Resource::ResourceType kOrder[] = {Resource::LUMBER, Resource::BRICK, Resource::WOOL,
                                                 Resource::GRAIN, Resource::ORE};
    std::vector<const char*> icons;
    for (int pass = 0, before = -1; before != int(icons.size()); ++pass) {
        before = int(icons.size());
        for (const auto type : kOrder)
            if (const Good& good = *GoodOf(type); Shown(good, cost) > pass) icons.push_back(good.icon);
    }
    return icons;
}

template <class T>
T& Lay(Node& table, float size) {
    auto& thing = table.Create<T>();
    RectTransform& rect = *thing.Host().AsRect();
    rect.SetAnchor({0, 0});
    rect.SetPivot({0.5f, 0.5f});
    rect.SetWidth(size);
    return thing;
}

Task<> Morph(Effects& stage, const Recipe& recipe, glm::vec2 target, Ref<CardView> card) {
    const glm::vec2 canvas = stage.Front().Transform().Size();
    std::vector<Ref<Panel>> paid;
    for (const char* icon : recipe.icons) {
        auto& piece = Lay<Panel>(*recipe.table, 130);
        piece.SetStyle("tile");
        piece.SetIcon(icon);
        paid.push_back(piece);
    }
    const auto morph = [&](float t) {
        const float merged = Evaluate(Ease::InOutCubic, std::min(t / 0.65f, 1.f));
        for (size_t i = 0; i < paid.size(); ++i) {
            if (!paid[i]) continue;
            const float aside = (float(i) + 0.5f) / float(paid.size());
            const glm::vec2 start = canvas * glm::vec2(0.1f + 0.8f * aside, 0.16f);
            const glm::vec2 arch(0, 160 * std::sin(merged * 3.1416f));
            paid[i]->Transform().SetAnchoredPosition(glm::mix(start, target, merged) + arch);
            paid[i]->SetAlpha(1 - std::max(t - 0.65f, 0.f) * 6);
        }
        if (!card) return;
        const float born = glm::clamp((t - 0.6f) / 0.4f, 0.f, 1.f);
        card->Host().AsRect()->SetAnchoredPosition(target);
        card->Host().SetLocalScale({std::sin(born * 1.5708f), born, 1});
    };
    co_await stage.Play(kMorphSeconds, morph);
    for (const Ref<Panel>& piece : paid)
        if (piece) piece->Host().Destroy();
}

Task<> PlayCrafting(Effects& stage, Recipe recipe, int amount) {
    stage.PlaySfx("inv_card_crafting_start");
    const glm::vec2 canvas = stage.Front().Transform().Size();
    std::vector<Task<>> morphs;
    std::vector<std::pair<Ref<CardView>, glm::vec2>> cards;
    for (int i = 0; i < amount; ++i) {
        if (i > 0) co_await stage.Wait(kApart);
        glm::vec2 place(0.5f, 0.55f);
        if (amount > 1) place += glm::vec2(OrvRandom::Range(-0.22f, 0.22f), OrvRandom::Range(-0.1f, 0.1f));
        auto& card = Lay<CardView>(*recipe.table, kWidth);
        card.Show(recipe.card);
        card.Host().SetLocalScale(glm::vec3(0));
        cards.push_back({card, place * canvas});
        morphs.push_back(Morph(stage, recipe, place * canvas, card));
    }
    for (Task<>& morph : morphs) co_await morph;
    co_await stage.Wait(0.35f);

    const auto collect = [&](float t) {
        const float age = Evaluate(Ease::InCubic, t);
        for (const auto& [card, place] : cards) {
            if (!card) continue;
            card->Host().AsRect()->SetAnchoredPosition(
                glm::mix(place, stage.ViewportOf(stage.bag) * canvas, age));
            card->Host().SetLocalScale(glm::vec3(glm::mix(1.f, 0.1f, age)));
        }
    };
    co_await stage.Play(kCollectSeconds, collect);
    stage.PlaySfx("inv_card_crafting_card_place");
    stage.Fire(UIBagItemCollectedSignal{});
    if (recipe.table) recipe.table->Destroy();
}

}  // namespace

Task<> CardCraftingVFX::Craft(const Card::CardProto& card, int amount) {
    std::vector<const char*> icons = Pay(card.cost().resource_bundle());
    const char* refusal = _crafting.Running()
                              ? "CardCraftingVFX.Play needs to finish before being called again."
                          : amount < 1    ? "Attempted to craft 0 or fewer cards."
                          : icons.empty() ? "Attempted to craft a card for no resources."
                                          : nullptr;
    if (refusal) {
        Log::Error(refusal);
        co_return;
    }
    Recipe recipe{_effects->Front().Host().AddChild("Crafting"), card, std::move(icons)};
    recipe.table->Add<Element>().Transform().Fill();
    _crafting = PlayCrafting(*_effects, std::move(recipe), std::min(amount, kMostShown));
    co_await _crafting;
}

}  // namespace Orvex
