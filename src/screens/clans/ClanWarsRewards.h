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

/// A box that clans can win in a war, and whether the player's clan has reached it.
class ClanWarsLootboxRewardItem final : public Engine::Component {
public:
    enum class State { Surpassed, Active, NotReached, Locked };

    void Setup(State state, const ClanWarRewardConfig& reward, const LootboxCollection& lootboxes);
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Image> lootboxGlow, lootboxImage, lootboxLock;
    /// Visible on the boxes that the score has reached.
    Engine::Ref<Engine::Image> markEnabled;
    Engine::Ref<Engine::Text> lootboxNameLabel, scoreLabel;
};

/// How far a clan has come in the sequence of boxes that it can win in a war.
struct ClanWarRewardProgress {
    /// prize is the kind of box that the server has announced for the war. Empty if it hasn't announced one yet.
    ClanWarRewardProgress(const ClanWarsData& config, const std::string& league, int64_t score,
                          const std::optional<LootboxQuality>& prize = {});

    using State = ClanWarsLootboxRewardItem::State;
    State StateOf(int level) const;
    /// Returns the progress from the first box (0) to the last (1). It can't pass the best box that the clan's league
    /// allows.
    float Completion() const;
    /// Returns the fraction of the progress bar that is locked because the clan's league is too low.
    float LockedShare() const;

    const std::vector<ClanWarRewardConfig>& rewards;
    int64_t score;
    /// maxLevel is the index of the best box that the league allows. level is the index of the box that the score has
    /// reached.
    int maxLevel, level = 0;
    int LastLevel() const { return int(rewards.size()) - 1; }
    /// The league that unlocks the next box. Empty if there is none.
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

/// Shows all boxes that a clan can win in a war, and the scores that they require.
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

/// Shows how many boxes the player's clan is earning in the current war, and what such a box contains.
class ClanWarsRewardsViewController final : public ViewControllerImplementation<ClanWarsRewardsView>,
                                            private ScreenServices {
public:
    explicit ClanWarsRewardsViewController(const ScreenServices& services) : ScreenServices(services) {
        SoundsAtClick = true;
        FadeOutSeconds = UsualFadeOut;
    }

private:
    void Present() override;
};

}  // namespace Stratolance
