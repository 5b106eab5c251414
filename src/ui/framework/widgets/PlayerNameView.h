#pragma once

#include "core/utilities/ClanUtils.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

struct Rank;

/// A player's name with all that belongs to it: the ace club's icon, the clan's tag, flag and rank. Screens choose by
/// their layout what of it they show.
class PlayerNameView final : public Engine::Component {
public:
    /// Without a flag or a rank its place is hidden; so is that of the texts below.
    void Setup(const std::string& playerName, bool hasDivAduzPass, const std::string& clanTag,
               const Engine::Sprite& flag, const Engine::Sprite& rank);
    void SetupPlayerName(const std::string& playerName, bool hasDivAduzPass, const std::string& clanTag);
    void SetupFlag(const Engine::Sprite& flag);
    void SetupRank(const Engine::Sprite& rank);
    void SetupRankName(const std::string& rankName);
    /// "CPT (2)" behind its insignia.
    void SetupRankWithBadge(const Rank* rank);

    void SetPlayerNameColor(Engine::Color color) { playerNameText->SetColor(color); }
    /// For lists, in which all names have the same size: long ones end with dots.
    void KeepSize(const std::string& textStyle);
    void SetPlayerNameFontStyle(Engine::FontStyle fontStyle) { playerNameText->SetFontStyle(fontStyle); }
    void SetRankObjectVisibility(bool visible);

    /// Fades in.
    void Show();
    void Hide() { Owner().SetActive(false); }

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::CanvasGroup> canvasGroup;
    Engine::Ref<Engine::Text> playerNameText, rankNameText;
    Engine::Ref<Engine::Entity> flagObject, rankObject;
    Engine::Ref<Engine::Image> flagImage, rankImage;
    Engine::Color clanTagColor = ClanUtils::ClanTagColor;
    bool hideClanTag = false, hideDivAduz = false;
};

/// The ace club's icon beside a member's name.
class DivAduzTag final : public Engine::Component {
public:
    void SetVisibility(bool hasDivAduzPass) { tagIcon->SetActive(hasDivAduzPass); }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> tagIcon;
};

}  // namespace Stratolance
