#pragma once

#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "protocol/inventory/Resource.pb.h"
#include "protocol/player/Rarity.pb.h"

namespace Orvex {

// What can be won with so many tokens.
struct RewardsTimeline {
    Resource::ResourceType type{};
    int most = 0;           // tokens that count
    std::vector<int> gold;  // each of these brings a piece

    static RewardsTimeline For(Resource::ResourceType type, Rarity::Rarity rarity);
};

// Fills with the tokens of a game. Each hundred of them is a card; here and there lies gold. Its owner tells
// it the score and reads what that is worth.
class TokenMeter : public Component {
public:
    struct Rewards {
        int gold, tokens, cards, remainder;
    };

    void Init(Resource::ResourceType type, Rarity::Rarity rarity);
    void AddScore(int amount) { SetScore(_scored + amount); }
    void SetScore(int score);
    int TokensScored() const { return _scored; }
    int MaxScore() const { return _timeline.most; }
    float CurrentScoreNormalized() const;
    Rewards GetRewards() const;
    // Flies from there in the world into the meter.
    void SpawnToken(const glm::vec3& from);

private:
    void AddMarker(int tokens, Resource::ResourceType type);
    void ShowEarned();
    Task<> Fly(Ref<Picture> token, glm::vec2 from);

    Slot<Picture> _icon{this, "icon"};
    Slot<ProgressBar> _fill{this, "fill"};
    Slot<Element> _markers{this, "markers"};
    Slot<Label> _cards{this, "cards"}, _gold{this, "gold"};
    struct Marker {
        int tokens;
        Resource::ResourceType type;
        Ref<Picture> picture;
    };
    std::vector<Marker> _marks;
    RewardsTimeline _timeline;
    Tween _filling;
    int _scored = 0, _flown = 0;
};

}  // namespace Orvex
