#pragma once

#include "data/social/ClanWarsData.h"
#include "engine/ui/Control.h"
#include "metagame/clanwars/MetagameClanWarsCache.h"
#include "screens/clans/ScoreProgressBar.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/RegularView.h"
#include "ui/framework/widgets/ClanBadgeView.h"

namespace Stratolance {

class LootboxCollection;

/// A box that clans win in their wars, and how far the player's clan is from it.
class ClanWarsLootboxRewardItem final : public Engine::Component {
public:
    enum class State { Surpassed, Active, NotReached, Locked };

    void Setup(State state, const ClanWarRewardConfig& reward, const LootboxCollection& lootboxes);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> lootboxGlow, lootboxImage, lootboxLock;
    /// Shown on the boxes that the score has reached.
    Engine::Ref<Engine::Image> markEnabled;
    Engine::Ref<Engine::Text> lootboxNameLabel, scoreLabel;
};

/// Where a clan stands on the way from one box to the next.
struct ClanWarRewardProgress {
    /// The prize is the box that the server promises for the war, if it has named one.
    ClanWarRewardProgress(const ClanWarsData& config, const std::string& league, int64_t score,
                          const std::optional<LootboxQuality>& prize = {});

    using State = ClanWarsLootboxRewardItem::State;
    State StateOf(int level) const;
    /// 0 for the first box, 1 for the last. The clan's league can hold it back.
    float Completion() const;
    /// What lies beyond the league's reach.
    float LockedShare() const;

    const std::vector<ClanWarRewardConfig>& rewards;
    int64_t score;
    /// What the league allows, and what the score has reached of it.
    int maxLevel, level = 0;
    int LastLevel() const { return int(rewards.size()) - 1; }
    /// The league that leads further; empty for none.
    std::string nextLeague;
};

class ClanWarsRewardProgressionView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;
    Engine::Ref<ClanWarsLootboxRewardItem> lootboxRewardItemPrefab;
    Engine::Ref<Engine::RectTransform> lootboxPanel, barArea;
    Engine::Ref<Engine::Slider> barFill;
    Engine::Ref<Engine::Image> barLockedFill;
    Engine::Ref<Engine::Text> totalScoreLabel, advanceToUnlockLabel;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void Setup(const ClanWarRewardProgress& progress, const LootboxCollection& lootboxes);
};

/// All boxes that a clan can win in a war, by its score there.
class ClanWarsRewardProgressionViewController final
    : public ViewControllerImplementation<ClanWarsRewardProgressionView>,
      private ScreenServices {
public:
    ClanWarsRewardProgressionViewController(const ScreenServices& services, const MetagameClanWar& war)
        : ScreenServices(services), war(war) {
        FadeOutSeconds = UsualFadeOut;
    }

private:
    void Present() override;

    const MetagameClanWar war;
};

class ClanWarsRewardsView final : public RegularView {
public:
    Engine::Ref<Engine::Button> closeButton, backdrop;

    CompositionMode GetCompositionMode() const override { return CompositionMode::Popup; }
    void Describe(Engine::Fields& fields) override;
    void Setup(const MetagameClanWar& newWar, const ScreenServices& services);
    void OnFixedStep() override;

private:
    Engine::Ref<Engine::Text> description, currentRewardsText, chestItems, chestSoft, chestHard;
    Engine::Ref<ClanBadgeView> clanBadge1, clanBadge2;
    Engine::Ref<ScoreProgressBar> progressBar;
    Engine::Ref<Engine::Image> chestIcon;
    Engine::DateTime warEnd;
};

/// What the player's clan is earning just now, and what is in such a box.
class ClanWarsRewardsViewController final : public ViewControllerImplementation<ClanWarsRewardsView>,
                                            private ScreenServices {
public:
    explicit ClanWarsRewardsViewController(const ScreenServices& services) : ScreenServices(services) {
        UseAutomaticSounds = false;
        FadeOutSeconds = UsualFadeOut;
    }

private:
    void Present() override;
    void Back() override;
};

}  // namespace Stratolance
