#pragma once

#include "engine/ui/Control.h"

namespace Stratolance {

class ConstantsData;

/// Buttons to invite friends to the game, and to open the players' group chat outside the game.
class CommunityShortcutsWidget final : public Engine::Component {
public:
    /// Keeps a pointer to the configuration, which must outlive the widget.
    void Setup(const ConstantsData& constants);

    void Describe(Engine::Fields& fields) override;
    void OnEnable() override;
    void OnDisable() override { clicks.Clear(); }

private:
    void InviteFriends() const;

    Engine::Ref<Engine::Button> referralButton, groupChatButton;
    const ConstantsData* constantsData = nullptr;
    Engine::Subscriptions clicks;
};

}  // namespace Stratolance
