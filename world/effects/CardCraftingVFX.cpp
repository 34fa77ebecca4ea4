/*
 * Shows how resources become cards that go into the bag. Craft turns down calls it can't play and
 * prepares a Recipe, for which Pay lists the resources piece by piece with the places they start
 * from. PlayCrafting then starts one Morph after another, each moved by its own Turn, waits for
 * all of them and collects the cards together. Everything on show hangs below the recipe's table,
 * so destroying that clears the stage. A touch meanwhile starts skipping, which Craft ends when
 * the play is over.
 */
#include "world/effects/CardCraftingVFX.h"

#include "app/widgets/RarityVisuals.h"
#include "economy/Goods.h"
#include "economy/cards/CardView.h"
#include "engine/core/Euler.h"
#include "engine/core/Log.h"
#include "engine/ui/Tweens.h"
#include "engine/ui/UiInput.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Card.pb.h"
#include "runtime/math/Random.h"
#include "runtime/media/CommonSkipButton.h"
#include "services/inventory/InventorySignals.h"

namespace Orvex {

namespace {

constexpr float kSingleSeconds = 1.3f, kMultiSeconds = 1, kCollectSeconds = 0.5f;
constexpr float kApart = 0.25f, kMostApart = 2.5f;  // from one craft to the next, and to the last
// Ages run from 0 to 1 over a whole turn, whatever its length: in 1.3 seconds the pile is complete
// after 0.78.
constexpr float kMergeAtAge = 0.6f, kSpread = 0.5f, kTurnAtAge = 0.72f;
constexpr float kWidth = 300, kPileGap = 7;

struct Paid {
    const char* icon;
    glm::vec2 start;  // on the canvas
};
// The card is only referred to, so the caller's has to live until Craft is done.
struct Recipe {
    const Card::CardProto& card;
    std::vector<Paid> paid;  // for one card
    Ref<Node> table;
};

// Where that part of the price stands, else below.
glm::vec2 PlaceOf(const Effects& stage, const Ref<Node>& price, size_t part, size_t parts) {
    const auto labels = price ? price->GetAllInChildren<Label>() : std::vector<Label*>();
    // Labels are matched to parts by position, which makes sense only if there are as many of
    // them. Otherwise the parts stand in a row near the bottom: three of them at about 0.23, 0.5
    // and 0.77 of the width.
    if (labels.size() == parts) return stage.ViewportOf(FlightTarget{.element = labels[part]->Transform()});
    return {0.1f + 0.8f * (float(part) + 0.5f) / float(parts), 0.16f};
}

// One of each resource, then the next of each, until all is paid.
std::vector<Paid> Pay(Effects& stage, const Resource::CurrencyProto& cost, const Ref<Node>& price) {
    std::vector<const Good*> goods;
    for (const Good& good : AllGoods())
        if (Shown(good, cost)) goods.push_back(&good);
    constexpr Resource::ResourceType kOrder[] = {Resource::LUMBER, Resource::BRICK, Resource::WOOL,
                                                 Resource::GRAIN, Resource::ORE};
    const glm::vec2 canvas = stage.Front().Transform().Size();
    std::vector<Paid> paid;
    // Ends with the first pass that adds nothing. Two LUMBER and one BRICK give LUMBER and BRICK,
    // then LUMBER, then nothing more. A price without any of these resources leaves the list
    // empty, which Craft refuses.
    for (size_t pass = 0, before = 1; before != paid.size() || pass == 0; ++pass) {
        before = paid.size();
        for (const auto type : kOrder) {
            const auto good = std::ranges::find(goods, GoodOf(type));
            if (good == goods.end() || Shown(**good, cost) <= int(pass)) continue;
            // The index counts in the order of goods, not of kOrder, because the labels of the
            // price are looked up by it.
            const size_t part = size_t(good - goods.begin());
            paid.push_back({(*good)->icon, PlaceOf(stage, price, part, goods.size()) * canvas});
        }
    }
    return paid;
}

template <class T>
T& Lay(Node& table, glm::vec2 size) {
    auto& thing = table.Create<T>();
    RectTransform& rect = *thing.Host().AsRect();
    // Anchored to the lower left corner and held by its middle, so a place on the canvas can be
    // used directly as its position.
    rect.SetAnchor({0, 0});
    rect.SetPivot({0.5f, 0.5f});
    rect.SetWidth(size.x);
    // A height of 0 leaves the height to the thing itself, as for the card.
    if (size.y > 0) rect.SetHeight(size.y);
    return thing;
}
void Put(const Ref<Node>& node, glm::vec2 place, glm::vec2 scale, float turn = 0) {
    // Parts may be destroyed while the animation still runs, so an empty reference is simply
    // passed over.
    if (!node) return;
    node->AsRect()->SetAnchoredPosition(place);
    node->SetLocalScale({scale, 1});
    node->SetLocalRotation(FromEuler({0, 0, turn}));
}
// How much of the stretch between two ages is done, held within 0 and 1: at 0.66 between 0.6 and
// 0.72 it is half. The two ages must differ.
float Part(float age, float from, float to) { return glm::clamp((age - from) / (to - from), 0.f, 1.f); }

// The resources fly onto a pile, which turns over and is the card.
struct Morph {
    std::vector<Ref<Node>> pile;
    Ref<Panel> glow;
    Ref<Node> card;
    glm::vec2 target;

    Morph(const Effects& stage, const Recipe& recipe, glm::vec2 target) : target(target) {
        glow = Lay<Panel>(*recipe.table, {kWidth, kWidth * 1.3f});
        const Color rarity =
            UI::RarityColors::GetRarityColor(*Ui::In(stage.Scope()).theme, recipe.card.rarity());
        glow->SetStyle(Style{.shadow = glm::mix(rarity, kWhite, 0.3f), .blur = 190, .radius = 60});
        glow->SetAlpha(0);
        for (const Paid& paid : recipe.paid) {
            auto& piece = Lay<Panel>(*recipe.table, {170, 220});
            piece.SetStyle("frame isCommon");
            piece.Host().Create<Picture>().SetIcon(paid.icon);
            pile.push_back(piece.Host());
        }
        auto& view = Lay<CardView>(*recipe.table, {kWidth, 0});
        view.Show(recipe.card);
        card = view.Host();
        // Without any size the card stays hidden until the pile has turned over.
        Put(card, target, {0, 0});
    }

    void Show(const Recipe& recipe, float age) const {
        // The pile narrows to nothing by 0.72 and the card widens from nothing after that, so the
        // exchange happens while neither has any width.
        const float turned = Part(age, kMergeAtAge, kTurnAtAge), born = Part(age, kTurnAtAge, 0.95f);
        for (size_t i = 0; i < pile.size(); ++i) {
            // Pieces set off one after another but arrive together. Of five, they start at 0,
            // 0.06, 0.12, 0.18 and 0.24 and all land at 0.6.
            const float late = kMergeAtAge * kSpread * float(i) / float(pile.size());
            const float merged = Evaluate(Ease::InOutCubic, Part(age, late, kMergeAtAge));
            const glm::vec2 arch(0, 260 * std::sin(merged * glm::pi<float>()));
            const glm::vec2 end = target + glm::vec2(0, kPileGap * float(i));
            // A piece is 170 wide, so growing to 300 / 170 makes it as wide as the card that
            // replaces it. It leans most in mid flight and lies straight on the pile.
            const float size = glm::mix(0.55f, kWidth / 170, merged), lean = i % 2 ? 25 : -25;
            Put(pile[i], glm::mix(recipe.paid[i].start, end, merged) + arch, {size * (1 - turned), size},
                lean * std::sin(merged * glm::pi<float>()));
        }
        // Only the width is animated, like something turning about its upright axis; OutBack takes
        // it a little past full width before it settles.
        Put(card, target, {Evaluate(Ease::OutBack, born), born > 0 ? 1 : 0});
        if (!glow) return;
        Put(glow->Host(), target, glm::vec2(0.7f + 0.6f * age));
        glow->SetAlpha(std::sin(Part(age, 0.35f, 1) * glm::pi<float>()));
    }
};

Task<> Turn(Effects& stage, const Recipe& recipe, const Morph& morph, float seconds) {
    const auto show = [&](float age) { morph.Show(recipe, age); };
    co_await stage.Play(seconds, show);
    // Just the pieces go. The card stays for the flight to the bag, and the glow has faded out by
    // itself.
    for (const Ref<Node>& piece : morph.pile)
        if (piece) piece->Destroy();
}

Task<> PlayCrafting(Effects& stage, Recipe recipe, int amount) {
    stage.PlaySfx("inv_card_crafting_start");
    const glm::vec2 canvas = stage.Front().Transform().Size();
    const Ref<Panel> curtain = recipe.table->Create<Panel>();
    curtain->Transform().Fill();
    curtain->SetFill(Color(0.1f, 0.08f, 0.07f, 0.7f));
    curtain->SetAlpha(0);
    Fade(*curtain, 1, 0.35f);

    // Each turn holds a reference to its Morph while this list is still growing. Behind a
    // unique_ptr a Morph keeps its address when the vector moves its entries.
    std::vector<std::unique_ptr<Morph>> morphs;
    std::vector<Task<>> turns;
    for (int i = 0; i < amount; ++i) {
        // Five cards follow each other after 0.25 seconds, twenty after 2.5 / 20 = 0.125, so large
        // amounts don't take longer and longer to begin.
        if (i > 0) co_await stage.Wait(std::min(kApart, kMostApart / float(amount)));
        glm::vec2 place(0.5f, 0.55f);
        // Several cards are scattered around the middle so that they don't cover each other
        // completely; a single one stays in its place.
        if (amount > 1) place += glm::vec2(OrvRandom::Range(-0.24f, 0.24f), OrvRandom::Range(-0.13f, 0.13f));
        morphs.push_back(std::make_unique<Morph>(stage, recipe, place * canvas));
        turns.push_back(Turn(stage, recipe, *morphs.back(), amount > 1 ? kMultiSeconds : kSingleSeconds));
    }
    for (Task<>& turn : turns) co_await turn;
    co_await stage.Wait(0.35f);

    if (curtain) Fade(*curtain, 0, kCollectSeconds);
    const auto collect = [&](float t) {
        const float age = Evaluate(Ease::InCubic, t);
        // Asked for again in each frame, so the cards still arrive if the bag moves meanwhile.
        const glm::vec2 bag = stage.ViewportOf(stage.bag) * canvas;
        for (const auto& morph : morphs)
            Put(morph->card, glm::mix(morph->target, bag, age), glm::vec2(glm::mix(1.f, 0.1f, age)));
    };
    co_await stage.Play(kCollectSeconds, collect);
    stage.PlaySfx("inv_card_crafting_card_place");
    // Sent once for all the cards, not for each.
    stage.Fire(UIBagItemCollectedSignal{});
    if (recipe.table) recipe.table->Destroy();
}

}  // namespace

void CardCraftingVFX::OnCreate() {
    Ui::In(Scope()).input->TouchesBegan.Add(*this, [this](int) {
        if (_crafting.Running()) _skip->ForceBeginSkipping();
    });
}

Task<> CardCraftingVFX::Craft(const Card::CardProto& card, int amount, const Ref<Node>& price) {
    Recipe recipe{card, Pay(*_effects, card.cost().resource_bundle(), price), {}};
    // The first reason that applies is the one reported. This comes before anything is put on the
    // stage, so a refused call leaves nothing behind and doesn't disturb the crafting that is
    // running.
    const char* refusal = _crafting.Running()
                              ? "CardCraftingVFX.Play needs to finish before being called again."
                          : amount < 1          ? "Attempted to craft 0 or fewer cards."
                          : recipe.paid.empty() ? "Attempted to craft a card for no resources."
                                                : nullptr;
    if (refusal) {
        Log::Error(refusal);
        co_return;
    }
    recipe.table = _effects->Front().Host().AddChild("Crafting");
    // Fills the front, so that positions on the table are the same as positions on the canvas.
    recipe.table->Add<Element>().Transform().Fill();
    _crafting = PlayCrafting(*_effects, std::move(recipe), amount);
    co_await _crafting;
    // Ends the skipping that a touch may have begun, or it would carry over into whatever plays
    // next.
    _skip->StopSkipping();
}

}  // namespace Orvex
