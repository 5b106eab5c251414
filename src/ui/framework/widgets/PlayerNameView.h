#pragma once

#include "core/utilities/ClanUtils.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Image.h"
#include "engine/ui/text/Text.h"

namespace Stratolance {

struct Rank;

/// A player's name with clan tag, flag, rank, and an icon for members of the ace club, a paid membership. Each screen's
/// layout decides which of them are shown.
class PlayerNameView final : public Engine::Component {
public:
    /// Fills all parts. If the flag or rank is empty, its place is hidden. The same holds for the functions below.
    void Setup(const std::string& playerName, bool hasDivAduzPass, const std::string& clanTag,
               const Engine::Sprite& flag, const Engine::Sprite& rank);
    void SetupPlayerName(const std::string& playerName, bool hasDivAduzPass, const std::string& clanTag);
    void SetupFlag(const Engine::Sprite& flag);
    void SetupRank(const Engine::Sprite& rank);
    void SetupRankName(const std::string& rankName);
    /// Shows the rank's insignia and its abbreviation, such as "CPT (2)".
    void SetupRankWithBadge(const Rank* rank);

    void SetPlayerNameColor(Engine::Color color) { playerNameText->SetColor(color); }
    /// Gives all names in a list the same text size. Long names are cut off with dots.
    void KeepSize(const std::string& textStyle);
    void SetPlayerNameFontStyle(Engine::FontStyle fontStyle) { playerNameText->SetFontStyle(fontStyle); }
    void SetRankObjectVisibility(bool visible);

    /// Shows the name with a fade-in.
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

/// Icon beside the names of the ace club's members.
class DivAduzTag final : public Engine::Component {
public:
    void SetVisibility(bool hasDivAduzPass) { tagIcon->SetActive(hasDivAduzPass); }
    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Entity> tagIcon;
};

}  // namespace Stratolance
