#pragma once

#include "engine/ui/Widgets.h"
#include "protocol/Forward.h"
#include "runtime/data/Mappings.h"

namespace Orvex {

class PlayerApi;

// How far something has come, and what the player has given for it.
class ContributionProgress : public Component {
public:
    void SetLevel(int level);
    // Below 0 it tells nothing of the player.
    void SetContributions(int amount);
    // Even an empty bar shows a little.
    void SetProgress(float ratio);
    void SetIcon(const Building::BuildingProto* building);
    void SetIcon(std::string_view sprite);

    void OnCreate() override;

private:
    Slot<Picture> _icon{this, "icon"};
    Slot<Label> _level{this, "level"}, _playerName{this, "playerName"}, _contributions{this, "contributions"};
    Slot<Row> _player{this, "player"};
    Slot<ProgressBar> _fill{this, "fill"};
    Slot<Panel> _glow{this, "glow"};
    Inject<PlayerApi> _playerApi;
    Inject<BuildingMappings> _buildings;
    Tween _shine;
};

}  // namespace Orvex
