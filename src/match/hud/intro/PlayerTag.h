/*
 * Declares the tag that shows one participant before a match. Its owner passes in sprites and
 * texts one by one, while SetAllyOrEnemy chooses the look for the side.
 */
#pragma once

#include <string>
#include <vector>

#include "data/items/ConsumableDisplayInfo.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"
#include "ui/framework/widgets/Bubbles.h"
#include "ui/framework/widgets/ConsumableSlotView.h"
#include "ui/framework/widgets/PlayerNameView.h"

namespace Stratolance::Match {

/// A participant in the intro of a match: their name, rank and aircraft.
class PlayerTag final : public Engine::Component {
public:
    void SetFlag(const Engine::Sprite& sprite) { playerNameView->SetupFlag(sprite); }
    void SetRank(const Engine::Sprite& sprite) { playerNameView->SetupRank(sprite); }
    void SetRankTitle(const std::string& title) { playerNameView->SetupRankName(title); }
    void SetJet(const Engine::Sprite& sprite) { jet->SetPicture(sprite); }
    void SetJetName(const std::string& name) { jetName->SetText(name); }
    void SetupPlayerName(const std::string& playerName, const std::string& clanTag, bool hasDivAduzPass);
    // Entries may be null, which leaves their slot hidden. The pointers are read during the call
    // and not kept by the tag.
    void SetupMissileSlots(const std::vector<const ConsumableDisplayInfo*>& missilesData);
    void SetAllyOrEnemy(bool isPlayer, bool isPlayerAlly);

    /// Parts that the tutorial points at.
    ButtonHighlight& OnboardingHighlight() const { return *onboardingHighlight; }
    // Like the two below, this dereferences its Ref without a check, so the slot must have been
    // assigned.
    ConsumableSlotView& PaintJob() const { return *paintJob; }
    ConsumableSlotView& Decal1() const { return *decal1; }
    ConsumableSlotView& Decal2() const { return *decal2; }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<PlayerNameView> playerNameView;
    Engine::Ref<Engine::Image> jet, allyBg, enemyBg, playerBg;
    Engine::Ref<Engine::Text> jetName;
    Engine::Ref<ConsumableSlotView> paintJob, decal1, decal2;
    // The number of slots here limits how many missiles a tag can show.
    std::vector<Engine::Ref<ConsumableSlotView>> missiles;
    Engine::Ref<Engine::Entity> allyBorder, enemyBorder, allyPlayerInfoBg, enemyPlayerInfoBg, missilesPanel;
    Engine::Ref<Engine::RectTransform> namePanel;
    Engine::Ref<ButtonHighlight> onboardingHighlight;
    // Colours of jetName. The channels are shares of 255: 0.5803922 is 148 / 255, so the allies'
    // colour is 148, 239, 255 and the enemies' is 255, 174, 189.
    Engine::Color allyAircraftNameColor{0.5803922f, 0.9372549f, 1, 1},
        enemyAircraftNameColor{1, 0.68235296f, 0.7411765f, 1};
};

}  // namespace Stratolance::Match
