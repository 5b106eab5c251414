#pragma once

#include "data/social/TextLengths.h"
#include "engine/ui/Control.h"
#include "metagame/clans/MetagameClan.h"
#include "screens/common/TopBarViewController.h"
#include "ui/framework/widgets/ClanBadgeView.h"
#include "ui/framework/widgets/OptionsWidget.h"

namespace Stratolance {

struct LanguageConfig;

class CreateClanView final : public TopBarView {
public:
    Engine::Ref<ClanBadgeView> badgeView;
    /// The badge itself. Does the same as editClanBadgeButton.
    Engine::Ref<Engine::Button> badgeButton;
    Engine::Ref<Engine::Button> randomizeBadgeButton, editClanBadgeButton, languageButton, createButton, editButton;
    Engine::Ref<Engine::InputField> nameInput, tagInput, descriptionInput;
    /// Option 0: players must apply to join. Option 1: everybody can join.
    Engine::Ref<OptionsWidget> autoJoinWidget;

    /// cost contains the currency's picture.
    void SetupForCreate(const std::string& cost);
    void SetupForEdit(const MetagameClan& playerClan);
    void SetClanBadge(const protos::ClanBadge& badge, const ClanBadgeCollection& badgeCollection);
    const protos::ClanBadge& ClanBadge() const { return clanBadge; }
    void SetLanguage(const LanguageConfig& language);
    /// Returns the code of the selected language.
    const std::string& GetLanguage() const { return languageValue; }
    bool AutoJoin() const { return autoJoinWidget->SelectedIndex() == 1; }
    /// An empty message hides the text.
    void ShowErrorMessage(const std::string& message);

    void Describe(Engine::Fields& fields) override;

private:
    Engine::Ref<Engine::Text> languageTitle, errorMsg;
    std::string languageValue;
    protos::ClanBadge clanBadge;
};

/// Creates a clan, or edits the player's clan if they have one.
class CreateClanViewController final : public TopBarViewControllerImplementation<CreateClanView> {
public:
    static constexpr int MaxClanNameLength = TextLengths::MaxClanName, MaxClanTagLength = TextLengths::MaxClanTag;

    explicit CreateClanViewController(const ScreenServices& services)
        : TopBarViewControllerImplementation(services, "") {}

    /// Returns a typed name or tag without emojis and invalid characters, shortened to the given length.
    static std::string FixInput(const std::string& inputString, int maxInputLength);

private:
    void Present() override;
    void SetupClanTypeWidget(bool open);
    void HandleInputChange(Engine::InputField& field, const std::string& typed, int maxLength);
    void HandleEditBadge();
    void HandleSelectLanguage();
    void HandleSubmit();
    bool ValidateInput(const std::string& name, const std::string& tag);
    void RequestCreateClan(const std::string& name, const std::string& tag);
    void RequestEditClan();
    void ShowErrorPopup(const std::string& text, const char* titleKey);
    PurchaseInfo Price() const;

    /// True while the player edits their clan, false while they create one.
    bool edits = false;
    Engine::Subscription badgeConfirmed;
};

}  // namespace Stratolance
