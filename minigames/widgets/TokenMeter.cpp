/*
 * Shows how far a game's tokens have come on a bar with markers for cards and gold. Init lays out
 * the timeline and its markers, and must come before scores mean anything. Each change of score
 * goes through SetScore, which moves the bar and recounts the earned markers; GetRewards works out
 * the same score's worth for the owner. Flying tokens are only for show and leave the score alone.
 */
#include "minigames/widgets/TokenMeter.h"

#include "economy/Goods.h"
#include "engine/render/Camera.h"
#include "engine/ui/Tweens.h"
#include "runtime/math/Random.h"
#include "services/inventory/Currency.h"

namespace Orvex {

RewardsTimeline RewardsTimeline::For(Resource::ResourceType type, Rarity::Rarity rarity) {
    if (rarity < Rarity::COMMON || rarity > Rarity::LEGENDARY) throw std::out_of_range("rarity");
    // A rarity of value 2 gives 600 tokens at most and gold at 480, 420 and 360: one piece more
    // than the value, each a tenth of the whole below the last.
    RewardsTimeline timeline{.type = type, .most = 400 + 100 * int(rarity)};
    for (int i = 0; i <= int(rarity); ++i) timeline.gold.push_back(timeline.most * (8 - i) / 10);
    return timeline;
}

static std::string IconOf(Resource::ResourceType type) {
    const Good* good = GoodOf(type);
    return good ? good->icon : "";
}

void TokenMeter::Init(Resource::ResourceType type, Rarity::Rarity rarity) {
    _timeline = RewardsTimeline::For(type, rarity);
    _icon->SetIcon(IconOf(type));
    // Init may run again for another game: the old pictures go together with the marks that refer
    // to them.
    _markers->Host().DestroyChildren();
    _marks.clear();
    for (int tokens = kPiecesPerCard; tokens <= _timeline.most; tokens += kPiecesPerCard)
        AddMarker(tokens, type);
    for (const int tokens : _timeline.gold) AddMarker(tokens, Resource::GOLD);
    SetScore(0);
}

void TokenMeter::AddMarker(int tokens, Resource::ResourceType type) {
    constexpr float kSize = 44;
    auto& picture = _markers->Host().Create<Picture>();
    picture.SetIcon(IconOf(type));
    // The anchor is the share of the bar's width: 300 of 600 tokens sits at 0.5, in line with the
    // filling.
    picture.Transform().SetAnchor({float(tokens) / float(_timeline.most), 0.5f});
    picture.Transform().SetSize(glm::vec2(kSize));
    _marks.push_back({tokens, type, picture});
}

float TokenMeter::CurrentScoreNormalized() const {
    // Before Init the most is 0, which must not be divided by. Scores above the most leave the bar
    // full.
    return _timeline.most ? std::clamp(float(_scored) / float(_timeline.most), 0.f, 1.f) : 0;
}

void TokenMeter::SetScore(int score) {
    _scored = score;
    // An earlier animation would go on writing its own values to the bar. The new one starts from
    // where the bar stands now, so quick scores don't make it jump.
    _filling.Kill();
    _filling = Animate(*this, _fill->Value(), CurrentScoreNormalized(), 0.1f,
                       [this](float value) { _fill->SetValue(value); });
    ShowEarned();
}

void TokenMeter::ShowEarned() {
    int cards = 0, gold = 0;
    for (const Marker& mark : _marks) {
        // A marker counts as soon as the score reaches it exactly, the same rule as for the gold
        // in GetRewards.
        const bool isEarned = mark.tokens <= _scored;
        mark.picture->SetAlpha(isEarned ? 1 : 0.35f);
        if (isEarned) ++(mark.type == Resource::GOLD ? gold : cards);
    }
    _cards->SetText(std::to_string(cards));
    _gold->SetText(std::to_string(gold));
}

TokenMeter::Rewards TokenMeter::GetRewards() const {
    const auto gold = std::ranges::count_if(_timeline.gold, [this](int tokens) { return tokens <= _scored; });
    // With a hundred tokens to a card, a score of 250 gives 2 cards and a remainder of 50.
    return {int(gold), _scored, _scored / kPiecesPerCard, _scored % kPiecesPerCard};
}

void TokenMeter::SpawnToken(const glm::vec3& from) {
    constexpr float kSize = 56;
    const Camera* camera = Camera::Main(Scope());
    if (!camera) return;
    // The first token and every third after it are larger, except when the meter collects gold.
    const bool isLarge = _flown++ % 3 == 0 && _timeline.type != Resource::GOLD;
    auto& token = _icon->Host().Create<Picture>();
    token.SetIcon(IconOf(_timeline.type));
    token.Transform().SetIgnoresLayout(true);
    token.Transform().SetAnchor({0.5f, 0.5f});
    token.Transform().SetSize(glm::vec2(isLarge ? 1.2f * kSize : kSize));
    // The start is given relative to the icon, so the flight ends at 0, 0.
    Fly(token, _icon->Transform().ToLocal(glm::vec2(camera->WorldToScreen(from))));
}

// In a curve of its own.
Task<> TokenMeter::Fly(Ref<Picture> token, glm::vec2 from) {
    constexpr float kSeconds = 0.75f, kAside = 60;
    const float angle = OrvRandom::Range(0.f, glm::two_pi<float>());
    // Half way, pushed 60 aside in a random direction: from 200, 0 at angle 0 it is 160, 0.
    const glm::vec2 middle = from / 2.f + kAside * glm::vec2(std::cos(angle), std::sin(angle));
    token->Host().SetLocalScale(glm::vec3(0.5f));
    // Mixing the two mixes gives a quadratic curve that starts at from, bends towards middle and
    // ends on the icon.
    const auto move = [token, from, middle](float t) {
        const glm::vec2 first = glm::mix(from, middle, t), second = glm::mix(middle, glm::vec2(0), t);
        token->Transform().SetAnchoredPosition(glm::mix(first, second, t));
    };
    co_await Animate(*token, 0.f, 1.f, kSeconds, move).SetEase(Ease::InOutQuad);
    // Grows while it fades. The fade takes 0.05 seconds longer, so the token is destroyed only
    // after the growth is done.
    Scale(token->Host(), glm::vec3(1), 0.5f).SetEase(Ease::OutBack);
    co_await Fade(*token, 0, 0.55f);
    token->Host().Destroy();
}

}  // namespace Orvex
