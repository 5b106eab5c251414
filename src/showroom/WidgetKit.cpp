#include "core/badges/BadgeSystem.h"
#include "data/game/GameUtils.h"
#include "data/game/TipsCollection.h"
#include "data/progress/RankData.h"
#include "ui/framework/tabs/Tab.h"
#include "ui/framework/widgets/BadgeView.h"
#include "ui/framework/widgets/Bubbles.h"
#include "ui/framework/widgets/OptionsWidget.h"
#include "ui/framework/widgets/PlayerNameView.h"
#include "ui/framework/widgets/TipsView.h"

using namespace Stratolance;

namespace {
/// Shows the small widgets that screens are made of. Start it with ./play --view WidgetKit
class WidgetKit final : public Engine::Component {
public:
    void Describe(Engine::Fields& fields) override {
        settingsTabSubscriber.Describe(fields);
        fields("titleText", titleText)("player", player)("longPlayer", longPlayer)("arabicPlayer", arabicPlayer);
        fields("region", region)("language", language)("infoBubble", infoBubble)("battleButton", battleButton);
        fields("battleHighlight", battleHighlight)("onboardingBubble", onboardingBubble)("chatButton", chatButton);
        fields("chatBadge", chatBadge)("mailButton", mailButton)("mailBadge", mailBadge)("questButton", questButton);
        fields("questBadge", questBadge)("steps", steps)("tips", tips);
    }
    void OnCreate() override {
        GameUtils::InitializeUtils(true);
        Rank captain{.abbreviation = "CPT", .gradeNumber = 2};
        player->Setup("Skyhunter", true, ClanUtils::FormatTag("ACE"), "Flags/BR", captain.Sprite());
        player->SetupRankWithBadge(&captain);
        longPlayer->Setup("Wolkenkratzerbezwinger", false, ClanUtils::FormatTag("STAFFEL"), "Flags/DE", "Ranks/GEN");
        arabicPlayer->Setup("صقر الصحراء", false, "", "Flags/AE", "Ranks/SGT");
        region->SetupWithData({{"Automatic", "Europe", "Asia Pacific"}}, 0);
        language->SetupWithData({{"Beitritt nur mit Einladung", "Offen"}, true}, 0);
        infoBubble->SetTitle("Fuel");
        infoBubble->SetMessage("Every match needs one tank. A tank fills up in 20 minutes.");
        infoBubble->Show();
        battleHighlight->Setup("Tap here!");
        battleHighlight->SetActive(true);
        onboardingBubble->Setup("Commander", "Your first lootbox is here. Open it to see what is inside!");
        onboardingBubble->SetActive(true);
        for (int i = 0; i < int(steps.size()); ++i) steps[size_t(i)]->SetProgressIconEnable(i < 2);
        Engine::ReadJson(Engine::Json{{"tips", {"tip_clouds_hide_you"}}}, tipsCollection);
        tipsCollection.Initialize();
        tips->SetTips(tipsCollection);
    }
    void OnStart() override {
        settingsTabSubscriber.SubscribeToTabsSelection(0);
        chatBadge->SetBadgeNumber(7);
        mailBadge->SetBadgeNumber(250);
        questBadge->SetText("!");
    }

private:
    SettingsTabSubscriber settingsTabSubscriber;
    Engine::Ref<Engine::Text> titleText;
    Engine::Ref<PlayerNameView> player, longPlayer, arabicPlayer;
    Engine::Ref<OptionsWidget> region, language;
    Engine::Ref<InfoBubbleView> infoBubble;
    Engine::Ref<Engine::Button> battleButton, chatButton, mailButton, questButton;
    Engine::Ref<BadgeView> chatBadge, mailBadge, questBadge;
    Engine::Ref<ButtonHighlight> battleHighlight;
    Engine::Ref<OnboardingBubble> onboardingBubble;
    std::vector<Engine::Ref<DialogProgressButton>> steps;
    Engine::Ref<TipsView> tips;
    TipsCollection tipsCollection;
};
const Engine::RegisterComponents<WidgetKit> registered;
}  // namespace
