#pragma once

#include <string_view>

#include "engine/ui/Graphic.h"
#include "engine/ui/TimelinePlayer.h"

namespace Stratolance {

/// Animation of a slot whose reward is being collected, in the colour of the reward's rarity.
class CollectRewardSetColor final : public Engine::Component {
public:
    /// rarity is "Common", "Rare", "Epic" or "Legendary". Does nothing for other values.
    void RollCollectFeedback(std::string_view rarity, bool displayCheckbox);
    void RollCollectFeedback(Engine::Color color, bool displayCheckbox);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Graphic> collectShine, rewardBorder;
    Engine::Ref<Engine::Entity> collectCheck;
    Engine::Ref<Engine::TimelinePlayer> redeemTimeline;
    Engine::Color rewardColorCommon = Engine::Color::Rgb(0x9AA7B5), rewardColorRare = Engine::Color::Rgb(0x3F8CFF),
                  rewardColorEpic = Engine::Color::Rgb(0xB455F0), rewardColorLegendary = Engine::Color::Rgb(0xFFB52E);
};

}  // namespace Stratolance
